/*
 * Answers the player's requests about himself: his record and start data, levels, name, settings,
 * consent and one-time gifts. The table at the end ties each request name to a handler and a
 * failure code. A handler gets the player and the given arguments, and one that can refuse does so
 * before it writes to his record. Rewards are booked through Earn before the balance is read for
 * the reply.
 */
#include <algorithm>

#include "engine/data/TextFormat.h"
#include "metagame/WordFilter.h"
#include "services/backend/Competitions.h"
#include "services/backend/Events.h"
#include "services/backend/Rewards.h"
#include "services/backend/SeededPlayers.h"
#include "services/backend/ShopOffers.h"
#include "services/backend/Social.h"

using Data::Statistic::Stat;

namespace host {

namespace {

Answer GetServerData(Player& me, const Given&) { return Answer().With("data", me.Record); }

// Setting the flag twice changes nothing, so a repeated request gets the same reply.
Answer GuestAccountPresent(Player& me, const Given&) {
    me.Record.HasGuestAccount = true;
    return Answer().With("data", me.Record);
}

// All seven, or the game waits for ever.
Answer GetInitData(Player& me, const Given&) {
    return Answer()
        .With("levels", me.Content().LevelTree)
        .With("events", EventsFor(me))
        .With("friends", FriendsOf(me))
        .With("friendRequests", FriendRequestsOf(me))
        .With("challenges", ChallengesOf(me))
        .With("rewards", WaitingRewardsOf(me))
        .With("celebrationData", NextCelebration(me.Home()));
}

Answer GetConfiguration(Player& me, const Given&) {
    // There is one configuration; who asks for another type is told by the type of this one.
    return Answer().With("configData", me.Config()).With("serverVersion", std::string("local"));
}

Answer GetLevels(Player& me, const Given&) { return Answer().With("levelsData", me.Content().LevelTree); }

Answer RequestLevelUp(Player& me, const Given&) {
    Data::User::Server& record = me.Record;
    // One request gives one level, and the XP must exceed the need, not just meet it. With 100
    // needed, 100 XP is refused and 130 leaves 30, which count towards the next level.
    int64_t needed = me.Config().Player.ExperienceToLeave(record.Level);
    if (record.XP <= needed) return FailureCodes::Server_NotEnoughXPToLevelUp;
    record.XP -= needed;
    // Decided before anything is raised, so the step that reaches MaxLevel is still an ordinary
    // one. With a MaxLevel of 50, 49 becomes 50; the next request leaves Level at 50 and raises
    // ParagonLevel.
    bool isParagon = record.Level >= me.Config().Player.MaxLevel;
    int reached = isParagon ? ++record.ParagonLevel : ++record.Level;
    Stat statistic = isParagon ? Stat::ParagonLevel : Stat::Level;
    // Passes the gap between the level reached and the stored statistic, not a plain 1: with 7
    // reached and 5 stored that is 2. A statistic not stored yet counts as 0.
    me.Count(statistic, reached - record.Stats.AllStats.ValueOr(int(statistic), 0));
    // Levels 5, 10, 15 and so on give 10, the others 2. Paragon levels go by their own number, so
    // the fifth of them gives 10 again.
    int rez = reached % 5 == 0 ? 10 : 2;
    me.Earn(0, rez);

    Answer answer = Answer().With("levelUpData", Data::User::LevelUpData{record.Level, record.ParagonLevel, record.XP,
                                                                         record.Currencies.Rez, rez});
    // Paragon levels end here: the request for friendship and the offers go with ordinary levels
    // only.
    if (isParagon) return answer;
    AskForFriendship(me);
    if (const Good* offer = OpenOffersOfLevel(me)) return std::move(answer).With("oneTimeOffer", offer->Item);
    return answer;
}

// ---- name ----

bool IsGoodName(const Player& me, const std::string& name) {
    const auto& limits = me.Config().Player;
    // Bytes from 128 up are refused first, so every letter is one byte and size() counts
    // characters. The unsigned char matters, because isalnum is undefined for negative values. An
    // empty name passes this test and is left to MinNameChar.
    bool isPlain = std::all_of(name.begin(), name.end(), [](unsigned char c) { return c < 128 && std::isalnum(c); });
    return isPlain && int(name.size()) >= limits.MinNameChar && int(name.size()) <= limits.MaxNameChar &&
           !WordFilter::Current().Contains(name, {});
}

Answer ChangeName(Player& me, const Given& given) {
    std::string name = given.Text("name");
    if (!IsGoodName(me, name)) return FailureCodes::Server_InvalidName;
    // Names are compared in lower case, so "Mia" and "MIA" cannot belong to two players. His own
    // row is left out, which lets him change the case of his name; that is still a change to pay
    // for.
    if (me.Database().First("SELECT 1 FROM player WHERE search_name = ? AND id <> ?", engine::LowerCase(name, "en"),
                            me.Id))
        return FailureCodes::Server_NameTaken;
    // The first choice of a name is free, and so is the name that he has: a lost reply makes him ask again.
    bool isFree = engine::LowerCase(me.Record.DisplayName, "en").starts_with("player") || name == me.Record.DisplayName;
    // PayRez is reached only when the change costs something and the name has passed all checks,
    // so a refused name costs nothing.
    if (!isFree && !me.PayRez(me.Config().Player.NameChangeRezPrice)) return FailureCodes::Currency_NotEnoughRez;
    me.Record.DisplayName = name;
    return Answer().With("rezBalance", me.Record.Currencies.Rez);
}

// ---- settings and gifts ----

Answer SaveSettings(Player& me, const Given& given) {
    auto settings = given.Record<Data::User::Settings>("settings");
    // NaN would pass through clamp unchanged, so it is refused, as infinity is. Other values are
    // drawn into range: 1.5 becomes 1. All this happens on a copy, so a refusal at the last volume
    // leaves the stored settings as they were.
    for (float* volume : {&settings.MusicVolume, &settings.SFXVolume, &settings.VoiceVolume}) {
        if (!std::isfinite(*volume)) return FailureCodes::Server_FailedToUpdate;
        *volume = std::clamp(*volume, 0.f, 1.f);
    }
    me.Record.Settings = settings;
    return {};
}

Answer SetConsent(Player& me, const Given& given) {
    int analytics = given.Integer("analytics"), ads = given.Integer("ads");
    // Both numbers are checked before either is stored: one bad value refuses the pair, and the
    // casts below cannot give a Consent outside the range.
    auto isAnswer = [](int value) { return value >= int(Consent::Unspecified) && value <= int(Consent::Rejected); };
    if (!isAnswer(analytics) || !isAnswer(ads)) return FailureCodes::FailedToSetConsent;
    me.Record.ConsentAnalytics = Consent(analytics);
    me.Record.ConsentAds = Consent(ads);
    return Answer().With("analytics", me.Record.ConsentAnalytics).With("ads", me.Record.ConsentAds);
}

Answer ClaimLinkReward(Player& me, const Given&) {
    // A player without a linked account gets the same code as one who has already claimed.
    if (me.Record.ClaimedLinkReward || me.Record.ExternalIDs.empty())
        return FailureCodes::Social_LinkRewardAlreadyClaimed;
    me.Record.ClaimedLinkReward = true;
    int rez = me.Config().Player.LinkReward;
    me.Earn(0, rez);
    return Answer().With("rezAwarded", rez).With("rezTotal", me.Record.Currencies.Rez);
}

Answer ClaimFreeRez(Player& me, const Given&) {
    // This mark is kept in Notes, apart from the Record that the replies above send as a whole.
    if (me.Notes.ClaimedFreeRez) return FailureCodes::Tutorial_FreeRezAlreadyClaimed;
    me.Notes.ClaimedFreeRez = true;
    int rez = me.Config().Tutorial.FreeRezAmount;
    me.Earn(0, rez);
    return Answer().With("rezAwarded", rez).With("rezTotal", me.Record.Currencies.Rez);
}

}  // namespace

// The handlers have no name outside this file, so a request reaches them only through a row here.
// The row names one code, but a handler may return a closer one: ChangeName also answers that the
// name is taken or that the rez is not enough.
const Feature UserEvents = {
    nullptr,
    {
        {"User_GetServerData", FailureCodes::Server_FailedToGetUserServerData, GetServerData},
        {"User_GuestAccountPresent", FailureCodes::Server_FailedToSetUserServerData, GuestAccountPresent},
        {"User_GetInitData", FailureCodes::Server_FailedToGetInitData, GetInitData},
        {"User_RequestLevelUp", FailureCodes::Server_FailedToLevelUp, RequestLevelUp},
        {"User_ChangeName", FailureCodes::Server_InvalidName, ChangeName},
        {"User_SaveSettings", FailureCodes::Server_FailedToUpdate, SaveSettings},
        {"User_SetConsent", FailureCodes::FailedToSetConsent, SetConsent},
        {"User_ClaimLinkReward", FailureCodes::Social_LinkRewardAlreadyClaimed, ClaimLinkReward},
        {"Tutorial_ClaimFreeRez", FailureCodes::Tutorial_FreeRezAlreadyClaimed, ClaimFreeRez},
        {"GameConfiguration_Get", FailureCodes::NoServerConfiguration, GetConfiguration},
        {"Level_GetLevelsData", FailureCodes::Level_GetLevelsFailed, GetLevels},
    }};

}  // namespace host
