/*
 * Sets up the managers of the gameplay scene and hands them the player's data from a single
 * request. Start calls Init on the listed managers first and only then asks the backend, so the
 * answer finds them already set up or on their way. LoadingRoutine polls for both the answer and
 * the managers' own readiness, and brings up the shop last.
 */
#include <algorithm>

#include "backend/request/UserRequests.h"
#include "level/run/LevelManager.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "metagame/shop/ShopManager.h"
#include "metagame/shop/SkinsManager.h"
#include "metagame/social/ChallengeManager.h"
#include "metagame/social/FriendManager.h"
#include "simulation/powerups/CurrencyManager.h"
#include "startup/flow/LoadingSteps.h"
#include "startup/services/OfferwallManager.h"
#include "tutorial/TutorialManager.h"

using Backend::Request::User::GetInitDataResponse;

void InitManagersLoadingStep::Start() {
    LoadingStep::Start();
    _managers = {
        LevelManager::Instance(),     EventManager::Instance(),       FriendManager::Instance(),
        ChallengeManager::Instance(), RewardManager::Instance(),      LootBoxManager::Instance(),
        SkinsManager::Instance(),     EquipmentManager::Instance(),   TutorialManager::Instance(),
        OfferwallManager::Instance(), PlayerStatsManager::Instance(), CurrencyManager::Instance(),
    };
    // A missing manager ends the step before any Init runs; StartCurrentStep then sees the error
    // and starts no task.
    if (std::ranges::count(_managers, nullptr))
        return TriggerError({FailureCodes::Unknown, "A manager is missing in the scene."});
    for (IManager* manager : _managers) manager->Init();
    InitData();
}

void InitManagersLoadingStep::InitData() {
    auto handOut = [this](const GetInitDataResponse& data) {
        LevelManager::Instance()->UpdateLevelsFromServerResponse(data.Levels);
        EventManager::Instance()->UpdateEventsFromServerResponse(data.Events);
        FriendManager::Instance()->UpdateFriendsFromServerResponse(data.Friend);
        FriendManager::Instance()->RefreshRequestsResponse(data.FriendRequests);
        ChallengeManager::Instance()->UpdateChallengeFromServerResponse(data.Challenges);
        RewardManager::Instance()->UpdateRewardsFromServerResponse(data.Rewards);
        CelebrationManager::Instance()->UpdateCelebrationFromServerResponse(data.Celebration);
        _hasInitData = true;
    };
    // WhileRunning drops an answer that comes after the step has failed, been reset or been
    // destroyed, so an old attempt cannot write into the managers of a newer one.
    Backend::Request::User::GetInitData().Match(WhileRunning<GetInitDataResponse>(handOut), FailWithIt()).Run();
}

Task InitManagersLoadingStep::LoadingRoutine() {
    while (!_hasInitData || !AreManagersInitialized()) co_await NextFrame();
    // The shop is not in _managers, so it gets its own Init and its own wait, after the data is
    // handed out and the others are ready.
    ShopManager::Instance()->Init();
    while (!ShopManager::Instance()->IsInitialized()) co_await NextFrame();
    Complete();
}

bool InitManagersLoadingStep::AreManagersInitialized() const {
    return std::ranges::all_of(_managers, &IManager::IsInitialized);
}
