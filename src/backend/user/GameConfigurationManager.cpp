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

Configuration LoadCache() {
    try {
        return Json::Deserialize<Data::Shared<GameConfiguration>>(LocalDataPersistor::LoadLocal(CacheFile));
    } catch (const std::exception& error) {
        Log::Warning("Error loading config from cache. Loading default.. {}", error.what());
        return nullptr;
    }
}

Configuration LoadDefault() {
    auto resource = Resources::Load<TextAsset>("GameConfiguration");
    if (!resource) return nullptr;
    try {
        for (auto& configuration : Json::Deserialize<std::vector<Data::Shared<GameConfiguration>>>(resource->Text))
            if (configuration && configuration->IsCurrent) return configuration;
    } catch (const std::exception& error) {
        Log::Error("the built-in configuration: {}", error.what());
    }
    return nullptr;
}

}  // namespace

const Configuration& GameConfigurationManager::Instance() {
    if (!_instance && !UserSurroundings::Current().IsEditing()) _instance = LoadCache();
    if (!_instance) _instance = LoadDefault();
    if (!_instance) {
        Log::Error("No default configuration found!");
        _instance = std::make_shared<GameConfiguration>();
    }
    return _instance;
}

std::shared_ptr<IRoutine> GameConfigurationManager::UpdateConfigFromServer(const std::string& configType) {
    using Backend::Request::GameConfiguration::GetConfigResponse;
    return Backend::Request::GameConfiguration::GetConfig(configType).Match([configType](const GetConfigResponse& response) {
        if (!response.ConfigData) return Popup({FailureCodes::NoServerConfiguration, {}});
        _instance = response.ConfigData;
        _serverVersion = response.ServerVersion;
        if (_instance->ConfigType != configType)
            Log::Warning("'{}' configuration not found. Using default.", configType);
        LocalDataPersistor::SaveLocal(Json::Serialize(*_instance), CacheFile);
        _isInitialized = true;
    }, Popup).Run();
}

void GameConfigurationManager::Reset() {
    _instance = nullptr;
    _serverVersion.clear();
    _isInitialized = false;
}
