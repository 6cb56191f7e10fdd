/*
 * Finds and holds the configuration of the game. The first call of Instance loads it from the
 * cache file, else from the built-in resource, else as an empty default. UpdateConfigFromServer
 * later replaces it with the backend's and writes that to the cache for the next start.
 * UserManager does its regular checks only once the backend's has come.
 */
#include "backend/user/GameConfigurationManager.h"

#include "backend/cache/LocalDataPersistor.h"
#include "backend/request/LevelRequests.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserSurroundings.h"
#include "engine/data/Resources.h"

namespace {

using Data::GameConfiguration;
using Configuration = GameConfigurationManager::Configuration;

const char* const CacheFile = "gameConfiguration.json";

// Tools and the pattern editor go by the game's own numbers.
Configuration LoadCachedConfig() {
    const UserSurroundings& around = UserSurroundings::Current();
    // Null sends LoadConfig on to the built-in configuration. A cache that cannot be parsed ends
    // the same way.
    if (!around.IsGameRunning() || around.IsEditingPatterns() || !LocalDataPersistor::Has(CacheFile)) return nullptr;
    try {
        return std::make_shared<GameConfiguration>(
            Json::Deserialize<GameConfiguration>(LocalDataPersistor::LoadLocal(CacheFile)));
    } catch (const JsonError&) {
        Log::Warning("Error loading config from cache. Loading default..");
        return nullptr;
    }
}

Configuration LoadDefault() {
    auto resource = Resources::Load<TextAsset>("GameConfiguration");
    if (!resource) return nullptr;
    try {
        // The resource holds a list, and the first entry marked current wins. Null entries are
        // passed over.
        for (auto& configuration : Json::Deserialize<std::vector<Data::Shared<GameConfiguration>>>(resource->Text))
            if (configuration && configuration->IsCurrent) return configuration;
    } catch (const std::exception& error) {
        Log::Error("the built-in configuration: {}", error.what());
    }
    return nullptr;
}

Configuration LoadConfig() {
    if (Configuration cached = LoadCachedConfig()) {
        Log::Info("The configuration is the one kept from the last time");
        return cached;
    }
    if (Configuration builtIn = LoadDefault()) {
        Log::Info("The configuration is the game's own");
        return builtIn;
    }
    Log::Error("No default configuration found!");
    // An empty configuration rather than null, because callers use Instance() without a check.
    return std::make_shared<GameConfiguration>();
}

}  // namespace

const Configuration& GameConfigurationManager::Instance() {
    if (!_instance) _instance = LoadConfig();
    return _instance;
}

std::shared_ptr<IRoutine> GameConfigurationManager::UpdateConfigFromServer(const std::string& configType) {
    using Backend::Request::GameConfiguration::GetConfigResponse;
    return Backend::Request::GameConfiguration::GetConfig(configType)
        .Match(
            [configType](const GetConfigResponse& response) {
                // A reply without a configuration changes nothing: the one in use stays, and
                // IsInitialized keeps its value.
                if (!response.ConfigData) return Popup({FailureCodes::NoServerConfiguration, {}});
                _instance = response.ConfigData;
                _serverVersion = response.ServerVersion;
                // A configuration of another type than the one asked for is still taken and
                // cached; only the warning tells of it.
                if (_instance->ConfigType != configType)
                    Log::Warning("'{}' configuration not found. Using default.", configType);
                LocalDataPersistor::SaveLocal(Json::Serialize(*_instance), CacheFile);
                _isInitialized = true;
            },
            Popup)
        .Run();
}

void GameConfigurationManager::Reset() {
    // The next call of Instance loads anew. The cache file is left alone, so that may again be the
    // backend's last configuration.
    _instance = nullptr;
    _serverVersion.clear();
    _isInitialized = false;
}
