#pragma once
#include "backend/records/Equipment.h"

// Events, challenges, friends and celebrations.
namespace Data::Event {

enum class EventType { Daily, Weekly };
enum class EventState { Next, Current, Rewarding, Done, Expired };
enum class Mode { Survival, Timed, Race };
enum class Mutators {
    SuperCorners,
    FatNFurious,
    PassGo,
    RuvizazBonanza,
    QuickLearner,
    HeavyLoad,
    MagneticPersonality,
    Haunted,
    GrandMaster,
    NiceNEasy,
    PlentifulPowerups,
    AntiGravity,
    ZeroGravity,
    BizarroWorld,
    SkillzOnly,
    ShockingDevelopment,
    PurifyingFire,
    ReversedWorld,
    Windy,
    DestructionDerby,
    LunsaHero,
    OutfitRandomizer,
    ReBoot,
    InstaDeath,
};

struct EventData {
    std::string GUID;
    std::string Name;
    EventType Type{};
    CelebrationType Celebration{};
    Event::Mode Mode{};
    EventState State{};
    int64_t StartDate = 0, ExpireDate = 0;
    std::string LevelGUID;
    int LevelSeed = 0;    // the same for every entrant
    float RaceTotal = 0;  // seconds of a timed event, road before the last pattern of a race; 0 or less: the usual
    int UnlockPlayerLevel = 0;
    int ClientVersion = 0;
    std::vector<Event::Mutators> Mutators;

    // Patterns differ in length, so the last one may begin late. It is long enough for the same finish line always.
    static constexpr float FinalStraight = 2500;
    float LengthOfRace() const { return RaceTotal + FinalStraight; }
};

}  // namespace Data::Event

namespace Data::Challenge {

enum class ChallengeState { Pending, Accepted, Rejected, Done };

struct Request {
    std::string FriendID;
    std::string LevelGUID;
    int Seed = 0;
    Equipment::EquipmentLoadout Loadout;
    int TorvekSkin = 0, LunsaSkin = 0;
    float Score = 0;
    std::string GhostID;
    int ClientVersion = 0;
};

struct Entry {
    std::string ChallengeID;
    std::string FromID, ToID;
    int64_t RequestDate = 0, ExpireDate = 0;
    ChallengeState State{};
    int ClientVersion = 0;
    std::string LevelGUID;
    int Seed = 0;
    Equipment::EquipmentLoadout EquipmentLoadout;  // the sender's, as the skins
    int TorvekFromSkin = 0, LunsaFromSkin = 0;
    std::string Winner;
    int ScoreFrom = 0, ScoreTo = 0;
    std::string GhostIDFrom, GhostIDTo;
    bool RewardFromCollected = false, RewardToCollected = false;
};

}  // namespace Data::Challenge

namespace Data::User {

// Another player as everybody sees him.
struct Public {
    std::string BackendPlayerID;
    std::string DisplayName = "Player";
    std::string Name = "player";
    std::string FriendCode;
    int Level = 1, ParagonLevel = 0;
    int TorvekSkin = 1001, LunsaSkin = 2001;
    int64_t LastOnline = 0;
    int FriendCount = 0;
    int Tag = 0;
};

}  // namespace Data::User

namespace Data::Social {

enum class FriendRequestState { Pending, Accepted, Rejected };

struct FriendRequest {
    std::string RequestID;
    std::string BackendPlayerID;  // to whom it goes
    std::string FriendID;         // who made it
    User::Public FriendPublicData;
    int64_t RequestDate = 0;
    FriendRequestState State{};
};

struct Friend {
    std::string BackendPlayerID;
    std::string DisplayName;
    int64_t FriendSince = 0;
    bool isFacebookFriend = false;
};

struct UserFriends {
    std::string BackendPlayerID;
    int ChallengeSentToday = 0;
    int LastChallengeDay = 0;
    OrderedMap<std::string, Shared<Friend>> Friends;  // by player
};

// A Facebook friend who plays.
struct FacebookGameFriend {
    std::string DisplayName;
    std::string BackendPlayerID;
    bool Online = false;
};
struct FacebookFriend {
    std::string Name;
    std::string FacebookID;
    std::string LinkToProfilePic;
};

}  // namespace Data::Social

namespace Data::Celebration {

struct CelebrationDate {
    int Day = 0, Month = 0;  // every year
};
struct CelebrationData {
    CelebrationType Celebration{};
    int Version = 0;
    CelebrationDate Start, End;
};

}  // namespace Data::Celebration
