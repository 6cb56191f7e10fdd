/*
 * Walks an achievement's milestones in order up to the first one that the value misses.
 */
#include "metagame/rules/AchievementRules.h"

using Data::Statistic::Stat;

std::vector<double> Rules::ReachedMilestones(const Data::AchievementConfig& achievement, double value) {
    bool isLevel = achievement.StatType == Stat::Level || achievement.StatType == Stat::ParagonLevel;
    std::vector<double> reached;
    double needed = 0;
    for (const auto& [milestone, reward] : achievement.Milestones) {
        // Amounts 10, 20 and 30 need totals of 10, 30 and 60, so 35 reaches two.
        needed = isLevel ? milestone : needed + milestone;
        if (value < needed) break;
        reached.push_back(milestone);
    }
    return reached;
}
