/*
 * Puts the player's whole state into JSON, as two layers. Server gathers what the backend knows,
 * nesting the records for equipment, skins, statistics, tutorials and objectives that are
 * registered in their own files. User wraps it with what belongs to this device, such as the
 * sign-in services used and the local settings. Because a reload replaces the Server part, a value
 * that exists only on the device has to live in the outer layer or it is lost.
 */
#include "backend/records/User.h"

#include "engine/core/Registry.h"

using namespace Data::User;

// Unspecified comes first, so a value-initialised Consent means that no answer was given. Several
// keys differ from their members and must be looked up here: ConsentAnalytics is "consentData",
// BestScores is "scores", LootBoxMissions is "missions" and HasSeenLinkReminder is
// "seenLinkRemind". LocalSettings has bare member names inside, though User stores it under
// "localSettings".
ENUMERATION(Consent, Unspecified, Accepted, Rejected)

RECORD(Data::LocalSettings, void, UIScale, LastReminderCelebration, LastReminderCelebrationMS, UnsentAnalyticsConsent)
RECORD(TicketData, void, (LastTimestampDailyTicketBelowMax, Key("lastTimestampDailyTicketBelowMax")),
       (LastTimestampWeeklyTicketBelowMax, Key("lastTimestampWeeklyTicketBelowMax")),
       (LastTimestampDailyTicketAdBoost, Key("lastTimestampDailyTicketAdBoost")),
       (LastTimestampWeeklyTicketAdBoost, Key("lastTimestampWeeklyTicketAdBoost")))
RECORD(CurrencyData, void, (Ruvizaz, Key("ruvizaz")), (Rez, Key("rez")), (DailyTicket, Key("dailyTicket")),
       (WeeklyTicket, Key("weeklyTicket")))
RECORD(LevelResult, void, (Score, Key("score")), (Distance, Key("distance")), (GhostID, Key("ghostID")))
RECORD(LevelUpData, void, (Level, Key("level")), (ParagonLevel, Key("paragonLevel")), (XP, Key("xp")),
       (RezTotal, Key("rezTotal")), (RezAwarded, Key("rezAwarded")))
RECORD(ConsentHistory, void, (BackendPlayerID, Key("backendPlayerID")), (TimeStamp, Key("timestamp")),
       (State, Key("state")))
RECORD(Data::User::Settings, void, (Language, Key("language")), (MusicVolume, Key("musicVolume")),
       (SFXVolume, Key("sfxVolume")), (VoiceVolume, Key("voiceVolume")))
RECORD(Server, void, (BackendPlayerID, Key("backendPlayerID")), (DisplayName, Key("displayName")),
       (FriendCode, Key("friendCode")), (IsValid, Key("valid")), (Level, Key("level")),
       (ParagonLevel, Key("paragonLevel")), (XP, Key("xp")), (Tickets, Key("tickets")), (BestScores, Key("scores")),
       (Currencies, Key("currencies")), (ExternalIDs, Key("externalIDs")), (Equipment, Key("equipments")),
       (LastMissionLevelID, Key("lastMissionLevelID")), (LastMissionLevelCheck, Key("lastMissionLevelCheck")),
       (LootBoxMissions, Key("missions")), (Skins, Key("skins")), (Stats, Key("stats")), (Tutorials, Key("tutorials")),
       (Objectives, Key("objectives")), (DailyRewardCount, Key("dailyRewardCount")),
       (LastDailyReward, Key("lastDailyReward")), (MaxFriends, Key("maxFriends")), (Achievements, Key("achievements")),
       (Settings, Key("settings")), (Tag, Key("tag")), (HasGuestAccount, Key("hasGuestAccount")),
       (BestDailyRank, Key("bestDailyRank")), (BestWeeklyRank, Key("bestWeeklyRank")),
       (ConsentAnalytics, Key("consentData")), (ConsentAds, Key("consentAds")),
       (LastPlayedDailyID, Key("lastPlayedDailyID")), (LastPlayedWeeklyID, Key("lastPlayedWeeklyID")),
       (ClaimedLinkReward, Key("claimedLinkReward")))
RECORD(Data::User::User, void, (BackendPlayerID, Key("backendPlayerID")), (Username, Key("username")),
       (Password, Key("password")), (Server, Key("server")), (Services, Key("services")),
       (HasSeenLinkReminder, Key("seenLinkRemind")), (LastShopState, Key("lastShopState")),
       (LocalSettings, Key("localSettings")))
