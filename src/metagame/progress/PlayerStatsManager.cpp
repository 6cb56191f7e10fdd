/*
 * Changes the player's lifetime statistics, best ranks and skin counts in the local record, and
 * works out where a statistic stands among its achievement's milestones. Increments stay local
 * until the overload of UpdateStatsAndTutorials without arguments sends the totals. The answer to
 * that and the answer to a claim both bring achievement records, which UpdateAchievements stores
 * before it raises OnAchievementsUpdated. What has been claimed is read from those records, while
 * what has been reached is computed here from the statistic and the configuration.
 */
#include "metagame/progress/PlayerStatsManager.h"

#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/rules/AchievementRules.h"
#include "metagame/shop/SkinsManager.h"

COMPONENT(PlayerStatsManager, Component)

namespace {

// Their milestones are the levels themselves; those of all others are amounts, each on top of the ones before.
bool CountsLevels(Data::Statistic::Stat stat) {
    // Rules::ReachedMilestones makes the same distinction on its own. A further statistic that
    // counts levels has to be added in both places, or the brackets and the reached milestones
    // drift apart.
    return stat == Data::Statistic::Stat::Level || stat == Data::Statistic::Stat::ParagonLevel;
}

// A lower rank is better, and a best of 0 or less means that there is none yet: from 0, a rank of
// 12 is kept, 30 then changes nothing and 5 replaces it.
void KeepBestRank(int& best, int rank) {
    if (best <= 0 || rank < best) best = rank;
}

}  // namespace

void PlayerStatsManager::OnWake() {
    Singleton::OnWake();
    UserManager& users = *UserManager::Instance();
    users.OnUserDataCloudLoad.Add(this, &PlayerStatsManager::InitializeAchievements);
    users.OnLevelUp.Add(this, [this](const UserManager::LevelUpResponse&, int levels, int paragonLevels) {
        if (levels > 0) UpdateStatsAndTutorials(Stat::Level, levels);
        if (paragonLevels > 0) UpdateStatsAndTutorials(Stat::ParagonLevel, paragonLevels);
    });
    // The backend counts these by itself, and tells only with the whole record.
    Currencies::OnCurrencyUpdate.Add(this, [this](CurrencyType type, int difference, CurrencyUpdateReason) {
        // Only gains count, so spending does not lower the collected total.
        if (type == CurrencyType::Ruvizaz && difference > 0)
            UpdateStatsAndTutorials(Stat::RuvizazCollected, difference);
    });
}

Data::User::Server& PlayerStatsManager::UserServerData() const { return Meta::Player(); }

const Data::OrderedMap<int, Data::Shared<Data::AchievementConfig>>& PlayerStatsManager::Configs() const {
    // Static, because the returned reference has to outlive the call when the configuration has no
    // achievements.
    static const Data::OrderedMap<int, Data::Shared<Data::AchievementConfig>> none;
    const auto& configs = Meta::Config().Achievements.Achievements;
    return configs ? *configs : none;
}

const Data::OrderedMap<int, Data::AchievementRewardConfig>& PlayerStatsManager::RewardConfigs() const {
    static const Data::OrderedMap<int, Data::AchievementRewardConfig> none;
    const auto& rewards = Meta::Config().Achievements.Rewards;
    return rewards ? *rewards : none;
}

const Data::AchievementConfig* PlayerStatsManager::ConfigOf(Stat stat) const {
    // The raw pointer is null for a statistic without an achievement, and otherwise lives only as
    // long as the configuration holds the entry, so it is for use at once and not for keeping.
    return Configs().ValueOr(int(stat), nullptr).get();
}

// ---- statistics ----

// The two that count levels catch up with the profile.
void PlayerStatsManager::InitializeAchievements() {
    Data::User::Server& player = UserServerData();
    double* level = player.Stats.AllStats.Find(int(Stat::Level));
    if (!level || *level <= 0)
        UpdateStatsAndTutorials(Stat::Level, 1);
    else
        *level = std::max(*level, double(player.Level));
    if (double* paragon = player.Stats.AllStats.Find(int(Stat::ParagonLevel)))
        *paragon = std::max(*paragon, double(player.ParagonLevel));
}

std::string PlayerStatsManager::GetBestDistance() const {
    double best = -1;
    for (const auto& [level, result] : BestScores()) best = std::max(best, result.Distance);
    return MetaRun::Current().DisplayDistance(best);
}

void PlayerStatsManager::UpdateStatsAndTutorials(Stat stat, double increment) {
    UserServerData().Stats.AllStats[int(stat)] += increment;
}

void PlayerStatsManager::UpdateStatsAndTutorials() {
    auto take = [this](const Backend::Request::User::ClaimableAchievementResponse& response) {
        UpdateAchievements(response.ClaimableAchievements);
    };
    const Data::User::Server& player = UserServerData();
    Backend::Request::User::UpdateStatsAndTutorials(player.Stats, player.Tutorials).Run(this, take, Popup);
}

void PlayerStatsManager::IncrementSkinStats(int torvekSkinID, int lunsaSkinID) {
    IncrementSkinStats(torvekSkinID);
    IncrementSkinStats(lunsaSkinID);
}

void PlayerStatsManager::IncrementSkinStats(int skinID) {
    // The map holds shared pointers, so the count goes up in the record itself although Skins() is
    // const. A skin outside the inventory is not counted.
    if (auto skin = Skins().ValueOr(skinID, nullptr)) ++skin->TimesUsed;
}

int PlayerStatsManager::GetFavouriteSkin(bool getTorvekSkin) const {
    const Data::Skins::SkinData* favourite = nullptr;
    for (const auto& [id, skin] : Skins()) {
        if (!skin || SkinsManager::IsTorvekSkin(id) != getTorvekSkin) continue;
        // Only a higher count displaces the favourite, so of equals the first in the map's order
        // stays: with 3, 5 and 5 uses, the second skin.
        if (!favourite || skin->TimesUsed > favourite->TimesUsed) favourite = skin.get();
    }
    // The worn skin stands in when the search yields no skin with a positive ID. Counts that are
    // all 0 do not lead there, as the first fitting skin is then the favourite.
    if (favourite && favourite->SkinID > 0) return favourite->SkinID;
    const SkinsManager& wardrobe = *SkinsManager::Instance();
    return getTorvekSkin ? wardrobe.CurrentTorvekSkinID() : wardrobe.CurrentLunsaSkinID();
}

void PlayerStatsManager::SetDailyRank(int rank) { KeepBestRank(UserServerData().BestDailyRank, rank); }
void PlayerStatsManager::SetWeeklyRank(int rank) { KeepBestRank(UserServerData().BestWeeklyRank, rank); }

void PlayerStatsManager::HandleNewRank(const Data::User::RewardData& reward) {
    using enum Data::User::RewardType;
    if (reward.Type == DailyEventRank || reward.Type == CelebrationDailyEventRank) SetDailyRank(reward.Rank);
    if (reward.Type == WeeklyEventRank || reward.Type == CelebrationWeeklyEventRank) SetWeeklyRank(reward.Rank);
}

// ---- milestones ----

double PlayerStatsManager::GetProgressToNext(Stat stat) const {
    double progress = GetStatProgress(stat);
    const Data::AchievementConfig* config = ConfigOf(stat);
    if (CountsLevels(stat) || !config) return progress;
    Achievement achievement = GetAchievement(stat);
    if (!achievement) return 0;
    // Amounts stack, so the claimed ones come off the total: with milestones 10, 20 and 30, 20
    // claimed last and a total of 45, 45 - 10 - 20 leaves 15.
    for (const auto& [milestone, reward] : config->Milestones)
        if (milestone <= achievement->LastClaimedMilestone) progress -= milestone;
    return progress;
}

// Walks the milestones up to the first that is not covered. With amounts 10, 20 and 30 and a total
// of 35, 25 is left after the first and 5 after the second, so the bracket is 20 to 30: the
// milestones' own amounts, not their sums. Levels are compared undiminished, so level 12 among 5,
// 10 and 20 gives 10 to 20. Past the last milestone the last pair stays, and without a config both
// ends are 0.
PlayerStatsManager::Bracket PlayerStatsManager::GetCurrentMilestoneBracket(Stat stat) const {
    Bracket bracket;
    const Data::AchievementConfig* config = ConfigOf(stat);
    if (!config) return bracket;
    double remainder = GetStatProgress(stat);
    for (const auto& [milestone, reward] : config->Milestones) {
        bracket = {.Previous = bracket.Next, .Next = milestone};
        if (remainder < milestone) break;
        if (!CountsLevels(stat)) remainder -= milestone;
    }
    return bracket;
}

bool PlayerStatsManager::IsAtMaxMilestone(Stat stat) const {
    const Data::AchievementConfig* config = ConfigOf(stat);
    // Without the test for empty, an achievement with no milestones would count as complete, since
    // 0 equals 0.
    if (!config || config->Milestones.empty()) return false;
    return Rules::ReachedMilestones(*config, GetStatProgress(stat)).size() == config->Milestones.size();
}

std::vector<Data::AchievementRewardConfig> PlayerStatsManager::GetNextRewardData(Stat stat) const {
    const Data::AchievementConfig* config = ConfigOf(stat);
    Achievement achievement = GetAchievement(stat);
    if (!config || !achievement) return {};

    // The bracket never moves past the last milestone, so it cannot tell whether that one waits too.
    std::vector<double> reached = Rules::ReachedMilestones(*config, GetStatProgress(stat));
    double lastReached = reached.empty() ? 0 : reached.back();
    // When rewards wait, the limit is the last milestone reached: amounts 10, 20 and 30 with a
    // total of 35 and nothing claimed yield the rewards for 10 and 20. When none wait, it is the
    // end of the bracket, and the loop stops after the first unclaimed milestone, here 30 once 20
    // is claimed.
    double limit = achievement->HasUnclaimedReward ? lastReached : GetCurrentMilestoneBracket(stat).Next;

    std::vector<Data::AchievementRewardConfig> rewards;
    for (const auto& [milestone, rewardID] : config->Milestones) {
        if (milestone > limit) break;
        if (milestone <= achievement->LastClaimedMilestone) continue;
        if (const auto* reward = RewardConfigs().Find(rewardID)) rewards.push_back(*reward);
        if (!achievement->HasUnclaimedReward) break;
    }
    return rewards;
}

// ---- claiming ----

void PlayerStatsManager::UpdateAchievements(const std::vector<Achievement>& records) {
    AchievementMap received;
    for (const Achievement& record : Meta::Present(records)) {
        // The record is replaced as a whole under its statistic, so a later entry for the same one
        // wins. The notice carries the same shared objects, not copies.
        UserServerData().Achievements[int(record->StatType)] = record;
        received[int(record->StatType)] = record;
    }
    OnAchievementsUpdated(received);
}

void PlayerStatsManager::ClaimReward(Stat stat, Answer<const AchievementRewardResponse&> onSuccess,
                                     FailureAnswer onFailure) {
    Claim({int(stat)}, std::move(onSuccess), std::move(onFailure));
}

void PlayerStatsManager::ClaimAllRewards(Answer<const AchievementRewardResponse&> onSuccess, FailureAnswer onFailure) {
    std::vector<int> claimable;
    for (const auto& [stat, achievement] : Achievements())
        if (achievement && achievement->HasUnclaimedReward) claimable.push_back(stat);
    // Shows the failure before passing it on, which ClaimReward leaves to its caller.
    Claim(claimable, std::move(onSuccess), [onFailure](const Failure& failure) {
        Popup(failure);
        onFailure(failure);
    });
}

void PlayerStatsManager::Claim(const std::vector<int>& stats, Answer<const AchievementRewardResponse&> onSuccess,
                               FailureAnswer onFailure) {
    auto take = [this](const AchievementRewardResponse& response) {
        // Stored ahead of the balances, so that whatever UpdateCurrency sets off already finds the
        // new achievement records.
        UpdateAchievements(response.ClaimedAchievements);
        constexpr auto reason = CurrencyUpdateReason::AchievementReward;
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, response.RuvizazBalance, reason);
        Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, reason);
    };
    Backend::Request::User::ClaimAchievementRewards(stats).Match(this, take).Match(onSuccess, onFailure).Run();
}
