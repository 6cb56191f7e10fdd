#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/request/Contract.h"
#include "foundation/Routine.h"

// The one configuration that the game goes by: the backend's once it has come, before that the one kept
// from the last time, or the game's own.
class GameConfigurationManager {
public:
    static constexpr int ClientVersion = Backend::ClientVersion;
    using Configuration = Data::Shared<const Data::GameConfiguration>;

    // Never none. Whoever keeps a part of it keeps this as well: the next one replaces it whole.
    static const Configuration& Instance();
    static const std::string& ServerVersion() { return _serverVersion; }
    static bool IsInitialized() { return _isInitialized; }  // the backend's has come
    static bool IsVersionOK() { return Instance()->CurrentClientVersion <= ClientVersion; }

    static std::shared_ptr<IRoutine> UpdateConfigFromServer(const std::string& configType);
    static void Reset();

private:
    inline static Configuration _instance;
    inline static std::string _serverVersion;
    inline static bool _isInitialized = false;
};
