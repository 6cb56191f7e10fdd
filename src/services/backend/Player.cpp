/*
 * Brings a player from the database into memory, changes him there and writes him back. Load or
 * Create makes the Player, the methods work on Record and Notes, and nothing reaches his row until
 * Save. Payments, experience and statistics pass through here so that their side effects go along:
 * what was paid is summed up, the client is told, and Count checks the achievement of the
 * statistic it raised. Random draws start from a seed in the notes, which Save replaces after use.
 */
#include "services/backend/Player.h"

#include <algorithm>

#include "engine/data/TextFormat.h"
#include "metagame/rules/AchievementRules.h"
#include "metagame/rules/EquipmentRules.h"
#include "services/backend/Objectives.h"

using namespace engine;
using Data::Statistic::Stat;

// Names the fields of the notes for the JSON that Save writes and Load reads, so a new field
// belongs in this list too.
RECORD(host::PlayerNotes, void, NextDraws, MissionsMade, ClaimedFreeRez, LastBoxVideo, LastFanChest, LastFanChestVideo,
       RunVideosToday, LastRunVideoDay, ChallengesToday, LastChallengeDay, LastSeededChallengeDay, NextShopChange,
       Misses)

namespace host {

namespace {

// Below the largest int of 2,147,483,647, so an amount limited to this can be stored as an int
// without loss.
constexpr int64_t FullPurse = 1'000'000'000;

// 8 characters that nobody has, without those that look alike.
std::string NewFriendCode(Store& database) {
    // 32 characters, without I, O, 0 and 1, which makes 32^8 or about 1.1 trillion codes. A second
    // try is rarely needed.
    const std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    while (true) {
        std::string code;
        while (code.size() < 8) code += letters[size_t(Random::Range(0, int(letters.size())))];
        if (!database.First("SELECT 1 FROM player WHERE friend_code = ?", code)) return code;
    }
}

void GiveSkinFromTheStart(Data::User::Server& record, int id) {
    record.Skins.Inventory[id] = std::make_shared<Data::Skins::SkinData>(Data::Skins::SkinData{id, 1, true, 0});
}

}  // namespace

// Gives nothing when the ID has no row, so callers have to check before use.
std::optional<Player> Player::Load(World& world, const std::string& id) {
    auto row = world.Database.First("SELECT data, notes FROM player WHERE id = ?", id);
    if (!row) return {};
    Player player(world);
    player.Id = id;
    player.Record = row->Record<Data::User::Server>(0);
    player.Notes = row->Record<PlayerNotes>(1);
    // The text as it was read, for Save to compare with. This relies on unchanged data being
    // serialized to the same text again.
    player._stored = row->Text(0) + row->Text(1);
    return player;
}

// Builds the player in memory only; the caller has to call Save to keep him.
Player Player::Create(World& world, const std::string& id) {
    Player player(world);
    player.Id = id;
    const Data::GameConfiguration& config = world.Config();
    // Draws takes its seed from here at its first use, so this has to be set before anything is
    // drawn for him.
    player.Notes.NextDraws = Random::RangeInclusive(0, INT32_MAX);

    Data::User::Server& record = player.Record;
    record.BackendPlayerID = id;
    record.IsValid = true;
    // From Player0000 to Player9999, so two players can have the same name; the friend code tells
    // them apart.
    record.DisplayName = fmt::format("Player{:04}", Random::Range(0, 10000));
    record.FriendCode = NewFriendCode(world.Database);
    record.MaxFriends = config.Friends.MaxFriends;
    record.Currencies.DailyTicket = config.Events.MaxDailyEventTicket;
    record.Currencies.WeeklyTicket = config.Events.MaxWeeklyEventTicket;
    record.Skins.TorvekCurrentSkin = config.Skins.DefaultTorvekSkinID;
    record.Skins.LunsaCurrentSkin = config.Skins.DefaultLunsaSkinID;
    GiveSkinFromTheStart(record, record.Skins.TorvekCurrentSkin);
    GiveSkinFromTheStart(record, record.Skins.LunsaCurrentSkin);
    record.Stats.AllStats[int(Stat::Level)] = 1;
    // RefreshAchievement marks rewards only where the record has an entry, so one is made for each
    // configured achievement.
    if (config.Achievements.Achievements)
        for (const auto& [statistic, achievement] : *config.Achievements.Achievements)
            record.Achievements[statistic] = std::make_shared<Data::Statistic::AchievementData>(
                Data::Statistic::AchievementData{Stat(statistic), false, 0});
    GiveFirstObjectives(player);
    return player;
}

void Player::Save() {
    // Has to come before the notes are serialized. The shift drops one bit so that the new seed
    // fits a signed 64-bit number without turning negative. A request that drew nothing keeps its
    // seed, and its notes stay as they were.
    if (_draws) Notes.NextDraws = int64_t(_draws->NextBits() >> 1), _draws.reset();
    std::string record = Json::Serialize(Record), notes = Json::Serialize(Notes);
    if (_stored == record + notes) return;  // most questions change nothing
    _stored = record + notes;
    // The columns after the notes repeat fields of the record so that queries can use them without
    // reading JSON. The friend code is missing from the update part: it is fixed by the first
    // Save, and a later change would reach the data alone.
    Database().Run(
        R"(INSERT INTO player (id, data, notes, name, search_name, friend_code, level, paragon, tag, torvek_skin, lunsa_skin)
        VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT (id) DO UPDATE SET data = excluded.data, notes = excluded.notes,
        name = excluded.name, search_name = excluded.search_name, level = excluded.level, paragon = excluded.paragon,
        tag = excluded.tag, torvek_skin = excluded.torvek_skin, lunsa_skin = excluded.lunsa_skin)",
        Id, record, notes, Record.DisplayName, LowerCase(Record.DisplayName, "en"), Record.FriendCode, Record.Level,
        Record.ParagonLevel, Record.Tag, Record.Skins.TorvekCurrentSkin, Record.Skins.LunsaCurrentSkin);
}

// Starts the generator at its first use. The reference holds only until Save, which discards the
// generator.
SeededRandom& Player::Draws() {
    if (!_draws) _draws.emplace(uint64_t(Notes.NextDraws));
    return *_draws;
}

// ---- what he owns ----

Data::Skins::SkinData Player::Skin(int id) const {
    // Returns a copy either way, so changing the result does not change what he owns.
    const auto* owned = Record.Skins.Inventory.Find(id);
    return owned ? **owned : Data::Skins::SkinData{id};
}

bool Player::HasAtMaximum(const Data::EquipmentConfigData& item) const {
    const auto* owned = Record.Equipment.Find(item.ID);
    return owned && (*owned)->Level >= float(Rules::MaxLevel(Config().Equipment, item.Rarity));
}

bool Player::CanWear(const Data::Equipment::EquipmentLoadout& loadout) const {
    using Data::Equipment::StatCategory;
    // An ID of 0 is an empty place and fits. Otherwise he must own the item and it must be of the
    // place's category, so a power-up in the place for a stat is refused.
    auto fits = [&](int id, StatCategory place) {
        return id == 0 || (Record.Equipment.contains(id) && Rules::CategoryOfItem(id) == place);
    };
    return fits(loadout.StatID, StatCategory::Stat) && fits(loadout.PowerUpID, StatCategory::Powerup);
}

// ---- purse ----

void Player::Earn(int64_t ruvizaz, int64_t rez) {
    Data::User::CurrencyData& purse = Record.Currencies;
    // Added in 64 bits and then limited: 999,999,990 and 50 more give 1,000,000,000. The statistic
    // below still grows by the full 50.
    purse.Ruvizaz = int(std::clamp<int64_t>(purse.Ruvizaz + ruvizaz, 0, FullPurse));
    purse.Rez = int(std::clamp<int64_t>(purse.Rez + rez, 0, FullPurse));
    if (ruvizaz > 0) Count(Stat::RuvizazCollected, double(ruvizaz));
}

bool Player::PayRuvizaz(int64_t price) {
    // A negative price would add to the purse, so it is refused. What passes is at most the
    // balance and therefore fits an int.
    if (price < 0 || price > Record.Currencies.Ruvizaz) return false;
    Record.Currencies.Ruvizaz -= int(price);
    _paid += price;
    return true;
}

bool Player::PayRez(int64_t price) {
    if (price < 0 || price > Record.Currencies.Rez) return false;
    Record.Currencies.Rez -= int(price);
    _paid += price;
    return true;
}

// Raises the experience and tells the client the new total; the level is not changed here.
void Player::GainExperience(int amount, std::string_view reason) {
    if (amount <= 0) return;
    Record.XP += amount;
    Tell("User_GainXP", {{"Amount", amount}, {"Total", Record.XP}, {"Reason", reason}});
}

// ---- what he does ----

void Player::Count(Stat statistic, double amount) {
    // The sum has to be updated first, since RefreshAchievement reads it to find the milestones
    // reached.
    Record.Stats.AllStats[int(statistic)] += amount;
    if (RefreshAchievement(*this, statistic)) Tell("User_AchievementReached");
}

void Player::Advance(Data::ObjectiveType kind, int amount) { AdvanceObjectives(*this, kind, amount); }

// Works out from the statistic whether a milestone lies above the last one claimed. With 10 and 50
// reached and 10 claimed, 50 is waiting; once 50 is claimed, nothing is.
bool RefreshAchievement(Player& player, Stat statistic) {
    const auto& achievements = player.Config().Achievements.Achievements;
    const auto* achievement = achievements ? achievements->Find(int(statistic)) : nullptr;
    auto* record = player.Record.Achievements.Find(int(statistic));
    if (!achievement || !record || !*record) return false;
    std::vector<double> reached =
        Rules::ReachedMilestones(**achievement, player.Record.Stats.AllStats.ValueOr(int(statistic), 0));
    // Kept from before the update, so that true is returned only at the change and the player is
    // not told again with each count.
    bool had = (*record)->HasUnclaimedReward;
    (*record)->HasUnclaimedReward = !reached.empty() && reached.back() > (*record)->LastClaimedMilestone;
    return (*record)->HasUnclaimedReward && !had;
}

}  // namespace host
