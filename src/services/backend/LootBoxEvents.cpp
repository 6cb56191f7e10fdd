/*
 * Handles the loot box events: listing, unlocking and opening boxes, making missions, and fan
 * chests. Handlers that change boxes or fan chests load them with BoxesOf, check the request,
 * alter that copy and write it back whole with SaveBoxes; a refusal before the save leaves the
 * stored rows alone. Missions are kept in the player's Record instead, and their running count in
 * Notes. LootBoxEvents ties event names to handlers, while AddBox and SpeedUpBox serve callers
 * elsewhere.
 */
#include <algorithm>

#include "engine/data/Digest.h"
#include "metagame/rules/LootBoxRules.h"
#include "services/backend/Boxes.h"
#include "services/backend/Drops.h"

using Data::LootBoxRarity;
using Data::ObjectiveType;
using Data::Statistic::Stat;
using namespace Data::LootBox;

namespace host {

namespace {

// A box whose time has run out no longer counts as unlocking, so it can wait unopened while
// another one starts.
bool IsUnlocking(const Player& me, const LootBoxData& box) {
    return box.TimeStarted > 0 && Rules::UnlockTimeRemaining(me.Config().LootBox, box, me.Now()) > 0;
}

// The pointer leads into the given boxes, so it lives only as long as they hold the box, and a
// change through it is stored by the next SaveBoxes.
LootBoxData* Unlocking(const Player& me, UserLootBoxes& boxes) {
    for (auto& [id, box] : boxes.LootBoxes)
        if (IsUnlocking(me, *box)) return box.get();
    return nullptr;
}

// ---- boxes ----

Answer GetBoxes(Player& me, const Given&) { return Answer().With("userLootBoxData", BoxesOf(me)); }

Answer StartUnlocking(Player& me, const Given& given) {
    UserLootBoxes boxes = BoxesOf(me);
    auto* box = boxes.LootBoxes.Find(given.Text("lootBoxID"));
    if (!box) return FailureCodes::LootBox_LootBoxNotFound;
    // Catches any box still running, including the requested one. The next check is left with a
    // box that has finished, whose start time must not be set anew.
    if (Unlocking(me, boxes)) return FailureCodes::LootBox_UnlockAlreadyInProgress;
    if ((*box)->TimeStarted > 0) return FailureCodes::LootBox_UnlockStartFail;
    (*box)->TimeStarted = me.Now();
    SaveBoxes(me, boxes);
    return Answer().With("lootBox", **box);
}

Answer Open(Player& me, const Given& given) {
    UserLootBoxes boxes = BoxesOf(me);
    std::string id = given.Text("lootBoxID");
    auto* found = boxes.LootBoxes.Find(id);
    if (!found) return FailureCodes::LootBox_LootBoxNotFound;
    // A copy, because the erase below destroys the entry while rarity, origin and start time are
    // still needed for the answer.
    LootBoxData box = **found;
    const auto& config = me.Config().LootBox;
    int remaining = Rules::UnlockTimeRemaining(config, box, me.Now());
    // Paying opens a box at any stage, even one never started. The free way needs a started box
    // and forgives a remainder up to Slack: exactly Slack opens, anything more is refused.
    if (given.Flag("withRez")) {
        if (!me.PayRez(Rules::OpenPrice(config, box, me.Now() + Slack)))
            return FailureCodes::LootBox_NotEnoughRezToOpen;
    } else {
        if (box.TimeStarted <= 0) return FailureCodes::LootBox_OpenNotUnlocking;
        if (remaining > Slack) return FailureCodes::LootBox_OpenStillUnlocking;
    }
    boxes.LootBoxes.erase(id);
    SaveBoxes(me, boxes);
    me.Count(Stat::ChestOpened);
    // A box bought open without being started reports 0. One started at 1000 and opened at 5000
    // reports 4000.
    int64_t unlockedIn = box.TimeStarted > 0 ? me.Now() - box.TimeStarted : 0;
    return Answer()
        .With("dropData", OpenBox(me, box.Rarity, given.Integer("clientVersion")))
        .With("openData", LootBoxOpenedData{box.Rarity, box.Origin, box.TimeStarted, remaining, unlockedIn});
}

// ---- missions ----

LootBoxRarity NextMissionRarity(Player& me) {
    using enum LootBoxRarity;
    // MissionsMade walks through these twelve places and wraps around. Places the player's level
    // does not allow are skipped but still counted: at 2 with Silver locked, the Bronze at 3 is
    // returned and the count ends at 4. Bronze is accepted without a check, which is what ends the
    // loop.
    static const LootBoxRarity cycle[] = {Bronze, Bronze, Silver, Bronze, Silver, Bronze,
                                          Gold,   Bronze, Silver, Bronze, Silver, Crystal};
    while (true) {
        LootBoxRarity rarity = cycle[size_t(me.Notes.MissionsMade++) % std::size(cycle)];
        const auto* unlock = me.Config().LootBox.UnlockData.Find(int(rarity));
        if (rarity == Bronze || (unlock && me.Record.Level >= unlock->MinimumLevel)) return rarity;
    }
}

// Not where a chest waits already, and not twice in the same level, as long as there are others.
const ListedLevel* NextMissionLevel(Player& me) {
    std::vector<const ListedLevel*> best;
    int least = INT32_MAX;
    for (const ListedLevel& level : me.Content().Levels) {
        if (!level.IsOpenAt(me.Record.Level)) continue;
        // Each waiting mission weighs 2 and the last used level 1, so a level with a chest loses
        // to the last used one. A free level scores 0, the last used one 1, one with a chest 2,
        // and one that is both 3.
        int objections =
            2 * int(std::count_if(me.Record.LootBoxMissions.begin(), me.Record.LootBoxMissions.end(),
                                  [&](const auto& mission) { return mission.second->LevelGUID == level.GUID; })) +
            (level.GUID == me.Record.LastMissionLevelID);
        // A lower score empties the list, then the next line adds the level itself. Scores of 2,
        // 1, 1 leave the second and third to draw from.
        if (objections < least) best.clear(), least = objections;
        if (objections == least) best.push_back(&level);
    }
    // Null when no level is open to the player; MakeMission then gives up.
    return best.empty() ? nullptr : best[size_t(me.Draws().Next(int(best.size())))];
}

// The first two teach: one in the last tutorial, one in the first level.
std::optional<LootBoxMissionData> FirstMissions(Player& me) {
    // The tutorial is overwritten on each match, so the last in the list stays; the first level is
    // kept once found.
    const ListedLevel *lastTutorial = nullptr, *firstLevel = nullptr;
    for (const ListedLevel& level : me.Content().Levels) {
        if (level.IsTutorial())
            lastTutorial = &level;
        else if (!firstLevel && level.IsOpenAt(1))
            firstLevel = &level;
    }
    const ListedLevel* level = me.Notes.MissionsMade == 0   ? lastTutorial
                               : me.Notes.MissionsMade == 1 ? firstLevel
                                                            : nullptr;
    // Nothing is counted here, so MakeMission goes on to the regular choice with MissionsMade
    // unchanged.
    if (!level) return {};
    // The increment yields the old count: 0 gives 500 and 1 gives 2000. After both, the rarity
    // cycle goes on at its third place.
    return LootBoxMissionData{"", level->GUID, LootBoxRarity::Bronze, me.Notes.MissionsMade++ == 0 ? 500.f : 2000.f};
}

std::optional<LootBoxMissionData> MakeMission(Player& me) {
    if (auto first = FirstMissions(me)) return first;
    // The level comes before the rarity, because NextMissionRarity moves the count and should not
    // do so when no level is open.
    const ListedLevel* level = NextMissionLevel(me);
    if (!level) return {};
    LootBoxRarity rarity = NextMissionRarity(me);
    const auto* chest = me.Content().Chests.Find(int(rarity));
    if (!chest) return {};
    // The distance grows with the player's level: 1000 with a modifier of 50 makes 1500 at level
    // 10. The identifier stays empty until GenerateMission gives one.
    return LootBoxMissionData{"", level->GUID, rarity,
                              float(chest->Distance + chest->DistanceLevelModifier * me.Record.Level)};
}

Answer GenerateMission(Player& me, const Given&) {
    const auto& config = me.Config().LootBox;
    if (int(me.Record.LootBoxMissions.size()) >= config.MissionCount) return FailureCodes::LootBox_MaxMissionReached;
    // Boxes already held block new missions too, once they reach MaxCount.
    if (int(BoxesOf(me).LootBoxes.size()) >= config.MaxCount) return FailureCodes::LootBox_MaxLootBoxReached;
    std::optional<LootBoxMissionData> mission = MakeMission(me);
    if (!mission) return FailureCodes::LootBox_GenerateMissionFail;
    mission->Id = engine::NewIdentifier();
    // Remembered for NextMissionLevel, which avoids this level next time even if the mission is
    // gone by then.
    me.Record.LastMissionLevelID = mission->LevelGUID;
    me.Record.LootBoxMissions[mission->Id] = std::make_shared<LootBoxMissionData>(*mission);
    return Answer().With("data", *mission);
}

// ---- fan chests ----

Answer WithFanChests(Answer answer, const UserLootBoxes& boxes) {
    return std::move(answer)
        .With("fanChests", boxes.FanChests)
        .With("lastFanChestAvailableTime", boxes.LastFanChestAvailableTime)
        .With("lastAdFanChestAvailableTime", boxes.LastAdFanChestAvailableTime);
}

Answer GenerateFanChest(Player& me, const Given& given) {
    UserLootBoxes boxes = BoxesOf(me);
    // One fan chest at a time: even a finished one must be opened before the next is made.
    if (!boxes.FanChests.empty()) return FailureCodes::LootBox_MaxFanChestReached;
    auto wait = int64_t(me.Config().LootBox.FanChestReloadTimeMS);
    // The way by video skips the wait and leaves LastFanChestAvailableTime as it was, so the
    // regular wait is not restarted by it.
    if (given.Flag("adFanChest")) {
        boxes.LastAdFanChestAvailableTime = me.Now();
        // OpenFanChest sets this time, so the wait runs from the last opening. Opened at 10000
        // with a wait of 60000, the next chest can be had from 70000 less Slack.
        me.Advance(ObjectiveType::WatchAd);
    } else if (me.Now() + Slack < boxes.LastFanChestAvailableTime + wait) {
        return FailureCodes::LootBox_FanChestNotAvailable;
    }
    std::string id = engine::NewIdentifier();
    boxes.FanChests[id] = std::make_shared<FanChestData>(FanChestData{id});
    SaveBoxes(me, boxes);
    return WithFanChests({}, boxes);
}

Answer OpenFanChest(Player& me, const Given& given) {
    UserLootBoxes boxes = BoxesOf(me);
    std::string id = given.Text("fanChestId");
    auto* chest = boxes.FanChests.Find(id);
    if (!chest) return FailureCodes::LootBox_FanChestNotFound;
    // Progress equal to the total is enough.
    if (float((*chest)->Progress) < me.Config().LootBox.FanChestTotal) return FailureCodes::LootBox_FanChestNotFinished;
    boxes.FanChests.erase(id);
    boxes.LastFanChestAvailableTime = me.Now();
    SaveBoxes(me, boxes);
    me.Count(Stat::FanChest);
    me.Advance(ObjectiveType::OpenFanChest);
    LootBoxRarity rarity = Rules::FanChestRarity(me.Config().LootBox, me.Record.Level);
    // The boxes are passed on after the erase, so the answer lists the fan chests without the
    // opened one and carries the new waiting time.
    return WithFanChests(Answer()
                             .With("dropData", OpenBox(me, rarity, given.Integer("version")))
                             .With("openData", LootBoxOpenedData{rarity, LootBoxOrigin::Regular}),
                         boxes);
}

}  // namespace

// ---- storage ----

UserLootBoxes BoxesOf(const Player& player) {
    // Gathered from two tables and the player's Notes. Each call builds a separate copy, so of two
    // copies changed side by side, the one saved last wins.
    UserLootBoxes boxes;
    boxes.BackendPlayerID = player.Id;
    boxes.LastAdStartTime = player.Notes.LastBoxVideo;
    boxes.LastFanChestAvailableTime = player.Notes.LastFanChest;
    boxes.LastAdFanChestAvailableTime = player.Notes.LastFanChestVideo;
    for (const Store::Row& row :
         player.Database().Select("SELECT data FROM lootbox WHERE player = ? ORDER BY rowid", player.Id)) {
        auto box = std::make_shared<LootBoxData>(row.Record<LootBoxData>(0));
        boxes.LootBoxes[box->LootBoxID] = box;
    }
    for (const Store::Row& row :
         player.Database().Select("SELECT id, progress FROM fanchest WHERE player = ?", player.Id))
        boxes.FanChests[row.Text(0)] = std::make_shared<FanChestData>(FanChestData{row.Text(0), int(row.Integer(1))});
    return boxes;
}

// Replaces all rows of the player, so it must be given the full set from BoxesOf; a box missing
// from it is deleted.
void SaveBoxes(Player& player, const UserLootBoxes& boxes) {
    Store& database = player.Database();
    database.Run("DELETE FROM lootbox WHERE player = ?", player.Id);
    // The values go in by position, so their order must match the columns of the table.
    for (const auto& [id, box] : boxes.LootBoxes)
        database.Run("INSERT INTO lootbox VALUES (?, ?, ?)", id, player.Id, engine::Json::Serialize(*box));
    database.Run("DELETE FROM fanchest WHERE player = ?", player.Id);
    for (const auto& [id, chest] : boxes.FanChests)
        database.Run("INSERT INTO fanchest VALUES (?, ?, ?)", id, player.Id, chest->Progress);
    player.Notes.LastBoxVideo = boxes.LastAdStartTime;
    player.Notes.LastFanChest = boxes.LastFanChestAvailableTime;
    player.Notes.LastFanChestVideo = boxes.LastAdFanChestAvailableTime;
}

Data::Shared<LootBoxData> AddBox(const Player& player, UserLootBoxes& boxes, LootBoxRarity rarity,
                                 LootBoxOrigin origin) {
    // Takes the lowest free slot: with 0 and 2 taken and a MaxCount of 4, the box gets 1. With
    // every slot taken the result is null.
    for (int slot = 0; slot < player.Config().LootBox.MaxCount; ++slot) {
        bool isTaken = std::any_of(boxes.LootBoxes.begin(), boxes.LootBoxes.end(),
                                   [&](const auto& box) { return box.second->Slot == slot; });
        if (isTaken) continue;
        auto box = std::make_shared<LootBoxData>(LootBoxData{engine::NewIdentifier(), origin, rarity, 0, {}, slot});
        // Only the given boxes change, so the caller has to call SaveBoxes. The returned pointer
        // is shared with them, and later changes through it are saved as well.
        return boxes.LootBoxes[box->LootBoxID] = box;
    }
    return nullptr;
}

Answer SpeedUpBox(Player& player) {
    // This function is not in the table below, so it asks for itself whether the feature is
    // active.
    if (!player.Config().LootBox.IsActive) return FailureCodes::FeatureDisabled;
    UserLootBoxes boxes = BoxesOf(player);
    LootBoxData* box = Unlocking(player, boxes);
    if (!box) return FailureCodes::LootBox_OpenNotUnlocking;
    // The delay is kept per player, not per box. After a video at 1000 with a delay of 500, the
    // next counts from 1500.
    if (player.Now() < boxes.LastAdStartTime + player.Config().LootBox.AdBoostWaitDelay)
        return FailureCodes::LootBox_AdBoostNotReadyYet;
    // The box belongs to boxes, so the SaveBoxes below stores the new time along with it.
    box->AdStartTimes.push_back(player.Now());
    boxes.LastAdStartTime = player.Now();
    SaveBoxes(player, boxes);
    return Answer().With("lootBox", *box).With("lastAdStartTime", boxes.LastAdStartTime);
}

// The handlers are local to this source, so an event without a row here cannot be reached.
const Feature LootBoxEvents = {
    [](const Data::GameConfiguration& config) { return config.LootBox.IsActive; },
    {
        {"LootBox_GetLootBoxes", FailureCodes::LootBox_FailedToGetData, GetBoxes},
        {"LootBox_StartUnlockLootBox", FailureCodes::LootBox_UnlockStartFail, StartUnlocking},
        {"LootBox_OpenLootBox", FailureCodes::LootBox_FailedToRemoveLootBox, Open},
        {"LootBox_GenerateMission", FailureCodes::LootBox_GenerateMissionFail, GenerateMission},
        {"LootBox_GenerateFanChest", FailureCodes::LootBox_FanChestNotAvailable, GenerateFanChest},
        {"LootBox_OpenFanChest", FailureCodes::LootBox_FanChestNotFound, OpenFanChest},
    }};

}  // namespace host
