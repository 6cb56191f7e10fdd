/*
 * Loads the achievement and leaderboard lists from JSON and looks entries up in them. While the
 * program starts, isRegistered registers a loader for each of the two asset types, and the loader
 * fills the asset's vector when one is requested. The getters then search that vector from the
 * front and return a pointer into it, or null when nothing matches.
 */
#include "platform/GameServices.h"

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "foundation/Engine.h"

RECORD(GameServicesAchievement, void, Name, GPGSId, Steps, Title, TitleNumber)
RECORD(GameServicesLeaderboard::Entry, void, Name, Value)
RECORD(GameServicesLeaderboard, void, Name, GPGSId, Title, Entries)

namespace {

// The first match wins where an identifier occurs twice. The pointer goes into the list itself, so
// it is valid only while the asset lives and its vector is not changed.
template <class List>
auto* FindById(List& list, std::string_view id) {
    auto found = std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry.Id() == id; });
    return found == list.end() ? nullptr : &*found;
}
template <class List>
auto* FindByName(List& list, std::string_view name) {
    auto found = std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry.Name == name; });
    return found == list.end() ? nullptr : &*found;
}

// List is a pointer to the vector member, which lets one loader serve both asset types.
template <class T, auto List>
bool RegisterList() {
    Resources::Register(typeid(T), {"", {".json"}, [](const std::string&, std::string_view path) {
                                        auto data = std::make_shared<T>();
                                        Json::Populate((*data).*List, Resources::Load<TextAsset>(path)->Text);
                                        return data;
                                    }});
    return true;
}
// Exists for its side effect: initializing it runs both registrations. RegisterList returns true
// so that && goes on to the second.
const bool isRegistered = RegisterList<AchievementsData, &AchievementsData::Achievements>() &&
                          RegisterList<LeaderboardsData, &LeaderboardsData::Leaderboards>();

}  // namespace

const GameServicesAchievement* AchievementsData::GetAchievementById(std::string_view id) const {
    return FindById(Achievements, id);
}
const GameServicesAchievement* AchievementsData::GetAchievementByName(std::string_view name) const {
    return FindByName(Achievements, name);
}
const GameServicesLeaderboard* LeaderboardsData::GetLeaderboardById(std::string_view id) const {
    return FindById(Leaderboards, id);
}
const GameServicesLeaderboard* LeaderboardsData::GetLeaderboardByName(std::string_view name) const {
    return FindByName(Leaderboards, name);
}
