/*
 * Runs the startup as a list of weighted steps and then hands over to the game scene.
 * StartLoadingFlow builds the list for the kind of flow and starts its first step; OnFrame moves
 * on from step to step, and once all are completed SceneTransitionRoutine removes the loading
 * scene. A failing step reports to OnError or OnVersionCheckFailed, and the stored _error halts
 * OnFrame until InitializeLoading or RestartRecovery clears it. Restarting, switching accounts and
 * a successful recovery lead back to StartLoadingFlow.
 */
#include "startup/flow/LoadingFlowManager.h"

#include <algorithm>

#include "backend/request/BackendClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/Engine.h"
#include "startup/flow/LoadingSteps.h"
#include "startup/flow/SceneNames.h"

COMPONENT(LoadingFlowManager, Component, LoadingProgress, IsLoadingCompleted, HasError)

void LoadingFlowManager::OnStart() {
    InitLoginService();
    // For a new user no flow starts here: the state stays Recover, its initial value, until
    // StartNewGameFlow or StartRecoverFlow is called.
    if (!UserManager::Instance()->IsNewUser) StartLoadingFlow(FlowType::Basic);
}

// Takes the first service in order of preference that the player has linked. With the device's
// service and Facebook linked it takes the device's; with none of the three it falls back to
// Guest.
void LoadingFlowManager::InitLoginService() {
    const std::vector<int>& known = UserManager::Instance()->User->Services;
    const Services byPreference[] = {Services::Guest, SocialServices::DeviceService(), Services::Facebook};
    auto found = std::ranges::find_if(byPreference, [&](Services one) { return std::ranges::count(known, int(one)); });
    _currentLoginService = found != std::end(byPreference) ? *found : Services::Guest;
}

// ---- the steps ----

void LoadingFlowManager::StartLoadingFlow(FlowType flowType) {
    StopTasks();  // they work on the steps that are about to go
    _currentState = LoadingState::Loading;
    InitializeLoading(false, flowType);
    StartCurrentStep();
}

void LoadingFlowManager::InitializeLoading(bool fromPatternEditor, FlowType flowType) {
    // Has to come before the steps are built, since GameplaySceneLoadingStep is given
    // _audioListener in its constructor.
    EnableAudioListener(true);
    _currentStepIndex = 0;
    _loadingProgress = 0;
    _error.reset();

    constexpr bool Tracked = true, Untracked = false;  // whether analytics hears of its start
    auto onError = [this](const Failure& failure) { OnError(failure); };
    auto onOutdated = [this](const Failure& failure) { OnVersionCheckFailed(failure); };
    _loadingSteps = {};
    _loadingSteps.Add(5, std::make_shared<PatternLoadingStep>(fromPatternEditor, Untracked, onError));
    if (fromPatternEditor) return;
    _loadingSteps.Add(1, std::make_shared<PluginLoadingStep>(Untracked, onError));
    if (flowType == FlowType::Basic)
        _loadingSteps.Add(1, std::make_shared<GameServicesLoadingStep>(Untracked, onError));
    // RecoverFromTitle needs no sign-in step, because StartRecoverFlow starts that flow only after
    // Recover has succeeded.
    if (flowType != FlowType::RecoverFromTitle)
        _loadingSteps.Add(1, std::make_shared<AuthenticationLoadingStep>(_currentLoginService, Tracked, onError));
    _loadingSteps.Add(1, std::make_shared<ConfigsLoadingStep>(Untracked, onError));
    _loadingSteps.Add(1, std::make_shared<VersionCheckStep>(Untracked, onOutdated));
    _loadingSteps.Add(1, std::make_shared<GameplaySceneLoadingStep>(Tracked, onError, _audioListener));
    // Comes last, because it takes the managers from the scene that the step before it loads.
    _loadingSteps.Add(1, std::make_shared<InitManagersLoadingStep>(Tracked, onError));
}

void LoadingFlowManager::EnableAudioListener(bool enable) {
    if (!_audioListener && Camera::Main()) _audioListener = Camera::Main()->Get<AudioListener>();
    if (_audioListener) _audioListener->SetEnabled(enable);
}

void LoadingFlowManager::StartCurrentStep() {
    auto step = _loadingSteps.GetItem(_currentStepIndex);
    if (!step) return;
    step->Start();
    // A step can fail inside Start, and its error handler has then already run, so no task may
    // follow.
    if (!step->HasError()) StartTask(step->LoadingRoutine());
}

void LoadingFlowManager::OnFrame() {
    if (_currentState != LoadingState::Loading || HasError()) return;

    auto step = _loadingSteps.GetItem(_currentStepIndex);
    // A parallel step is passed at the next frame though it may still be working. From then on its
    // Update is not called, so no time-out would reach it, but AreAllStepsCompleted still waits
    // for it.
    if (step && (step->IsCompleted() || step->IsParallel())) {
        ++_currentStepIndex;
        StartCurrentStep();
    }
    if (auto current = _loadingSteps.GetItem(_currentStepIndex)) current->Update();

    if (AreAllStepsCompleted()) ActivateGameScene();
    // Also runs in the frame that completes the last step, so the progress does reach 1.
    _loadingProgress = WeightedProgress();
}

bool LoadingFlowManager::AreAllStepsCompleted() const {
    for (int i = 0; i < _loadingSteps.Count(); ++i)
        if (!_loadingSteps.GetItem(i)->IsCompleted()) return false;
    return true;
}

// Each step counts by its weight. A Basic flow has 5 for the patterns and 1 for each of seven more
// steps, 12 in all: with the patterns half loaded and three other steps completed, the result is
// (2.5 + 3) / 12, about 0.46.
float LoadingFlowManager::WeightedProgress() const {
    float sum = 0;
    for (int i = 0; i < _loadingSteps.Count(); ++i)
        sum += _loadingSteps.GetItem(i)->Progress() * float(_loadingSteps.GetWeight(i));
    return sum / float(_loadingSteps.TotalWeight());
}

// ---- handing over ----

void LoadingFlowManager::ActivateGameScene() {
    // Once the state is no longer Loading, OnFrame returns early and does not start the transition
    // again.
    _currentState = LoadingState::SceneTransition;
    StartTask(SceneTransitionRoutine());
}

Task LoadingFlowManager::SceneTransitionRoutine() {
    co_await RealSeconds(1);
    OnGameReady();
    co_await RealSeconds(1);
    auto unload = Scenes::UnloadAsync(SceneNames::Loading);
    while (!unload->IsDone()) co_await NextFrame();
    _currentState = LoadingState::Completed;
    _isRestarting = false;
}

// ---- failures ----

void LoadingFlowManager::OnError(const Failure& failure) {
    Log::Warning("Loading has stopped: {} {}", NameOf(failure.Code), failure.Message);
    StopTasks();
    // During a change of accounts a failure undoes the switch and leads to the Recover state, from
    // where RestartRecovery starts a Basic flow for a player who is not new.
    if (UserManager::Instance()->IsSwitching()) {
        UserManager::Instance()->UndoSwitch();
        return OnRecoverError(failure);
    }
    _error = failure;
}

void LoadingFlowManager::OnVersionCheckFailed(const Failure& failure) {
    StopTasks();
    _error = failure;
    _clientUpdateNeeded = true;
    Log::Warning("Version check failed.");
}

void LoadingFlowManager::RestartLoading() {
    // Must happen before StartLoadingFlow replaces the steps, since Reset also reverts what a step
    // has changed outside itself, such as the loading camera.
    for (int i = 0; i < _loadingSteps.Count(); ++i) _loadingSteps.GetItem(i)->Reset();
    GameConfigurationManager::Reset();
    StartLoadingFlow(FlowType::Basic);
}

// ---- recovering an account ----

void LoadingFlowManager::StartRecoverFlow(Services service) {
    _currentLoginService = service;
    // No step runs until the recovery has succeeded. If it fails, the Recover state together with
    // _error makes HasRecoveryError true.
    UserManager::Instance()->Recover(service).Run(
        this, [this] { StartLoadingFlow(FlowType::RecoverFromTitle); },
        [this](const Failure& failure) { OnRecoverError(failure); });
}

void LoadingFlowManager::OnRecoverError(const Failure& failure) {
    _loadingProgress = 0;
    _error = failure;
    _currentState = LoadingState::Recover;
    _currentStepIndex = 0;
}

void LoadingFlowManager::RestartRecovery() {
    if (!UserManager::Instance()->IsNewUser) {  // a change of accounts has failed
        InitLoginService();
        return StartLoadingFlow(FlowType::Basic);
    }
    _currentStepIndex = 0;
    _currentState = LoadingState::Recover;
    _loadingProgress = 0;
    _error.reset();
    InitLoginService();  // a new game after it is a guest's
}

// ---- starting over ----

void LoadingFlowManager::Restart() {
    // std::exchange sets the flag and returns its former value, so a second call finds true and
    // leaves. SceneTransitionRoutine clears it at its end.
    if (std::exchange(_isRestarting, true)) return;
    StartTask(RestartRoutine());
}

void LoadingFlowManager::SwitchAccount(Services service) {
    if (std::exchange(_isRestarting, true)) return;
    StartTask(SwitchAccountRoutine(service));
}

Task LoadingFlowManager::RestartRoutine() {
    co_await ReloadLoadingScene();
    InitLoginService();
    StartLoadingFlow(FlowType::Basic);
}

Task LoadingFlowManager::SwitchAccountRoutine(Services service) {
    // The switch comes first, so that InitLoginService below reads the services of the record it
    // leaves in place.
    UserManager::Instance()->SwitchAccount(service);
    co_await ReloadLoadingScene();
    GameConfigurationManager::Reset();
    InitLoginService();
    StartLoadingFlow(FlowType::RecoverFromOptions);
}

Task LoadingFlowManager::ReloadLoadingScene() {
    _loadingProgress = 0;
    auto load = Scenes::LoadAsync(SceneNames::Loading);
    while (!load->IsDone()) co_await NextFrame();
    Time::SetScale(1);  // whoever held the time has gone with the scene
}
