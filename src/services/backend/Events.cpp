/*
 * Checks what a client sends before a handler reads it, and lists the features whose events exist.
 * The attributes that the contract names for the event are looked up one by one and tested for
 * kind, range and length, down into nested records. Handlers can therefore read them through
 * `Given` without tests of their own.
 */
#include "services/backend/Events.h"

#include "backend/request/Contract.h"
#include "services/backend/World.h"

namespace host {

namespace {

// Limits are in bytes, not in characters.
size_t LongestText(std::string_view attribute) {
    if (attribute == "name") return 1024;  // whatever can be typed: too long for a name is an answer, not a fault
    if (attribute == "backendPlayerIDs") return 16'384;
    if (attribute == "ghost") return LongestGhost;
    return LongestId;
}

// Texts inside a record are bounded as those beside it.
bool IsBounded(std::string_view name, const engine::JsonTree& value) {
    if (value.is_string()) return value.get_ref<const std::string&>().size() <= LongestText(name);
    if (!value.is_structured()) return true;
    // A member of an object is measured by its own key, an element of an array by the name of the
    // array.
    for (auto part = value.begin(); part != value.end(); ++part)
        if (!IsBounded(value.is_object() ? std::string_view(part.key()) : name, *part)) return false;
    return true;
}

bool Fits(const Backend::EventAttribute& attribute, const engine::JsonTree& value) {
    using enum Backend::AttributeKind;
    if (attribute.Kind == Text) return value.is_string() && IsBounded(attribute.Name, value);
    if (attribute.Kind == Object) return value.is_object() && IsBounded(attribute.Name, value);
    // `Given::Integer` reads an int, so a number such as 3'000'000'000 has to be refused here.
    return value.is_number_integer() && value >= INT32_MIN && value <= INT32_MAX;
}

}  // namespace

bool AreComplete(const Event& event, const engine::JsonTree& attributes) {
    // The key must be known to the contract, as the result is used without a test.
    for (const Backend::EventAttribute& attribute : Backend::FindEvent(event.Key)->Attributes) {
        const engine::JsonTree* value = engine::Json::Member(attributes, attribute.Name);
        // A missing attribute is refused only where the event needs them; one that is there has to
        // fit in either case.
        if (value ? !Fits(attribute, *value) : event.NeedsAttributes) return false;
    }
    return true;
}

const std::vector<const Feature*>& AllFeatures() {
    // Only addresses are taken, so the order in which the tables of the other files are set up
    // does not matter.
    static const std::vector<const Feature*> all = {
        &UserEvents,      &AchievementEvents, &ObjectiveEvents, &LevelEvents,   &GhostEvents,       &LootBoxEvents,
        &EquipmentEvents, &SkinEvents,        &RewardEvents,    &AdBoostEvents, &TicketEvents,      &CelebrationEvents,
        &FriendEvents,    &ProfileEvents,     &ChallengeEvents, &ShopEvents,    &CompetitionEvents, &CheatEvents};
    return all;
}

}  // namespace host
