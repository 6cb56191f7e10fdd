#include "services/backend/Events.h"

namespace host {

bool Attribute::Fits(const engine::JsonTree& value) const {
    if (Type == Kind::Text) return value.is_string() && value.get_ref<const std::string&>().size() <= Longest;
    if (Type == Kind::Object) return value.is_object();
    if (!value.is_number_integer()) return false;
    int64_t number = value.get<int64_t>();
    return number >= INT32_MIN && number <= INT32_MAX;
}

const std::vector<const Feature*>& AllFeatures() {
    static const std::vector<const Feature*> all = {
        &UserEvents, &AchievementEvents, &ObjectiveEvents, &LevelEvents, &GhostEvents, &LootBoxEvents, &EquipmentEvents,
        &SkinEvents, &RewardEvents, &AdBoostEvents, &TicketEvents, &CelebrationEvents, &FriendEvents, &ProfileEvents, &ChallengeEvents,
        &ShopEvents, &CompetitionEvents, &CheatEvents};
    return all;
}

}  // namespace host
