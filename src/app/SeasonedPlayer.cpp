/*
 * Makes the saved game of a player who seems to have played for days, by sending the requests of
 * real play to a backend in the same process. A manual clock starts four days before the present
 * and is moved forward between the steps, so their order in Live matters: later steps build on the
 * levels, friends and chests of earlier ones. While a Seasoning lives, it replaces the program's
 * clock and backend client, and its destructor undoes that even when a step throws.
 * MakeSeasonedPlayer is the way in, and leaves an existing player alone.
 */
#include "app/SeasonedPlayer.h"

#include "backend/cache/LocalDataPersistor.h"
#include "backend/records/Cheats.h"
#include "backend/request/EquipmentRequests.h"
#include "backend/request/EventRequests.h"
#include "backend/request/LevelRequests.h"
#include "backend/request/LootBoxRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/request/SocialRequests.h"
#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "metagame/WordFilter.h"
#include "services/LocalWordFilter.h"
#include "services/backend/Server.h"
#include "simulation/effects/EffectType.h"
#include "services/backend/InventedRuns.h"

namespace {

namespace Requests = Backend::Request;
using Data::Cheat::CheatType;
using Data::Statistic::Stat;

constexpr int AnyPrice = 1'000'000;

// The backend without a network between: it has answered when Send returns.
class BackendAtHand final : public BackendClient {
public:
    bool Available() const override { return true; }
    bool Authenticated() const override { return _server.IsSignedIn(); }
    void Send(const BackendRequest& request, Callback onReply, Callback onError) override {
        // Request and reply both pass through JSON text, as the server takes and gives nothing
        // else here.
        BackendReply reply{Json::Parse(_server.Answer(request.Type, request.EventKey, Json::Write(request.Data)))};
        if (Authenticated()) _server.TakeMessages();  // they would be old news at his next start
        (reply.Error() ? onError : onReply)(reply);
    }

private:
    // The database lies in the shared folder, not in the player's own, so its accounts and names
    // outlast this object. The requests sent by Cheat rely on AllowsCheats.
    host::Server _server{{.File = Files::SharedFolder() + "/backend.db", .AllowsCheats = true}};
};

// The days of one player, on a clock of their own.
class Seasoning {
public:
    // The clock is replaced first, so that the backend and the account are already made in the
    // past, four days before _end.
    explicit Seasoning(std::shared_ptr<Clock> usualClock) : _usualClock(std::move(usualClock)) {
        _clock->Start = _end.AddTicks(-Days * DateTime::TicksPerDay);
        Clock::Replace(_clock);
        WordFilter::Use(std::make_shared<LocalWordFilter>());
        BackendClient::Use(std::make_shared<BackendAtHand>());
        _account = SceneObject::Create("Seasoning")->Add<UserManager>();
    }
    // Goes backwards through the constructor: the account is destroyed while its backend and clock
    // are still in place.
    ~Seasoning() {
        Destroy(&_account->Node());
        BackendClient::Use(nullptr);
        Clock::Replace(_usualClock);
    }

    void Live() {
        SignUp();
        TakeLessons();
        for (int day = 1; day < Days; ++day) {
            // Gives -86, -62 and -38 hours for days 1 to 3. They lie 24 hours apart, which lets
            // each day claim its own daily reward.
            GoTo(day * 24 - Days * 24 - 14);
            PlayOneDay(day);
        }
        GoTo(-24);
        StockUp();
        PlayEvents();
        MeetFriends();
        GoTo(-2);
        ChallengeFriends();
        ShelveChests();
        SettleWallet();
        Leave();
    }

private:
    static constexpr int Days = 4, FinalLevel = 12;
    static constexpr float Speed = 260;   // units a second
    static constexpr size_t Lessons = 3;  // the first of the list of levels

    // ---- asking ----
    template <class T>
    static ResultOf<T> Try(const RoutineOf<T>& request) {
        // Runs the request to its end without giving way to a frame. That works because
        // BackendAtHand answers inside Send; a routine that waited for a later frame would spin
        // here for good. A failure is handed back, not thrown.
        ResultOf<T> result;
        for (RoutineRun<T> run(request); run.Next(result) == Routine::Progress::Pending;) {
        }
        return result;
    }
    template <class T>
    static T Need(const ResultOf<T>& result) {
        if (result.IsSuccess()) return result.AsValue();
        const Failure& failure = result.AsFailure();
        throw std::runtime_error(
            fmt::format("No seasoned player can be made: {} {}", NameOf(failure.Code), failure.Message));
    }
    template <class T>
    static T Ask(const RoutineOf<T>& request) {
        // For steps that the player cannot do without: a failure throws and ends the making. Steps
        // that may be refused use Try instead.
        return Need(Try(request));
    }
    template <class T>
    static void Cheat(CheatType type, const T& data) {
        Ask(Requests::Ask<Requests::Response>("Cheats", type, data));
    }
    // Loads afresh on each call, since every run and cheat changes the server's data. It also puts
    // the result into the account, so that what is saved at the end is current.
    Data::Shared<Data::User::Server> Record() {
        return _account->User->Server = Ask(Requests::User::Load()).ServerData;
    }
    static Data::Shared<Data::LootBox::UserLootBoxes> Chests() {
        return Ask(Requests::LootBox::GetLootBoxes()).UserLootBoxes;
    }

    // Hours from the end, so below 0.
    void GoTo(double hours) {
        // Ticks are 100 nanoseconds: -86 hours is 10 hours after the start, so 3.6e11 ticks or
        // 3.6e13 nanoseconds. The maximum keeps time from running backwards when the runs played
        // so far have already passed that hour.
        int64_t ticks = _end.AddMilliseconds(hours * 3'600'000) - _clock->Start;
        _clock->Nanoseconds = std::max(_clock->Nanoseconds, ticks * 100);
    }
    // Needs the list that SignUp fetches as its last step.
    std::string LevelAt(size_t index) const { return Json::Text(_levels[index], "GUID"); }

    // ---- his doings ----
    void SignUp();
    void TakeName();
    void TakeLessons();
    void PlayOneDay(int day);
    void PlayRun(Data::Level::StartLevelData start, float distance);
    void RiseTo(int level);
    void OpenChests();
    void StockUp();
    void PlayEvents();
    void MeetFriends();
    void ChallengeFriends();
    void ShelveChests();
    void SettleWallet();
    void Leave();

    std::shared_ptr<Clock> _usualClock;
    // Read while the usual clock still runs, because members are initialised before the
    // constructor's body replaces it.
    DateTime _end = Clock::Utc();
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
    Ref<UserManager> _account;
    JsonTree _levels;
};

// Name and password are kept in the account's user, not just sent. The separate sign-in is needed
// only where registering has not signed him in already.
void Seasoning::SignUp() {
    Data::User::User& user = *_account->User;
    user.Username = NewIdentifier();
    user.Password = NewIdentifier();
    user.Services = {int(SocialServices::Services::Guest)};
    user.HasSeenLinkReminder = true;
    user.BackendPlayerID = Ask(Requests::User::Register(user.Username, user.Password)).UserId();
    if (!BackendClient::Current().Authenticated()) Ask(Requests::User::Authenticate(user.Username, user.Password));
    Ask(Requests::User::GuestAccountPresent());
    Ask(Requests::User::UpdateConsent(Consent::Accepted, Consent::Accepted));
    TakeName();
    _levels = Ask(Requests::User::GetInitData()).Levels;
}

// All profiles share the backend, and a name is given once.
void Seasoning::TakeName() {
    // Tries Marmalade, Marmalade2, Marmalade3 and so on for as long as the name is taken. Another
    // kind of failure leaves the loop, and Need then throws it.
    auto choose = [](const std::string& name) { return Try(Requests::User::ChangeName(name, 0)); };
    auto answer = choose("Marmalade");
    for (int number = 2; answer.IsFailure() && answer.AsFailure().Code == FailureCodes::Server_NameTaken; ++number)
        answer = choose(fmt::format("Marmalade{}", number));
    Need(answer);
}

void Seasoning::TakeLessons() {
    using Data::Tutorial::TutorialSection;
    // Must come before the runs, as PlayRun collects only missions that exist when the run begins.
    Ask(Requests::LootBox::LootBoxGenerateMission());  // the chest of the last lesson
    for (size_t lesson = 0; lesson < Lessons; ++lesson) PlayRun({.LevelID = LevelAt(lesson)}, 400);
    Ask(Requests::Tutorial::ClaimTutorialFreeRezRequest());

    Data::Tutorial::Tutorial learnt;
    // With a single-bit flag, twice the flag less one sets that bit and all below it: 8 would give
    // 15, so the earlier sections count as completed too.
    learnt.CompletedTutorials = TutorialSection(2 * int64_t(TutorialSection::Level2Reached) - 1);
    for (Stat stat :
         {Stat::CurrencyMultiplierCollected, Stat::MagnetCollected, Stat::GhostCollected, Stat::SweatNovaCollected})
        learnt.CompletedStatTutorials.push_back(int(stat));
    for (EffectType type : {EffectType::Currency, EffectType::Magnet, EffectType::GhostPowerup, EffectType::SweatNova})
        learnt.PowerupsTutorials[int(type)] = 10;
    // Starts from the server's own counts and overwrites just the ones listed, so the others keep
    // what the lessons have brought.
    Data::Statistic::Stats counted = Record()->Stats;
    for (auto [stat, total] : {std::pair{Stat::GameStarted, 41},
                               {Stat::GameCompleted, 38},
                               {Stat::InGameTime, 2760},
                               {Stat::OrbCollected, 3120},
                               {Stat::FansHit, 260},
                               {Stat::PowerupsCollected, 57}})
        counted.AllStats[int(stat)] = total;
    Ask(Requests::User::UpdateStatsAndTutorials(counted, learnt));
}

void Seasoning::PlayOneDay(int day) {
    Ask(Requests::DailyReward::Claim());
    // Days 1, 2 and 3 end at levels 4, 8 and 12. He first rises to one below, which is enough for
    // each level played here, as they open below the day's level.
    int level = FinalLevel * day / (Days - 1);
    RiseTo(level - 1);
    // Passes over the lessons and whatever is not open yet. The distance grows with the day and
    // the place in the list: day 1 and index 3 give 6000 + 2300 + 1113 = 9413.
    for (size_t i = Lessons; i < _levels.size(); ++i)
        if (int64_t opensAt = Json::Integer(_levels[i], "UnlockLevel"); opensAt >= 1 && opensAt < level)
            PlayRun({.LevelID = LevelAt(i)}, float(6000 + 2300 * day + 371 * int(i)));
    OpenChests();
    RiseTo(level);
}

void Seasoning::PlayRun(Data::Level::StartLevelData start, float distance) {
    using enum Data::Level::CheckpointGrade;
    // Loaded before the run begins, for the skins he wears and the missions that wait in this
    // level.
    auto player = Record();
    start.TorvekSkin = player->Skins.TorvekCurrentSkin;
    start.LunsaSkin = player->Skins.LunsaCurrentSkin;
    std::string session = Ask(Requests::Level::Begin(start)).SessionID;

    Requests::Level::PlayedRun run{.Distance = distance, .GameTime = distance / Speed};
    run.CheckpointPerformances = {Gold, Silver};
    run.Stats = {{Stat::FansHit, 8}, {Stat::OrbCollected, 60}, {Stat::MagnetCollected, 1}, {Stat::EventFinished, 1}};
    for (const auto& [id, mission] : player->LootBoxMissions)
        if (mission->LevelGUID == start.LevelID) run.LootBoxCollected.push_back(mission);
    // The time between begin and end must match the run's GameTime: 5200 units at 260 a second
    // take 20 seconds. Without this step the run would end at the moment it began.
    _clock->Advance(run.GameTime);
    Ask(Requests::Level::End(session, run));
}

// Asks for the next level first, and adds experience only when that is refused, then looks again.
// A player who is already at the level or above is left as he is.
void Seasoning::RiseTo(int level) {
    while (Record()->Level < level)
        if (Try(Requests::User::RequestLevelUp()).IsFailure()) Cheat(CheatType::GainXP, Data::GainAmountData{300});
}

void Seasoning::OpenChests() {
    auto chests = Chests();
    // A chest that cannot be opened is passed over, since the result of Try is not looked at. The
    // loop below then asks for new missions until one is refused, so that later runs have chests
    // to collect.
    for (const auto& [id, box] : chests->LootBoxes) {
        Cheat(CheatType::GainRez, Data::GainAmountData{60});  // he has no patience
        Try(Requests::LootBox::OpenLootBoxRequest(id, true, AnyPrice));
    }
    while (Try(Requests::LootBox::LootBoxGenerateMission()).IsSuccess()) {
    }
}

// What longer playing would have brought.
void Seasoning::StockUp() {
    Cheat(CheatType::GainRuvizaz, Data::GainAmountData{2000});
    for (auto [item, copies] : {std::pair{10001, 9}, {10002, 4}, {10004, 1}, {20001, 9}, {20002, 2}, {20003, 1}})
        Cheat(CheatType::AddEquipment, Data::Cheat::InventoryData{item, copies});
    // These are the two items of which he has just been given nine copies.
    for (int item : {10001, 20001}) {
        Ask(Requests::Equipment::UpgradeEquipment(item, AnyPrice));
        Ask(Requests::Equipment::Equip(item));
        Ask(Requests::Equipment::SetSeen(item));
    }
    for (int skin : {1002, 2002, 1004}) Cheat(CheatType::AddSkinCopy, Data::Cheat::InventoryData{skin, 1});
    Try(Requests::Skins::UnlockSkinRequest(1002, AnyPrice));  // unless a chest has done that
    OpenChests();
}

// One of yesterday's has ended by now, and its reward waits.
void Seasoning::PlayEvents() {
    for (const auto& event : Ask(Requests::Event::GetCurrentEvents()).Events)
        if (event->State == Data::Event::EventState::Current) {
            bool isRace = event->Mode == Data::Event::Mode::Race;
            // RaceTotal serves as seconds when the event is no race: 60 would give 15600 units,
            // and PlayRun turns them back into 60 seconds. The ghost is measured the other way
            // round, in seconds for a race and in units otherwise.
            float distance = isRace ? event->LengthOfRace() : event->RaceTotal * Speed;
            PlayRun({.LevelID = event->LevelGUID, .EventID = event->GUID}, distance);
            std::string ghost = host::InventEventRun(*event, isRace ? distance / Speed : distance, SeededRandom(7));
            Ask(Requests::Event::UploadGhost(event->GUID, ghost));
        }
}

// One who has asked for his friendship still waits for the answer.
void Seasoning::MeetFriends() {
    auto requests = Ask(Requests::Friend::GetRequests()).Requests;
    if (!requests.empty()) Ask(Requests::Friend::AcceptRequest(requests.front()->FriendID));
    // A code that the backend refuses is passed over and does not end the making.
    for (const char* code : {"JUN2JUN7", "BRMBLE33", "MABEL555", "FGJAM222"})
        Try(Requests::Friend::CreateRequest(code));
}

// One challenge is answered by the end; his friends send theirs unasked.
void Seasoning::ChallengeFriends() {
    auto open = Ask(Requests::Challenge::GetRequests()).ChallengeEntries;
    auto friends = Ask(Requests::Friend::GetFriends()).UserFriends.Friends;
    // Takes the first friend who has no challenge open towards him, sends one and stops. Without
    // such a friend nothing is sent.
    for (const auto& [id, person] : friends) {
        if (std::ranges::any_of(open, [&](const auto& challenge) { return challenge->FromID == id; })) continue;
        Ask(Requests::Challenge::Request({.FriendID = id,
                                          .LevelGUID = LevelAt(Lessons),
                                          .Seed = 7,
                                          .TorvekSkin = Record()->Skins.TorvekCurrentSkin,
                                          .LunsaSkin = Record()->Skins.LunsaCurrentSkin,
                                          .Score = 6120}));
        return;
    }
}

// One ready, one unlocking, one locked, one place free; and a fan chest that is half full.
void Seasoning::ShelveChests() {
    using enum Data::LootBoxRarity;
    // Empties the shelf first, so that the three chests made next are the ones that stay.
    OpenChests();
    for (auto rarity : {Bronze, Gold, Silver}) Cheat(CheatType::GenerateChest, Data::Cheat::GenerateChestData{rarity});
    auto chests = Chests();
    // By the end the bronze chest has been unlocking for 1.5 hours and the gold one for 1. Silver
    // is not in this list and stays locked.
    for (auto [rarity, hours] : {std::pair{Bronze, -1.5}, {Gold, -1.0}}) {
        GoTo(hours);
        for (const auto& [id, box] : chests->LootBoxes)
            if (box->Rarity == rarity) Ask(Requests::LootBox::StartUnlockingLootBoxRequest(id));
    }
    Cheat(CheatType::GenerateFanChest, Data::Cheat::IntValueData{});
    Cheat(CheatType::AddFanToFanChest, Data::Cheat::IntValueData{28});
}

// The same whatever his days have paid: enough for most of the shop, and too little for the dearest things.
void Seasoning::SettleWallet() {
    constexpr int Ruvizaz = 3600, Rez = 330;
    const Data::User::CurrencyData earned = Record()->Currencies;
    // The gain may be negative: with 4000 earned it is -400. This has to follow everything that
    // pays or costs, or the sums would be off again.
    Cheat(CheatType::GainRuvizaz, Data::GainAmountData{Ruvizaz - earned.Ruvizaz});
    Cheat(CheatType::GainRez, Data::GainAmountData{Rez - earned.Rez});
}

void Seasoning::Leave() {
    GoTo(0);
    // Called for what it stores in the account, which is saved below.
    Record();
    // He has heard of the season already.
    if (auto season = Ask(Requests::Celebration::GetNext()).CelebrationData) {
        // Changed before SaveLocal, which would otherwise write the settings without it.
        Data::LocalSettings& settings = _account->User->LocalSettings;
        settings.LastReminderCelebration = int(season->Celebration);
        settings.LastReminderCelebrationMS = _end.Ticks / DateTime::TicksPerMillisecond;
    }
    _account->SaveLocal();
}

}  // namespace

// Answers false, and changes nothing, when there is already a game.json with content. The
// Seasoning is a temporary, so the given clock is back in place before this returns.
bool MakeSeasonedPlayer(const std::shared_ptr<Clock>& clock) {
    if (!LocalDataPersistor::LoadLocal("game.json").empty()) return false;
    Seasoning(clock).Live();
    return true;
}
