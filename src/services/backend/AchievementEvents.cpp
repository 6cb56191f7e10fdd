/*
 * Merges the statistics and tutorials a client uploads into the player's record, and pays for
 * achievement milestones. Uploaded statistics pass through MergeStatistic, which drops what is not
 * acceptable, only raises what is known and refreshes the achievement. HasUnclaimedReward then
 * decides what Claimable lists and what ClaimRewards lets through to PayMilestones. The table at
 * the end binds the handlers to their request names.
 */
#include <algorithm>

#include "metagame/rules/AchievementRules.h"
#include "services/backend/Events.h"
#include "services/backend/Player.h"

using Data::Statistic::AchievementData;
using Data::Statistic::Stat;
using Data::Tutorial::TutorialSection;

namespace host {

namespace {

constexpr double LargestStatistic = 1e12;

// The client counts these too, to show them at once, but this count holds.
bool IsCountedHere(Stat statistic) {
    return statistic == Stat::RuvizazCollected || statistic == Stat::EventParticipations;
}

// GameStarted is taken as the last statistic; one added behind it would be ignored until this
// bound moves.
bool IsStatistic(int number) { return number >= 0 && number <= int(Stat::GameStarted); }

// Statistics only grow: an upload that was overtaken takes nothing back.
void MergeStatistic(Player& me, int number, double value) {
    // Written as !(value >= 0) so that NaN is dropped too; value < 0 would let it pass.
    if (!IsStatistic(number) || IsCountedHere(Stat(number)) || !(value >= 0)) return;
    double& known = me.Record.Stats.AllStats[number];
    // With 50 known, an upload of 40 leaves 50 and one of 70 gives 70; infinity ends at the cap.
    known = std::max(known, std::min(value, LargestStatistic));
    RefreshAchievement(me, Stat(number));
}

std::vector<AchievementData> Claimable(const Player& me) {
    std::vector<AchievementData> claimable;
    for (const auto& [statistic, achievement] : me.Record.Achievements)
        if (achievement->HasUnclaimedReward) claimable.push_back(*achievement);
    return claimable;
}

Answer UpdateStatsAndTutorials(Player& me, const Given& given) {
    auto stats = given.Record<Data::Statistic::Stats>("stats");
    auto tutorials = given.Record<Data::Tutorial::Tutorial>("tutorials");
    for (const auto& [number, value] : stats.AllStats) MergeStatistic(me, number, value);
    // Only grades 0 to 3 are taken, so a client cannot fill the record with keys of its own.
    for (const auto& [grade, count] : stats.CheckpointStats)
        if (grade >= 0 && grade <= 3)
            me.Record.Stats.CheckpointStats[grade] = std::max(me.Record.Stats.CheckpointStats[grade], count);

    Data::Tutorial::Tutorial& known = me.Record.Tutorials;
    // Level2Reached is taken as the highest flag: twice its bit less one sets that bit and all
    // below it, as 8 would give 15. Sections join by union, so an older upload removes none, and
    // bits above the mask are dropped.
    constexpr auto allSections = TutorialSection(2 * int64_t(TutorialSection::Level2Reached) - 1);
    known.CompletedTutorials = (known.CompletedTutorials | tutorials.CompletedTutorials) & allSections;
    // Numbers that are known already or out of range are skipped, which keeps the list short and
    // free of repeats.
    for (int statistic : tutorials.CompletedStatTutorials)
        if (IsStatistic(statistic) &&
            std::count(known.CompletedStatTutorials.begin(), known.CompletedStatTutorials.end(), statistic) == 0)
            known.CompletedStatTutorials.push_back(statistic);
    // The larger count stays, as with statistics, and only effects from 0 to 63 are accepted.
    for (const auto& [effect, count] : tutorials.PowerupsTutorials)
        if (effect >= 0 && effect < 64)
            known.PowerupsTutorials[effect] = std::max(known.PowerupsTutorials.ValueOr(effect, 0), count);
    return Answer().With("achievementsReached", Claimable(me));
}

Answer UpdateStat(Player& me, const Given& given) {
    auto progress = given.Record<Data::Statistic::StatProgressData>("statData");
    const auto* achievement = me.Record.Achievements.Find(progress.StatID);
    if (!achievement) return FailureCodes::Server_FailedToUpdateStats;
    MergeStatistic(me, progress.StatID, progress.Progress);
    // Read after the merge, so the answer shows the refreshed achievement. If the merge ignored
    // the value, it shows the state as it was.
    return Answer().With("achievement", **achievement);
}

Answer GetAchievements(Player& me, const Given&) { return Answer().With("achievements", me.Record.Achievements); }

// Pays what lies above LastClaimedMilestone. If 10 is claimed and the value has reached 10 and 50,
// then 10 is skipped, 50 is paid and becomes the last claimed. Without a configuration for the
// statistic nothing changes.
void PayMilestones(Player& me, AchievementData& record) {
    const Data::AchievementsExportConfig& config = me.Config().Achievements;
    const auto* achievement = config.Achievements->Find(int(record.StatType));
    if (!achievement || !config.Rewards) return;
    double value = me.Record.Stats.AllStats.ValueOr(int(record.StatType), 0);
    for (double milestone : Rules::ReachedMilestones(**achievement, value)) {
        if (milestone <= record.LastClaimedMilestone) continue;
        if (const auto* reward = config.Rewards->Find((*achievement)->Milestones.at(milestone)))
            me.Earn(reward->RuvizazReward, reward->RezReward);
        // Moves on even where no reward is configured, so such a milestone counts as claimed.
        record.LastClaimedMilestone = milestone;
    }
    RefreshAchievement(me, record.StatType);  // what was paid may count for a milestone itself
}

Answer ClaimRewards(Player& me, const Given& given) {
    auto claim = given.Record<Data::Statistic::AchievementClaimData>("stats");
    // A list longer than the number of statistics must contain repeats, so it is refused before
    // anything is paid.
    if (claim.Stats.size() > size_t(Stat::GameStarted) + 1) return FailureCodes::Achievements_RewardNotFound;
    std::vector<AchievementData> updated;
    for (int statistic : claim.Stats) {
        auto* record = me.Record.Achievements.Find(statistic);
        if (!record) return FailureCodes::Achievements_NotFound;
        // Looked up anew for each entry, since an earlier payment in this loop may have changed
        // it; a repeated statistic passes only if something is open again.
        if (!(*record)->HasUnclaimedReward) return FailureCodes::Achievements_RewardNotFound;
        PayMilestones(me, **record);
        updated.push_back(**record);
    }
    return Answer()
        .With("updatedAchievements", updated)
        .With("ruvizazBalance", me.Record.Currencies.Ruvizaz)
        .With("rezBalance", me.Record.Currencies.Rez);
}

}  // namespace

const Feature AchievementEvents = {
    nullptr,
    {
        {"User_UpdateStatsAndTutorials", FailureCodes::Server_FailedToUpdateStats, UpdateStatsAndTutorials},
        {"User_UpdateStat", FailureCodes::Server_FailedToUpdateStats, UpdateStat},
        {"User_GetAchievements", FailureCodes::Achievements_NotFound, GetAchievements},
        {"User_ClaimAchievementRewards", FailureCodes::Achievements_RewardNotFound, ClaimRewards},
    }};

}  // namespace host
