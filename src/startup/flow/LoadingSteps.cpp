/*
 * Does the work of the single loading steps, apart from setting up the managers. Several of them
 * set off work elsewhere in Start, and LoadingRoutine then looks once a frame whether it is done;
 * sign-in, the version check and the scene do everything in LoadingRoutine. The waiting loops
 * count no time themselves: LoadingStep::Update does that for them, except for the patterns, which
 * have no limit.
 */
#include "startup/flow/LoadingSteps.h"

#include <algorithm>

#include "backend/request/BackendClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/core/Scene.h"
#include "level/patterns/PatternDatabase.h"
#include "platform/Device.h"
#include "startup/analytics/AnalyticsDispatcher.h"
#include "startup/analytics/GameAnalytics.h"
#include "startup/consent/ConsentManager.h"
#include "startup/flow/SceneNames.h"
#include "startup/services/DeviceNotificationManager.h"
#include "startup/services/GameServicesManager.h"
#include "startup/services/InviteLinksManager.h"

// ---- patterns ----

namespace {

// Empty entries are skipped, and a pattern counts only with a weight above 0 in the theme.
bool HasPatternsOf(const PatternLoader& loader, ThemeManager::ThemeType theme) {
    return std::ranges::any_of(loader.PatternData,
                               [theme](const auto& pattern) { return pattern && pattern->WeightIn(theme) > 0; });
}

}  // namespace

void PatternLoadingStep::Start() {
    LoadingStep::Start();
    PatternDatabase::Instance()->Initialize();
}

Task PatternLoadingStep::LoadingRoutine() {
    // For the editor the step is done once Start has initialized the database.
    if (_fromPatternEditor) co_return Complete();

    Ref<PatternLoader> loader = PatternDatabase::Instance()->CurrentVersion;
    while (loader->IsLoading()) co_await NextFrame();  // for an earlier attempt; it takes no request meanwhile
    loader->LoadStarterPatterns();
    while (loader->IsLoading()) {
        SetProgress(loader->Progress);
        co_await NextFrame();
    }
    using enum ThemeManager::ThemeType;
    // The load is judged by what the loader holds afterwards, so one that ends without patterns
    // fails here. Both themes are needed; one alone is not enough.
    if (HasPatternsOf(*loader, Vape) && HasPatternsOf(*loader, Tutorial))
        Complete();
    else
        TriggerError({FailureCodes::Level_PatternLoadFail, "The first world or the tutorials have no patterns."});
}

// ---- outside services ----

void PluginLoadingStep::Start() {
    LoadingStep::Start();
    if (!GameAnalytics::IsInitialized()) Analytics::Instance()->CheckService();  // it may have failed before
}

Task PluginLoadingStep::LoadingRoutine() {
    while (!GameAnalytics::IsInitialized()) co_await NextFrame();
    InviteLinksManager::Instance()->RegisterCallbacks();
    DeviceNotificationManager::ClearLocalNotifications();
    Complete();
}

void GameServicesLoadingStep::Start() {
    LoadingStep::Start();
    GameServicesManager::Instance()->Login();
}

// IsCompleted ends the loop after a time-out, because OnTimedOut completes this step instead of
// failing it. The second call of Complete then changes nothing.
Task GameServicesLoadingStep::LoadingRoutine() {
    while (!IsCompleted() && !GameServicesManager::Instance()->ArePlatformServicesInited()) co_await NextFrame();
    Complete();
}

// ---- signing in ----

Task AuthenticationLoadingStep::LoadingRoutine() {
    // Without a network the step fails at once with a code of its own and does not wait for the
    // time-out.
    if (::Device::Current().Network() == Reachability::NotReachable) {
        TriggerError({FailureCodes::NoInternetConnectionOnLoad, "No internet connection."});
        co_return;
    }
    while (!UserManager::BackendIsAvailable()) co_await NextFrame();
    SignIn();
    // Success is noticed only by this polling, for a guest as well as for a linked service; an
    // open question about analytics holds the step back even after the sign-in.
    while (!UserManager::BackendIsAuthenticated() || ConsentManager::Instance()->ShouldRequestAnalyticsConsent)
        co_await NextFrame();
    Complete();
}

void AuthenticationLoadingStep::SignIn() {
    UserManager& users = *UserManager::Instance();
    if (_service == SocialServices::Services::Guest) return users.GuestLogin(FailWithIt());
    // Captures the service and not the step, so it does not depend on the step still being there,
    // unlike the failure handler.
    auto onLoginSuccess = [service = _service] { AddLinkedService(service); };
    users.Connect(_service).Match(onLoginSuccess, FailWithIt()).Run();
}

void AuthenticationLoadingStep::AddLinkedService(SocialServices::Services service) {
    UserManager::Instance()->AddService(service);
    UserManager::Instance()->OnServicesChanged();
}

// Moves the deadline on by each frame's length while the question is open, before the base class
// checks it. If the question comes up 10 seconds into the step and stays for 40, about 15 of the
// 25 seconds are still left afterwards.
void AuthenticationLoadingStep::Update() {
    // The player may take his time over the question.
    if (ConsentManager::Instance()->ShouldRequestAnalyticsConsent) PostponeTimeOut(Time::RealDelta());
    LoadingStep::Update();
}

// ---- configuration and version ----

void ConfigsLoadingStep::Start() {
    LoadingStep::Start();
    GameConfigurationManager::UpdateConfigFromServer("default");
}

Task ConfigsLoadingStep::LoadingRoutine() {
    while (!GameConfigurationManager::IsInitialized()) co_await NextFrame();
    Complete();
}

Task VersionCheckStep::LoadingRoutine() {
    while (!GameConfigurationManager::IsInitialized()) co_await NextFrame();
    if (GameConfigurationManager::IsVersionOK())
        Complete();
    else
        TriggerError({FailureCodes::VersionCheckError, "Version check failed"});
}

// ---- the scene ----

Task GameplaySceneLoadingStep::LoadingRoutine() {
    // Of an earlier attempt, loaded or still on its way: scene changes happen in their order.
    Scenes::UnloadAsync(SceneNames::Gameplay);

    auto load = Scenes::LoadAsync(SceneNames::Gameplay, LoadMode::Beside);
    while (!load->IsDone()) {
        SetProgress(load->Progress());
        co_await NextFrame();
    }
    // Only now, with the new scene loaded, so that the loading screen keeps its camera during the
    // load.
    UseLoadingCamera(false);
    Scenes::SetActive(SceneNames::Gameplay);
    while (!GameConfigurationManager::IsInitialized()) co_await NextFrame();
    // If the version is not OK the step stays uncompleted, and InitManagersLoadingStep does not
    // start.
    if (GameConfigurationManager::IsVersionOK()) Complete();
}

// RestartLoading calls this on the old steps, which gives the loading screen its camera back for
// the next attempt.
void GameplaySceneLoadingStep::Reset() {
    LoadingStep::Reset();
    UseLoadingCamera(true);
}

// The game's own camera and listener take over; the loading screen then stands in front of that one.
void GameplaySceneLoadingStep::UseLoadingCamera(bool isUsed) {
    if (_audioListener) _audioListener->Node().SetActive(isUsed);
}
