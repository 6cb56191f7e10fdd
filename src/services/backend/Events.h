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

    template <class T>
    Answer&& With(const char* name, const T& value) && {
        Members[name] = engine::Json::ToTree(value);
        return std::move(*this);
    }

    engine::JsonTree Members = engine::JsonTree::object();
    std::optional<FailureCodes> Refusal;
};

constexpr size_t LongestGhost = 1 << 20;
constexpr float LongestWay = 1e9f;  // units; an int holds it

// The attributes of an event; all that belong to it are there and of their kind.
class Given {
public:
    explicit Given(const engine::JsonTree& members) : _members(members) {}
    std::string Text(const char* name) const { return _members.at(name).get<std::string>(); }
    int Integer(const char* name) const { return _members.at(name).get<int>(); }
    bool Flag(const char* name) const { return Integer(name) != 0; }
    // Throws a JsonError when a value inside is of another kind.
    template <class T>
    T Record(const char* name) const {
        return engine::Json::FromTree<T>(_members.at(name));
    }

private:
    const engine::JsonTree& _members;
};

// An event that clients send by its key.
struct Event {
    const char* Key;
    FailureCodes Malformed;  // refusal when attributes are missing or make no sense
    Answer (*Run)(Player& me, const Given& given);
    bool NeedsAttributes = true;
};
// Whether the attributes are those that client and backend have agreed on, and none is too large.
bool AreComplete(const Event& event, const engine::JsonTree& attributes);

// Events of one feature, which the configuration can switch off.
struct Feature {
    bool (*IsOn)(const Data::GameConfiguration& config);  // none: always
    std::vector<Event> Events;
};

extern const Feature UserEvents, AchievementEvents, ObjectiveEvents, LevelEvents, GhostEvents, LootBoxEvents,
    EquipmentEvents, SkinEvents, RewardEvents, AdBoostEvents, TicketEvents, CelebrationEvents, FriendEvents,
    ProfileEvents, ChallengeEvents, ShopEvents, CompetitionEvents, CheatEvents;

const std::vector<const Feature*>& AllFeatures();

}  // namespace host
