/*
 * Moves a player's objectives through their cycle: a slot is filled by a draw, gathers progress,
 * is claimed or cancelled, and then stands empty until a refill. An ID of 0 marks an empty slot,
 * and the daily slots and the one for a video hold the same kind of data. Draws leave out what the
 * player already holds, and progress arrives through AdvanceObjectives, which Player::Advance
 * calls. SettleObjectives fills empty daily slots after midnight, RefillObjective sooner for Rez;
 * the video slot is filled by FillAdObjective.
 */
#include <algorithm>

#include "services/backend/Events.h"
#include "services/backend/Objectives.h"
#include "services/backend/Settling.h"

using Data::ObjectiveType;
using Data::Objective::ObjectiveData;
using Data::Statistic::Stat;

namespace host {

namespace {

constexpr int64_t WaitForNext = Hour;  // before an emptied slot can be filled for Rez or a video

// Null when the configuration has no objective with this ID. Claiming then fails and progress
// passes the slot by.
const Data::ObjectiveConfigData* DefinitionOf(const Player& player, const ObjectiveData& objective) {
    const auto* found = player.Config().Objectives.ObjectivesData.Find(objective.ID);
    return found ? found->get() : nullptr;
}

// Rounds up to the next whole day since 1970: at day 100.4 Today() is 100, so the result is the
// start of day 101.
int64_t NextMidnight(const Player& player) { return (player.Today() + 1) * Day; }

// Nobody is sent to what he has not unlocked yet.
bool IsPossible(const Player& player, ObjectiveType kind) {
    const Data::GameConfiguration& config = player.Config();
    int level = player.Record.Level;
    switch (kind) {
        case ObjectiveType::PlayDailyEvent:
        case ObjectiveType::UseAllEventTickets:
            return config.Events.IsActive && level >= config.Events.UnlockLevels.Daily1;
        case ObjectiveType::PurchaseEquipment:
            return config.Shop.IsVariableShopActive && level >= config.Shop.UnlockLevel;
        // Only unlocked skins count. With the starting pair the test is 2 > 2 and fails; a third
        // one gives him something to change to.
        case ObjectiveType::ChangeSkin:  // he begins with one for the ball and one for the rider
            return std::ranges::count_if(player.Record.Skins.Inventory,
                                         [](const auto& skin) { return skin.second->Unlocked; }) > 2;
        default: return true;
    }
}

// Picks evenly among the IDs that are configured, possible for him and not yet held, neither in a
// daily slot nor in the video one. When none is left it returns an objective with ID 0, which
// leaves the slot empty.
ObjectiveData Draw(Player& player, const std::vector<int>& ids) {
    const auto& objectives = player.Record.Objectives;
    std::vector<int> candidates;
    for (int id : ids) {
        const auto* definition = player.Config().Objectives.ObjectivesData.Find(id);
        bool isHeld = objectives.AdObjective && objectives.AdObjective->ID == id;
        for (const auto& [slot, objective] : objectives.DailyObjectives) isHeld |= objective->ID == id;
        if (definition && !isHeld && IsPossible(player, (*definition)->Type)) candidates.push_back(id);
    }
    if (candidates.empty()) return {};
    return {candidates[size_t(player.Draws().Next(int(candidates.size())))]};
}

// The one in a daily slot, or the one for a video.
std::shared_ptr<ObjectiveData> Find(Player& player, const Given& given) {
    // The pointer shares the object in the record, so what the callers change through it is
    // changed for the player. Null when there is no such slot.
    auto& objectives = player.Record.Objectives;
    if (given.Flag("isAdObjective")) return objectives.AdObjective;
    auto* slot = objectives.DailyObjectives.Find(given.Integer("slot"));
    return slot ? *slot : nullptr;
}

void Empty(const Player& player, ObjectiveData& objective) { objective = {0, 0, player.Now() + WaitForNext}; }

// ---- events ----

Answer GetObjectives(Player& me, const Given&) { return Answer().With("objectives", me.Record.Objectives); }

// Pays out a completed objective from either kind of slot and empties it.
Answer ClaimObjective(Player& me, const Given& given) {
    std::shared_ptr<ObjectiveData> objective = Find(me, given);
    const Data::ObjectiveConfigData* definition = objective ? DefinitionOf(me, *objective) : nullptr;
    if (!definition) return FailureCodes::Objectives_MissingData;
    if (objective->Progress < definition->Count) return FailureCodes::Objectives_NotCompleted;
    // The definition belongs to the configuration and not to the slot, so the reward can still be
    // read from it afterwards. Emptying first also keeps the claimed objective out of the Advance
    // below.
    Empty(me, *objective);
    me.Earn(definition->RuvizazAwarded);
    me.GainExperience(definition->XpGained, "ObjectiveReward");
    me.Count(Stat::DailyObjectives);
    me.Advance(ObjectiveType::ClaimDailyObjective);
    return Answer()
        .With("ruvizazAwarded", definition->RuvizazAwarded)
        .With("ruvizazBalance", me.Record.Currencies.Ruvizaz)
        .With("xpEarned", definition->XpGained)
        .With("objective", *objective);
}

// Gives up an objective without a reward. It asks only for an ID above 0, so an objective that has
// left the configuration can still be cleared away here.
Answer Cancel(Player& me, const Given& given) {
    std::shared_ptr<ObjectiveData> objective = Find(me, given);
    if (!objective || objective->ID <= 0) return FailureCodes::Objectives_MissingData;
    Empty(me, *objective);
    return Answer().With("objective", *objective);
}

Answer RefillObjective(Player& me, const Given& given) {
    auto* slot = me.Record.Objectives.DailyObjectives.Find(given.Integer("slot"));
    // Only an empty slot whose waiting time is over can be refilled.
    if (!slot || (*slot)->ID > 0 || me.Now() < (*slot)->NextPayRefillTime)
        return FailureCodes::Objectives_RefillNotReady;
    // The price is asked for after the slot has passed its checks, so a refusal costs nothing.
    int price = me.Config().Objectives.RefreshDailyRezCost;
    if (!me.PayRez(price)) return FailureCodes::Currency_NotEnoughRez;
    **slot = Draw(me, me.Content().Objectives.UserRefreshableIds);
    // The new objective is already in its slot, so if it is itself one about refreshing, this
    // refill counts for it.
    me.Advance(ObjectiveType::RefreshObjective);
    return Answer().With("objective", **slot).With("rezSpent", price).With("rezBalance", me.Record.Currencies.Rez);
}

}  // namespace

void GiveFirstObjectives(Player& player) {
    auto& objectives = player.Record.Objectives;
    const std::vector<int>& first = player.Content().Objectives.StartingIds;
    // Slots beyond the end of the starting list get ID 0: with 3 slots and 2 starting IDs, the
    // third stays empty for now.
    for (int slot = 0; slot < player.Config().Objectives.DailyCount; ++slot)
        objectives.DailyObjectives[slot] =
            std::make_shared<ObjectiveData>(ObjectiveData{size_t(slot) < first.size() ? first[size_t(slot)] : 0});
    objectives.AdObjective = std::make_shared<ObjectiveData>();
    objectives.NextDailyRefillTime = NextMidnight(player);
}

// Fills the empty daily slots once midnight has passed. Objectives that are still held stay with
// their progress, and the video slot is not touched.
void SettleObjectives(Player& player) {
    auto& objectives = player.Record.Objectives;
    if (player.Now() < objectives.NextDailyRefillTime) return;
    for (int slot = 0; slot < player.Config().Objectives.DailyCount; ++slot) {
        std::shared_ptr<ObjectiveData>& objective = objectives.DailyObjectives[slot];
        // A slot may be missing when DailyCount has grown. It needs an object before the draw,
        // because Draw looks into each daily slot.
        if (!objective) objective = std::make_shared<ObjectiveData>();
        if (objective->ID <= 0) *objective = Draw(player, player.Content().Objectives.RegularIds);
    }
    // Reckoned from now and not from the old time, so several days away bring one refill and not
    // one for each day.
    objectives.NextDailyRefillTime = NextMidnight(player);
}

void AdvanceObjectives(Player& player, ObjectiveType kind, int amount) {
    auto advance = [&](ObjectiveData& objective) {
        const Data::ObjectiveConfigData* definition = DefinitionOf(player, objective);
        // A completed objective is left alone, so it sends no further messages while it waits to
        // be claimed.
        if (!definition || definition->Type != kind || objective.Progress >= definition->Count) return;
        // Progress stops at the goal: at 3 of 6, an amount of 5 gives 6 and not 8.
        objective.Progress = std::min(objective.Progress + amount, definition->Count);
        player.Tell("User_ProgressObjective", {{"Id", objective.ID}, {"Progress", objective.Progress}});
    };
    if (amount <= 0) return;
    for (auto& [slot, objective] : player.Record.Objectives.DailyObjectives) advance(*objective);
    if (player.Record.Objectives.AdObjective) advance(*player.Record.Objectives.AdObjective);
}

Answer FillAdObjective(Player& me) {
    auto& objective = me.Record.Objectives.AdObjective;
    // The record may have no video objective yet; an empty one stands in so that the checks below
    // can read it.
    if (!objective) objective = std::make_shared<ObjectiveData>();
    if (objective->ID > 0) return FailureCodes::Objectives_ExistingData;
    if (me.Now() < objective->NextPayRefillTime) return FailureCodes::Objectives_RefillNotReady;
    *objective = Draw(me, me.Content().Objectives.AdRefreshableIds);
    return Answer().With("objective", *objective);
}

const Feature ObjectiveEvents = {nullptr,
                                 {
                                     {"Objective_GetObjectives", FailureCodes::Objectives_MissingData, GetObjectives},
                                     {"Objective_ClaimReward", FailureCodes::Objectives_MissingData, ClaimObjective},
                                     {"Objective_Cancel", FailureCodes::Objectives_MissingData, Cancel},
                                     {"Objective_Refill", FailureCodes::Objectives_RefillNotReady, RefillObjective},
                                 }};

}  // namespace host
