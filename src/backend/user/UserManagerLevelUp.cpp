// Experience comes from the backend; the client asks for the next level once there is enough.
#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "backend/user/UserSurroundings.h"

namespace {
// Serves both ways a level-up can fail: the request itself, and an answer without level data.
void WarnOfFailure() { Log::Warning("Level up fail..."); }
}  // namespace

int64_t UserManager::GetNextLevelXP(int level) {
    return GameConfigurationManager::Instance()->Player.ExperienceToLeave(level);
}

// While a request is out _isLevelingUp holds this at false, so calling TryLevelUp again and again
// asks the backend once.
bool UserManager::CanLevelUp() const {
    const UserSurroundings& surroundings = UserSurroundings::Current();
    return BackendIsAuthenticated() && surroundings.IsBetweenRuns() && !_isLevelingUp &&
           User->Server->XP > GetNextLevelXP(User->Server->Level) && surroundings.IsReadyForLevelUp();
}

void UserManager::TryLevelUp() {
    if (!CanLevelUp()) return;
    _isLevelingUp = true;
    Backend::Request::User::RequestLevelUp()
        .Do(this, [this] { _isLevelingUp = false; })
        .Match(
            this, [this](const LevelUpResponse& response) { ApplyLevelUp(response); }, WarnOfFailure)
        .Run();
}

void UserManager::ApplyLevelUp(const LevelUpResponse& response) {
    // Without level data nothing of the player is touched.
    if (!response.LevelUpData) return WarnOfFailure();
    const Data::User::LevelUpData& result = *response.LevelUpData;
    Data::User::Server& player = *User->Server;
    // Both gains must be taken before the new levels overwrite the old ones. From 7 to 9 gives 2;
    // if the record already stands at 9, the gain is 0.
    int levels = std::max(0, result.Level - player.Level);
    int paragonLevels = std::max(0, result.ParagonLevel - player.ParagonLevel);
    player.Level = result.Level;
    player.ParagonLevel = result.ParagonLevel;
    player.XP = result.XP;
    if (response.MissionData)
        if (auto* known = player.LootBoxMissions.Find(response.MissionData->Id)) *known = response.MissionData;

    UserSurroundings& surroundings = UserSurroundings::Current();
    // Starts from 5 each time, so level 12 posts 5 and 10 again: PostAchievement has to bear
    // repeats. Nothing is posted beyond 50.
    for (int level = 5; level <= std::min(result.Level, 50); level += 5)
        surroundings.PostAchievement("Vemmick_Level_" + std::to_string(level));
    // Raised after the record is updated, so that listeners who read User see the new level.
    OnLevelUp(response, levels, paragonLevels);
    Currencies::UpdateCurrency(CurrencyType::Rez, result.RezTotal, CurrencyUpdateReason::PlayerLevelUp);

    surroundings.ShowLevelUp(result, !response.OneTimeOffer);
    if (response.OneTimeOffer) surroundings.ShowOneTimeOffer(*response.OneTimeOffer);
}
