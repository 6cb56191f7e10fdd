/*
 * Hands out rewards in two ways: the daily reward is paid as soon as it is claimed, while rewards
 * for event places and offers wait as rows in the database. Grant stores a waiting reward under a
 * reference that lets each occasion count once, and WaitingRewardsOf lists those still new.
 * ClaimReward marks the row as claimed and then pays out its contents. The row stays afterwards,
 * so its reference goes on blocking a second grant.
 */
#include "engine/data/Digest.h"
#include "metagame/rules/EventRules.h"
#include "services/backend/Drops.h"
#include "services/backend/Events.h"
#include "services/backend/Rewards.h"

using Data::LootBoxRarity;
using Data::Event::EventType;
using Data::Statistic::Stat;
using Data::User::RewardBundle;
using Data::User::RewardData;
using Data::User::RewardStatus;
using Data::User::RewardType;
using DailyRewardType = Data::GameConfiguration::DailyRewardType;

namespace host {

namespace {

// ---- the daily reward ----

std::optional<LootBoxRarity> BoxOf(DailyRewardType type) {
    // None stands for a reward that is not a box; ClaimDaily then pays it in one of the two
    // currencies.
    switch (type) {
        case DailyRewardType::LootBoxBronze: return LootBoxRarity::Bronze;
        case DailyRewardType::LootBoxSilver: return LootBoxRarity::Silver;
        case DailyRewardType::LootBoxGold: return LootBoxRarity::Gold;
        default: return {};
    }
}

Answer ClaimDaily(Player& me, const Given& given) {
    const auto& config = me.Config().DailyRewards;
    Data::User::Server& record = me.Record;
    // He may claim up to Slack before the full waiting time is over.
    if (config.Rewards.empty() || me.Now() + Slack < record.LastDailyReward + int64_t(config.RefreshTimeMS))
        return FailureCodes::DailyRewards_AlreadyClaimed;
    int days = int(config.Rewards.size());
    // The count is the index of the next reward. If the list has become shorter than the count, he
    // starts over: a count of 9 with 7 rewards gives day 0. Days he missed do not set him back.
    int day = record.DailyRewardCount < days ? record.DailyRewardCount : 0;
    const auto& reward = config.Rewards.at(day);
    // The next wait runs from this claim and not from the moment it became possible.
    record.LastDailyReward = me.Now();
    // After the last reward the round begins again: with 7 rewards, day 6 is followed by day 0.
    record.DailyRewardCount = day + 1 < days ? day + 1 : 0;
    me.Count(Stat::LoginRewards);

    Answer answer;
    if (std::optional<LootBoxRarity> box = BoxOf(reward.Type)) {
        Data::LootBox::LootBoxOpenedData opened{*box, Data::LootBox::LootBoxOrigin::Reward};
        answer = Answer().With("dropData", OpenBox(me, *box, given.Integer("clientVersion"))).With("openData", opened);
    } else if (reward.Type == DailyRewardType::Rez) {
        me.Earn(0, int64_t(reward.Amount));
    } else {
        // What is neither a box nor Rez is paid in Ruvizaz.
        me.Earn(int64_t(reward.Amount));
    }
    return std::move(answer)
        .With("ruvizazBalance", record.Currencies.Ruvizaz)
        .With("rezBalance", record.Currencies.Rez);
}

// ---- waiting rewards ----

// Nothing happens when he has had one with this reference.
void Grant(Player& player, const RewardData& reward) {
    // The values have no column names, so their order must match the table. Run returns how many
    // rows it made; with 0 the reward was there already and the player is not told again.
    int made =
        player.Database().Run("INSERT OR IGNORE INTO reward VALUES (?, ?, ?, ?, ?, ?)", reward.RewardID, player.Id,
                              reward.ReferenceID, int(reward.Status), player.Now(), engine::Json::Serialize(reward));
    if (made) player.Tell("Reward_Acquired");
}

// The day number in the text makes an offer count once a day: offer "a" on day 20000 gives "offer
// a 20000". RewardOffer and IsOfferRewardedToday must build it alike, hence this one place.
std::string TodaysReference(const Player& player, const std::string& offer) {
    return "offer " + offer + " " + std::to_string(player.Today());
}

Answer GetRewards(Player& me, const Given&) { return Answer().With("rewards", WaitingRewardsOf(me)); }

Answer ClaimReward(Player& me, const Given& given) {
    std::string id = given.Text("rewardID");
    auto row = me.Database().First("SELECT player, status, data FROM reward WHERE id = ?", id);
    if (!row) return FailureCodes::Rewards_NotFound;
    // The ID comes from the client, so the row's owner is compared with the player who asks.
    if (row->Text(0) != me.Id) return FailureCodes::Rewards_NotYours;
    // The status column decides. The status inside the stored JSON is not updated by a claim and
    // remains New.
    if (row->Integer(1) != int(RewardStatus::New)) return FailureCodes::Rewards_ClaimError;
    // Marked before anything is paid, so a repeated claim is turned away by the check above.
    me.Database().Run("UPDATE reward SET status = ? WHERE id = ?", int(RewardStatus::Claimed), id);

    const auto claimed = row->Record<RewardData>(2);
    const RewardBundle& reward = claimed.Reward;
    const int version = me.Config().CurrentClientVersion;
    Data::User::RewardResult result;
    me.Earn(reward.Ruvizaz, reward.Rez);
    for (const auto& [rarity, copies] : reward.Equipments)
        GiveRandomItems(me, Data::Equipment::RarityType(rarity), copies, version, nullptr, result.Equipments);
    // Set even when the bundle has no skins; the client then gets an empty list, and the call
    // below has something to write to.
    result.SkinsDropped.emplace();
    int substitutes = 0;
    if (reward.Skins)
        substitutes = GiveRandomSkins(me, *reward.Skins, version, *result.SkinsDropped, claimed.CelebrationType);
    // The substitutes are added to the Ruvizaz he is shown. The totals are read last, so they
    // include whatever items and skins put into the purse.
    result.RuvizazAwarded = reward.Ruvizaz + substitutes, result.RuvizazTotal = me.Record.Currencies.Ruvizaz;
    result.RezAwarded = reward.Rez, result.RezTotal = me.Record.Currencies.Rez;
    return Answer().With("rewardData", result);
}

Answer GetBrackets(Player& me, const Given&) { return Answer().With("data", me.Content().Brackets); }

Answer GetBracketsWithCount(Player& me, const Given& given) {
    // None when the code leads to no board that can be counted, which is answered as a failure and
    // not as 0 players.
    std::optional<int> players = CountPlayersOn(me.Home(), given.Text("leaderboardCode"));
    if (!players) return FailureCodes::Rewards_BundleNotFound;
    return Answer().With("data", me.Content().Brackets).With("playerCount", *players);
}

}  // namespace

// At most 100 at once; newer ones move up as the older are claimed. Rewards made at the same
// moment keep the order of their rows.
std::vector<RewardData> WaitingRewardsOf(const Player& player) {
    std::vector<RewardData> rewards;
    for (const Store::Row& row : player.Database().Select(
             "SELECT data FROM reward WHERE player = ? AND status = ? ORDER BY made, rowid LIMIT 100", player.Id,
             int(RewardStatus::New)))
        rewards.push_back(row.Record<RewardData>(0));
    return rewards;
}

void RewardRank(Player& player, const Data::Event::EventData& event, const Standing& standing, int players) {
    RewardType type = Rules::RewardTypeOf(event);
    // Which bracket fits depends on the number of players as well as on the rank. A place outside
    // the brackets earns nothing.
    const RewardBundle* bracket = player.Content().FindBracket(type, standing.Rank, players);
    if (!bracket) return;
    // The event's GUID is the reference, so settling the same event twice for a player still
    // leaves him one reward.
    RewardData reward{engine::NewIdentifier(), player.Id, event.GUID,    type,          RewardStatus::New,
                      event.Celebration,       *bracket,  standing.Rank, standing.Score};
    Grant(player, reward);
}

void RewardOffer(Player& player, const std::string& offer, int rez) {
    RewardBundle pay{.Type = RewardType::OfferWall, .Rez = rez};
    Grant(player, {.RewardID = engine::NewIdentifier(),
                   .BackendPlayerID = player.Id,
                   .ReferenceID = TodaysReference(player, offer),
                   .Type = RewardType::OfferWall,
                   .Status = RewardStatus::New,
                   .Reward = pay});
}

bool IsOfferRewardedToday(const Player& player, const std::string& offer) {
    // Looks at rows of whatever status, so an offer already claimed today still counts as
    // rewarded.
    const std::string reference = TodaysReference(player, offer);
    return bool(
        player.Database().First("SELECT id FROM reward WHERE player = ? AND reference = ?", player.Id, reference));
}

const Feature RewardEvents = {
    nullptr,
    {
        {"DailyRewards_Claim", FailureCodes::DailyRewards_AlreadyClaimed, ClaimDaily},
        {"Rewards_Get", FailureCodes::Rewards_NotFound, GetRewards},
        {"Rewards_Claim", FailureCodes::Rewards_NotFound, ClaimReward},
        {"Rewards_GetBundleData", FailureCodes::Rewards_BundleNotFound, GetBrackets},
        {"Rewards_GetBundleDataWithLeaderboardPlayerCount", FailureCodes::Rewards_BundleNotFound, GetBracketsWithCount},
    }};

}  // namespace host
