/*
 * Offers one point of access to the player's statistics, skins, ranks and achievements. The
 * getters for the record return references into the live data, so a change made by one method
 * shows at once in the others and nothing has to be kept in step here. Statistics are changed
 * locally and then sent together, while achievement records are replaced by those that
 * UpdateAchievements receives.
 */
#pragma once
#include "backend/records/User.h"
#include "metagame/Manager.h"

namespace Backend::Request::User {
struct AchievementRewardResponse;
}

// The player's lifetime statistics and the achievements built on them. All of it lies in his record.
class PlayerStatsManager : public Singleton<PlayerStatsManager>, public IManager {
public:
    using Stat = Data::Statistic::Stat;
    using Achievement = Data::Shared<Data::Statistic::AchievementData>;
    using AchievementMap = Data::OrderedMap<int, Achievement>;  // by statistic
    using AchievementRewardResponse = Backend::Request::User::AchievementRewardResponse;
    // The milestones on either side of the current progress. Previous is 0 before the first one is
    // reached, and both are 0 when the statistic has no achievement.
    struct Bracket {
        double Previous = 0, Next = 0;
        bool operator==(const Bracket&) const = default;
    };

    Notice<const AchievementMap&> OnAchievementsUpdated;  // those that have just come

    void Init() override {}
    // Counts as ready once the record holds an achievement. Init has nothing to do, since the
    // records come from the backend.
    bool IsInitialized() const override { return !Achievements().empty(); }

    Data::User::Server& UserServerData() const;
    const AchievementMap& Achievements() const { return UserServerData().Achievements; }
    const Data::OrderedMap<std::string, Data::User::LevelResult>& BestScores() const {
        return UserServerData().BestScores;
    }
    const Data::OrderedMap<int, Data::Shared<Data::Skins::SkinData>>& Skins() const {
        return UserServerData().Skins.Inventory;
    }
    // This and RewardConfigs return an empty map when the configuration has none, so callers can
    // search the result without a null check.
    const Data::OrderedMap<int, Data::Shared<Data::AchievementConfig>>& Configs() const;
    const Data::OrderedMap<int, Data::AchievementRewardConfig>& RewardConfigs() const;

    // ---- statistics ----
    double GetStatProgress(Stat stat) const { return UserServerData().Stats.AllStats.ValueOr(int(stat), 0); }
    double GetTimePlayed() const { return GetStatProgress(Stat::InGameTime); }
    std::string GetBestDistance() const;
    void UpdateStatsAndTutorials(Stat stat, double increment);  // here only
    void UpdateStatsAndTutorials();                             // sends all of them, and the lessons done

    void IncrementSkinStats(int torvekSkinID, int lunsaSkinID);
    void IncrementSkinStats(int skinID);
    int GetFavouriteTorvekSkin() const { return GetFavouriteSkin(true); }
    int GetFavouriteLunsaSkin() const { return GetFavouriteSkin(false); }

    void SetDailyRank(int rank);
    void SetWeeklyRank(int rank);
    void HandleNewRank(const Data::User::RewardData& reward);

    // ---- achievements ----
    Achievement GetAchievement(Stat stat) const { return Achievements().ValueOr(int(stat), nullptr); }
    // Returns 0 while an achievement that counts amounts is configured but has no record yet,
    // whatever the statistic says.
    double GetProgressToNext(Stat stat) const;  // beyond the milestones that are claimed
    Bracket GetCurrentMilestoneBracket(Stat stat) const;
    // False for a statistic without an achievement or without milestones.
    bool IsAtMaxMilestone(Stat stat) const;
    // All that wait to be claimed, else the next to come.
    std::vector<Data::AchievementRewardConfig> GetNextRewardData(Stat stat) const;
    void UpdateAchievements(const std::vector<Achievement>& records);
    void ClaimReward(Stat stat, Answer<const AchievementRewardResponse&> onSuccess, FailureAnswer onFailure);
    void ClaimAllRewards(Answer<const AchievementRewardResponse&> onSuccess, FailureAnswer onFailure);

    void OnWake() override;

private:
    void InitializeAchievements();
    int GetFavouriteSkin(bool getTorvekSkin) const;
    const Data::AchievementConfig* ConfigOf(Stat stat) const;
    void Claim(const std::vector<int>& stats, Answer<const AchievementRewardResponse&> onSuccess,
               FailureAnswer onFailure);
};
