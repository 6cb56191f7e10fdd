// A mission is the backend's promise of a chest at some distance in some level.
#include "backend/request/LevelRequests.h"
#include "backend/request/LootBoxRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/rules/LootBoxRules.h"

// The missions live in the player record rather than in this manager, so callers change that
// record directly through the reference and ClearLootBoxes doesn't touch them.
Data::OrderedMap<std::string, LootBoxManager::Mission>& LootBoxManager::LootBoxMission() const {
    return UserServer().LootBoxMissions;
}

void LootBoxManager::StoreMission(const Mission& mission) {
    // Keyed by ID, so a mission that arrives twice overwrites itself. Null means that the reply
    // brought none.
    if (mission) LootBoxMission()[mission->Id] = mission;
}

// ---- asking for one: at the start, and after each chest that was brought home ----

bool LootBoxManager::WantsMission() const {
    if (!_hasFetchedLootBoxOnce || !IsFeatureActive()) return false;
    auto lessonsDone = int64_t(UserServer().Tutorials.CompletedTutorials);
    // Completed tutorials are bit flags; no mission is asked for until the one for Game2 is set.
    if (!(lessonsDone & int64_t(Data::Tutorial::TutorialSection::Game2))) return false;
    // Both limits must leave room: with a MissionCount of 3, three waiting missions stop the
    // requests, and so does a full shelf.
    return int(LootBoxMission().size()) < Config().MissionCount && int(_lootBoxes.size()) < Config().MaxCount;
}

void LootBoxManager::TryCreateMission() {
    if (!WantsMission()) return;
    if (_retryMissionCreateTimer > 0 || !UserManager::BackendIsAvailable()) {
        _retryMissionCreateTimer -= Time::Delta();
        return;
    }
    _retryMissionCreateTimer = Meta::Held;
    auto take = [this](const Backend::Request::LootBox::LootBoxGenerateMissionResponse& response) {
        // The timer stays held after a success, even if there is room for more missions.
        // CheckMissionResults zeroes it when a chest has been brought home.
        _retryMissionCreateTimer = Meta::Held;
        StoreMission(response.NewMissionData);
        Meta::SavePlayer();
    };
    auto retry = [this](const Failure& failure) {
        _retryMissionCreateTimer = RetryMissionTimer;
        // The popup appears only if the repair doesn't take the failure on.
        if (!TryRepair(failure, FailureRepairType::UserServerData)) Meta::PopupOnce(failure);
    };
    Backend::Request::LootBox::LootBoxGenerateMission().Run(this, take, retry);
}

// ---- where they wait ----

float LootBoxManager::LootBoxDistance(const Data::LootBox::LootBoxMissionData& mission) const {
    return Rules::MissionDistance(Config(), mission);
}

std::vector<LootBoxManager::Mission> LootBoxManager::CurrentLevelLootBoxes(std::string_view levelGUID) const {
    std::string level = levelGUID.empty() ? MetaRun::Current().LevelGUID() : std::string(levelGUID);
    std::vector<Mission> missions;
    for (const auto& [id, mission] : LootBoxMission())
        if (mission && mission->LevelGUID == level) missions.push_back(mission);
    return missions;
}

LootBoxManager::Mission LootBoxManager::CurrentLevelLootBox(std::string_view levelGUID) const {
    // Returns the first match in the map's order. Unlike in CurrentLevelLootBoxes, an empty GUID
    // doesn't stand for the level in play.
    for (const auto& [id, mission] : LootBoxMission())
        if (mission && mission->LevelGUID == levelGUID) return mission;
    return nullptr;
}

// ---- in a run: the n-th pickup that is linked stands for the n-th mission reached ----

std::vector<LootBoxManager::Mission> LootBoxManager::LootBoxesAtCurrentDistance() const {
    std::vector<Mission> missions = CurrentLevelLootBoxes();
    float reached = MetaRun::Current().NewestPatternStart();
    // A mission counts as reached once the newest pattern starts at or beyond it: with a start of
    // 100, one at 100 stays and one at 120 is dropped.
    std::erase_if(missions, [&](const Mission& mission) { return LootBoxDistance(*mission) > reached; });
    return missions;
}

bool LootBoxManager::CanSpawnLootBox() const {
    // With two missions reached and one pickup linked, one more may appear; with two linked, none
    // until the next mission is reached.
    return IsFeatureActive() && MetaRun::Current().IsNormalRun() &&
           _lootBoxSpawned.size() < LootBoxesAtCurrentDistance().size();
}

Data::LootBoxRarity LootBoxManager::CurrentLootBoxRarity() const {
    // The number of linked pickups is the index of the next mission. If none is left, at() throws,
    // so CanSpawnLootBox has to be asked first.
    return LootBoxesAtCurrentDistance().at(_lootBoxSpawned.size())->Rarity;
}

LootBoxManager::Mission LootBoxManager::LinkMissionToLootBox(Component& lootBox) {
    if (!CanSpawnLootBox()) return nullptr;
    // Added before the lookup, hence the minus one: the first pickup makes the size 1 and takes
    // mission 0. Entries stay after their pickup has died, so its mission isn't handed out again
    // until Reset.
    _lootBoxSpawned.push_back(&lootBox);
    return LootBoxesAtCurrentDistance()[_lootBoxSpawned.size() - 1];
}

Component* LootBoxManager::ClosestLootBox() const {
    Component* closest = nullptr;
    float closestDistance = std::numeric_limits<float>::infinity();
    for (Component* chest : _lootBoxSpawned) {
        // Dead pickups are still in the list as null references, and inactive ones are not on
        // show.
        if (!chest || !chest->Node().IsActive()) continue;
        Vector2 way = chest->Node().Position() - MetaRun::Current().BallPosition();
        // Squared distances keep the same order as real ones, so no root is needed.
        float distance = glm::dot(way, way);
        if (distance >= closestDistance) continue;
        closest = chest;
        closestDistance = distance;
    }
    return closest;
}

// ---- after a run ----

void LootBoxManager::CheckMissionResults(const std::string& levelGUID,
                                         const Backend::Request::Level::PlayedRun& results,
                                         const std::vector<Box>& awardedLootBoxes,
                                         const std::vector<Mission>& newMissions) {
    if (!IsFeatureActive()) return;
    // Both lists must have entries: a chest counts as brought home only if the run collected it
    // and the backend awarded one. Otherwise a normal run is counted as an attempt that failed.
    if (!results.LootBoxCollected.empty() && !awardedLootBoxes.empty()) {
        _retryMissionCreateTimer = 0;
        for (const Box& box : Meta::Present(awardedLootBoxes)) _lootBoxes[box->Slot] = box;
        for (const Mission& mission : results.LootBoxCollected) LootBoxMission().erase(mission->Id);
    } else if (MetaRun::Current().IsNormalRun()) {
        CountFailedAttempts(levelGUID, results.Distance);
    }
    // New missions are stored after the collected ones are erased, so that the erasing can't
    // remove one that has just come in.
    for (const Mission& mission : newMissions) StoreMission(mission);

    int fans = int(results.Stats.ValueOr(Data::Statistic::Stat::FansHit, 0));
    // The same fans count in full for each fan chest, whether or not the run brought a chest home.
    for (const auto& [id, chest] : _fanChests) chest->Progress += fans;
}

void LootBoxManager::CountFailedAttempts(const std::string& levelGUID, float distance) {
    // With a share of 0.5 and a mission at 1000, a run of 600 counts as a failed attempt and one
    // of exactly 500 doesn't. The list is a copy, but its entries point to the player's own
    // missions, so the count is kept there.
    for (const Mission& mission : CurrentLevelLootBoxes(levelGUID))
        if (distance > Config().MinDistanceFailPercentage * mission->Distance) ++mission->MissionFailCount;
}
