/*
 * Sets down the JSON form of events, challenges, friendships, public profiles and celebrations. An
 * event or challenge carries the level and seed from which it is played, while friend requests
 * embed the sender's public profile, so a change to Public alters their JSON too. Only
 * ChallengeState is brought in from its namespace, which is why the challenge records, like the
 * profile and celebration ones, are written with their full names.
 */
#include "backend/records/Social.h"

#include "engine/core/Registry.h"

using namespace Data::Event;
using namespace Data::Social;
using Data::Challenge::ChallengeState;

// Keys do not always follow the members. ClientVersion is "patternVersion" in an event and a
// challenge entry but "ClientVersion" in a request, and "id" is a backend player in
// FacebookGameFriend but a Facebook account in FacebookFriend. LengthOfRace is computed and has no
// key: a "raceTotal" of 5000 puts the finish at 7500, so both sides must agree on what the number
// leaves out. Members without a Key, as in the celebration records, have no separate JSON name to
// protect them from a rename.
ENUMERATION(EventType, Daily, Weekly)
ENUMERATION(EventState, Next, Current, Rewarding, Done, Expired)
ENUMERATION(Data::Event::Mode, Survival, Timed, Race)
ENUMERATION(Data::Event::Mutators, SuperCorners, FatNFurious, PassGo, RuvizazBonanza, QuickLearner, HeavyLoad,
            MagneticPersonality, Haunted, GrandMaster, NiceNEasy, PlentifulPowerups, AntiGravity, ZeroGravity,
            BizarroWorld, SkillzOnly, ShockingDevelopment, PurifyingFire, ReversedWorld, Windy, DestructionDerby,
            LunsaHero, OutfitRandomizer, ReBoot, InstaDeath)
ENUMERATION(ChallengeState, Pending, Accepted, Rejected, Done)
ENUMERATION(FriendRequestState, Pending, Accepted, Rejected)

RECORD(EventData, void, (GUID, Key("id")), (Name, Key("name")), (Type, Key("type")), (Celebration, Key("celebration")),
       (Mode, Key("mode")), (State, Key("state")), (StartDate, Key("startDate")), (ExpireDate, Key("expireDate")),
       (LevelGUID, Key("levelGUID")), (LevelSeed, Key("seed")), (RaceTotal, Key("raceTotal")),
       (UnlockPlayerLevel, Key("unlockPlayerLevel")), (ClientVersion, Key("patternVersion")),
       (Mutators, Key("mutators")))
RECORD(Data::Challenge::Request, void, (FriendID, Key("friendID")), (LevelGUID, Key("levelGUID")), (Seed, Key("seed")),
       (Loadout, Key("loadout")), (TorvekSkin, Key("torvekSkin")), (LunsaSkin, Key("lunsaSkin")), (Score, Key("score")),
       (GhostID, Key("ghostID")), (ClientVersion, Key("ClientVersion")))
RECORD(Data::Challenge::Entry, void, (ChallengeID, Key("challengeID")), (FromID, Key("fromID")), (ToID, Key("toID")),
       (RequestDate, Key("requestDate")), (ExpireDate, Key("expireDate")), (State, Key("state")),
       (ClientVersion, Key("patternVersion")), (LevelGUID, Key("levelGUID")), (Seed, Key("seed")),
       (EquipmentLoadout, Key("loadout")), (TorvekFromSkin, Key("torvekFromSkin")),
       (LunsaFromSkin, Key("lunsaFromSkin")), (Winner, Key("winner")), (ScoreFrom, Key("scoreFrom")),
       (ScoreTo, Key("scoreTo")), (GhostIDFrom, Key("ghostIDFrom")), (GhostIDTo, Key("ghostIDTo")),
       (RewardFromCollected, Key("rewardFromCollect")), (RewardToCollected, Key("rewardToCollect")))
RECORD(Data::User::Public, void, (BackendPlayerID, Key("backendPlayerID")), (DisplayName, Key("displayName")),
       (Name, Key("name")), (FriendCode, Key("friendCode")), (Level, Key("level")), (ParagonLevel, Key("paragonLevel")),
       (TorvekSkin, Key("torvekSkin")), (LunsaSkin, Key("lunsaSkin")), (LastOnline, Key("lastOnline")),
       (FriendCount, Key("friendCount")), (Tag, Key("tag")))
RECORD(FriendRequest, void, (RequestID, Key("requestID")), (BackendPlayerID, Key("backendPlayerID")),
       (FriendID, Key("friendID")), (FriendPublicData, Key("friendPublicData")), (RequestDate, Key("requestDate")),
       (State, Key("state")))
RECORD(Friend, void, (BackendPlayerID, Key("backendPlayerID")), (DisplayName, Key("displayName")),
       (FriendSince, Key("friendSince")), (isFacebookFriend, Key("isFB")))
RECORD(UserFriends, void, (BackendPlayerID, Key("backendPlayerID")), (ChallengeSentToday, Key("challengeSentToday")),
       (LastChallengeDay, Key("lastChallengeDay")), (Friends, Key("friends")))
RECORD(FacebookGameFriend, void, (DisplayName, Key("displayName")), (BackendPlayerID, Key("id")),
       (Online, Key("online")))
RECORD(FacebookFriend, void, (Name, Key("displayName")), (FacebookID, Key("id")), (LinkToProfilePic, Key("profilePic")))
RECORD(Data::Celebration::CelebrationDate, void, Day, Month)
RECORD(Data::Celebration::CelebrationData, void, Celebration, Version, Start, End)
