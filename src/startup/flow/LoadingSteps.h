#pragma once
#include <vector>

#include "backend/request/SocialServices.h"
#include "engine/audio/AudioSource.h"
#include "startup/flow/LoadingStep.h"

// The steps from a cold start to the menu, in their order.

class IManager;

// The patterns that a first run needs.
class PatternLoadingStep final : public LoadingStep {
public:
    PatternLoadingStep(bool fromPatternEditor, bool trackAnalytics, ErrorHandler onError)
        : LoadingStep(trackAnalytics, std::move(onError), NoLimit, true), _fromPatternEditor(fromPatternEditor) {}
    void Start() override;
    Task LoadingRoutine() override;
    std::string GetName() const override { return "PatternLoadingStep"; }

private:
    bool _fromPatternEditor;
};

// The outside services that need analytics first.
class PluginLoadingStep final : public LoadingStep {
public:
    PluginLoadingStep(bool trackAnalytics, ErrorHandler onError)
        : LoadingStep(trackAnalytics, std::move(onError), UsualLimit) {}
    void Start() override;
    Task LoadingRoutine() override;
    std::string GetName() const override { return "PluginLoadingStep"; }
};

// The platform's achievements and boards. Nothing later needs them, so the game also starts without.
class GameServicesLoadingStep final : public LoadingStep {
public:
    GameServicesLoadingStep(bool trackAnalytics, ErrorHandler onError)
        : LoadingStep(trackAnalytics, std::move(onError), UsualLimit) {}
    void Start() override;
    Task LoadingRoutine() override;
    std::string GetName() const override { return "GameServicesLoadingStep"; }

private:
    void OnTimedOut() override { Complete(); }
};

// Signs the player in at the backend.
class AuthenticationLoadingStep final : public LoadingStep {
public:
    AuthenticationLoadingStep(SocialServices::Services service, bool trackAnalytics, ErrorHandler onError)
        : LoadingStep(trackAnalytics, std::move(onError), UsualLimit), _service(service) {}
    Task LoadingRoutine() override;
    void Update() override;
    std::string GetName() const override { return "AuthenticationLoadingStep"; }

private:
    void SignIn();
    static void AddLinkedService(SocialServices::Services service);

    SocialServices::Services _service;
};

// The backend's configuration.
class ConfigsLoadingStep final : public LoadingStep {
public:
    ConfigsLoadingStep(bool trackAnalytics, ErrorHandler onError)
        : LoadingStep(trackAnalytics, std::move(onError), UsualLimit) {}
    void Start() override;
    Task LoadingRoutine() override;
    std::string GetName() const override { return "ConfigsLoadingStep"; }
};

// Fails when the backend knows a newer game than this one.
class VersionCheckStep final : public LoadingStep {
public:
    VersionCheckStep(bool trackAnalytics, ErrorHandler onError)
        : LoadingStep(trackAnalytics, std::move(onError), UsualLimit) {}
    Task LoadingRoutine() override;
    std::string GetName() const override { return "VersionCheckStep"; }
};

// Loads the scene of the menus and runs behind the loading screen.
class GameplaySceneLoadingStep final : public LoadingStep {
public:
    // `audioListener` is the one on the loading scene's camera.
    GameplaySceneLoadingStep(bool trackAnalytics, ErrorHandler onError, Ref<AudioListener> audioListener)
        : LoadingStep(trackAnalytics, std::move(onError), UsualLimit), _audioListener(audioListener) {}
    Task LoadingRoutine() override;
    void Reset() override;
    std::string GetName() const override { return "GameplaySceneLoadingStep"; }

private:
    void UseLoadingCamera(bool isUsed);

    Ref<AudioListener> _audioListener;
};

// Sets the managers up, hands them what the backend has for them, and waits until all are ready.
class InitManagersLoadingStep final : public LoadingStep {
public:
    InitManagersLoadingStep(bool trackAnalytics, ErrorHandler onError)
        : LoadingStep(trackAnalytics, std::move(onError), UsualLimit) {}
    void Start() override;
    Task LoadingRoutine() override;
    std::string GetName() const override { return "InitManagersLoadingStep"; }

private:
    void InitData();
    bool AreManagersInitialized() const;

    std::vector<IManager*> _managers;  // of the scene that this attempt has loaded, which outlives the step's task
    bool _hasInitData = false;
};
