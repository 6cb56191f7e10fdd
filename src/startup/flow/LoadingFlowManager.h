#pragma once
#include <memory>
#include <optional>

#include "backend/request/SocialServices.h"
#include "foundation/Singleton.h"
#include "foundation/WeightedList.h"

class ILoadingStep;
namespace engine {
class AudioListener;
}

// Brings the game from a cold start or a restart to the menu, step by step. It outlives all scenes.
class LoadingFlowManager : public Singleton<LoadingFlowManager> {
public:
    using Services = SocialServices::Services;
    enum class LoadingState { Recover, Loading, EditorWaitingForPatterns, SceneTransition, Completed };
    enum class FlowType { Basic, RecoverFromTitle, RecoverFromOptions };

    // ---- for the screens ----
    float LoadingProgress() const { return _loadingProgress; }                          // 0 to 1
    bool IsWaitingForChoice() const { return _currentState == LoadingState::Recover; }  // new game or recovery
    bool IsGameplaySceneLoaded() const { return _currentState > LoadingState::EditorWaitingForPatterns; }
    bool IsLoadingCompleted() const { return _currentState == LoadingState::Completed; }
    const std::optional<Failure>& Error() const { return _error; }  // what has stopped the flow
    bool HasError() const { return _error.has_value(); }
    bool HasRecoveryError() const { return HasError() && IsWaitingForChoice(); }
    bool ClientUpdateNeeded() const { return _clientUpdateNeeded; }
    Services CurrentLoginService() const { return _currentLoginService; }

    // ---- a new player's choice ----
    void StartNewGameFlow() { StartLoadingFlow(FlowType::Basic); }
    void StartRecoverFlow(Services service);  // with the account that belongs to it
    void RestartRecovery();                   // back to the choice, or to the player who was there

    // ---- once more ----
    void RestartLoading();  // after an error, on the loading screen that is there
    // These two load the loading screen anew; while one of them runs, further calls do nothing.
    void Restart();
    void SwitchAccount(Services service);

    // ---- for the pattern editor ----
    void SetCurrentState(LoadingState state) { _currentState = state; }
    void ActivateGameScene();

    Notice<> OnGameReady;  // all is loaded, and the loading screen still covers it for a moment

    void OnStart() override;
    void OnFrame() override;

private:
    void InitLoginService();
    void EnableAudioListener(bool enable);
    void StartLoadingFlow(FlowType flowType);
    void InitializeLoading(bool fromPatternEditor, FlowType flowType);
    void StartCurrentStep();
    bool AreAllStepsCompleted() const;
    float WeightedProgress() const;

    void OnError(const Failure& failure);
    void OnVersionCheckFailed(const Failure& failure);
    void OnRecoverError(const Failure& failure);

    Task SceneTransitionRoutine();
    Task RestartRoutine();
    Task SwitchAccountRoutine(Services service);
    Task ReloadLoadingScene();

    float _loadingProgress = 0;
    std::optional<Failure> _error;
    bool _clientUpdateNeeded = false;
    Services _currentLoginService = Services::Guest;
    LoadingState _currentState = LoadingState::Recover;
    Ref<AudioListener> _audioListener;  // of the loading scene
    int _currentStepIndex = 0;
    WeightedList<std::shared_ptr<ILoadingStep>> _loadingSteps;
    bool _isRestarting = false;  // from the call until the game is there again
};
