#pragma once
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "foundation/FailureCodes.h"

namespace Data {
struct GameConfiguration;
}

namespace host {

class Player;

// What an event answers: members of the reply, or the reason why it was refused. A refused event changes
// nothing, whatever it has done before.
class Answer {
public:
    Answer() = default;
    Answer(FailureCodes refusal) : Refusal(refusal) {}

    template <class T> Answer&& With(const char* name, const T& value) && {
        Members[name] = engine::Json::ToTree(value);
        return std::move(*this);
    }

    engine::JsonTree Members = engine::JsonTree::object();
    std::optional<FailureCodes> Refusal;
};

// One value that comes with an event.
struct Attribute {
    enum class Kind { Text, Integer, Object };
    const char* Name;
    Kind Type;
    size_t Longest = 0;  // of a text, in bytes

    bool Fits(const engine::JsonTree& value) const;
};
constexpr Attribute Text(const char* name, size_t longest = 64) { return {name, Attribute::Kind::Text, longest}; }
constexpr Attribute Integer(const char* name) { return {name, Attribute::Kind::Integer}; }
constexpr Attribute Object(const char* name) { return {name, Attribute::Kind::Object}; }
constexpr size_t LongestGhost = 1 << 20;

// The attributes as they came; all that the event declares are there and of their kind.
class Given {
public:
    explicit Given(const engine::JsonTree& members) : _members(members) {}
    std::string Text(const char* name) const { return _members.at(name).get<std::string>(); }
    int Integer(const char* name) const { return _members.at(name).get<int>(); }
    bool Flag(const char* name) const { return Integer(name) != 0; }
    // Throws a JsonError when a value inside is of another kind.
    template <class T> T Record(const char* name) const { return engine::Json::FromTree<T>(_members.at(name)); }

private:
    const engine::JsonTree& _members;
};

// An event that clients send by its key.
struct Event {
    const char* Key;
    std::vector<Attribute> Attributes;
    FailureCodes Malformed;  // refusal of attributes that are missing or make no sense
    Answer (*Run)(Player& me, const Given& given);
};

// Events of one feature, which the configuration can switch off.
struct Feature {
    bool (*IsOn)(const Data::GameConfiguration& config);  // none: always
    std::vector<Event> Events;
};

extern const Feature UserEvents, AchievementEvents, ObjectiveEvents, LevelEvents, GhostEvents, LootBoxEvents,
    EquipmentEvents, SkinEvents, RewardEvents, AdBoostEvents, TicketEvents, CelebrationEvents, FriendEvents, ProfileEvents,
    ChallengeEvents, ShopEvents, CompetitionEvents, CheatEvents;

const std::vector<const Feature*>& AllFeatures();

}  // namespace host
