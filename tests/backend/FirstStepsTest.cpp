// A player's first steps and sudden ends of the program, through the requests alone.
#include <filesystem>

#include <gmock/gmock.h>
#include <sys/mman.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include "backend/ScriptedClient.h"
#include "backend/request/EquipmentRequests.h"
#include "backend/request/LevelRequests.h"
#include "backend/request/LootBoxRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/request/ShopRequests.h"
#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "services/LocalWordFilter.h"
#include "services/backend/Content.h"
#include "services/backend/LocalBackend.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

using namespace Backend::Request;
using Data::Shared;

namespace {

struct MenusOpen : FakeSurroundings {
    MenusOpen() { AreMenusOpen = true; }
    void AskForAnalyticsConsent(bool) override {}
};

class FirstSteps : public testing::Test {
protected:
    // The clock, the seed and the folder are set before anything is launched, so each test starts
    // from an empty folder and draws the same random numbers.
    FirstSteps() {
        UseGameContent();
        Files::SetDataFolder(_folder.Path);
        Clock::Replace(_clock);
        Random::Seed(1);
        WordFilter::Use(std::make_shared<LocalWordFilter>());
        UserSurroundings::Use(std::make_shared<MenusOpen>());
    }
    // Kill comes first, while the folder and the clock that the game and the backend use are still
    // in place. The old data folder is set back before the members, and with them the temporary
    // folder, are destroyed.
    ~FirstSteps() override {
        Kill();
        UserSurroundings::Use(nullptr);
        Clock::Replace(nullptr);
        Resources::SetRoots({});
        Files::SetDataFolder(_before);
    }

    // ---- the program ----
    void Launch() {
        // A launch after a Kill opens the same backend.db and so finds what the last program
        // stored. The backend answers without delay, but the login still needs frames to get
        // through, and the configuration and Start can only be asked for after it.
        host::Server::Options options{.File = File("backend.db"), .AllowsCheats = true};
        BackendClient::Use(std::make_shared<LocalBackend>(options, 0.f));
        SceneObject::Create("user")->Add<UserManager>()->GuestLogin();
        Frames(10);
        ASSERT_TRUE(UserManager::BackendIsAuthenticated());
        GameConfigurationManager::UpdateConfigFromServer("default");
        Frames(3);
        Start = Ask(User::GetInitData());
        TimeHelper::SetServerTime(Start.Date());
    }
    // Nobody saves anything or says goodbye.
    void Kill() {
        // The objects of the scene go before the backend they talk to. The destructor calls this
        // once more after a test that has killed the program itself.
        Loop::Clear();
        BackendClient::Use(nullptr);
        GameConfigurationManager::Reset();
    }
    std::string File(const std::string& name) const { return _folder.Path + "/" + name; }
    void Frames(int count) {
        // Clock and loop move together by the same 1/60 second; time that passes without frames
        // would not reach the game's objects.
        while (count-- > 0) {
            _clock->Advance(1 / 60.0);
            Loop::Frame(Loop::FixedFrame);
        }
    }

    // ---- asking ----
    template <class T>
    ResultOf<T> Try(const RoutineOf<T>& operation) {
        // Runs frames until there is an answer, so an operation that never resolves would hang the
        // test. A refusal is returned for the caller to judge.
        auto run = operation.Run();
        while (!run->IsResolved()) Frames(1);
        return run->Result();
    }
    template <class T>
    T Ask(const RoutineOf<T>& operation) {
        ResultOf<T> result = Try(operation);
        // The message is only put together when the expectation fails, so AsFailure is not called
        // on a success.
        EXPECT_TRUE(result.IsSuccess()) << NameOf(result.AsFailure().Code) << " " << result.AsFailure().Message;
        return result.AsValue();
    }

    // ---- the player ----
    Data::User::Server& Shown() { return *UserManager::Instance()->User->Server; }
    Shared<Data::User::Server> AtTheBackend() { return Ask(User::Load()).ServerData; }
    void ExpectSameWallet(const std::string& after) {
        // Each round is a bit over two seconds of game time. It repeats while another level can be
        // reached, since a level changes the wallet and the two sides would be compared halfway.
        do Frames(130);  // tickets come back, levels are reached
        while (UserManager::Instance()->CanLevelUp());
        auto stored = AtTheBackend();
        auto amounts = [](const Data::User::Server& player) {
            const Data::User::CurrencyData& wallet = player.Currencies;
            return std::tuple(wallet.Ruvizaz, wallet.Rez, wallet.DailyTicket, wallet.WeeklyTicket, player.XP,
                              player.Level);
        };
        EXPECT_EQ(amounts(Shown()), amounts(*stored)) << after;
    }

    User::GetInitDataResponse Start;

private:
    // Read while the members are made, so before the constructor's body changes the folder.
    std::string _before = Files::DataFolder();
    TemporaryFolder _folder;
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};

}  // namespace

TEST_F(FirstSteps, CanBeBrokenOffAnywhere) {
    Launch();
    // The program ends before the backend has seen the request, and again before the game has used the answer.
    auto step = [&]<class T>(const std::function<RoutineOf<T>()>& operation) {
        // The first run gets no frame before the Kill, so after the relaunch the player must be
        // exactly as before. The second is answered, but the program ends before the test puts
        // anything into the game's copy, so the relaunched game must have it from the backend. The
        // operation is a function because each of the two needs a new routine.
        std::string before = Json::Serialize(*AtTheBackend());
        operation().Run();
        Kill(), Launch();
        EXPECT_EQ(Json::Serialize(Shown()), before);
        T answer = Ask(operation());
        Kill(), Launch();
        EXPECT_EQ(Json::Serialize(Shown()), Json::Serialize(*AtTheBackend()));
        return answer;
    };
    auto once = [&]<class F>(F operation) {
        // For what may succeed a single time: the same request after the success must be refused.
        // The lambda is wrapped into a std::function because step can only deduce T from one.
        auto answer = step(std::function(operation));
        EXPECT_TRUE(Try(operation()).IsFailure());
        return answer;
    };
    auto play = [&](size_t level, Level::PlayedRun run) {
        // Only the end of the run is broken off. The session is begun once, and must still be
        // valid after both relaunches.
        std::string session = Ask(Level::Begin({.LevelID = Json::Text(Start.Levels[level], "GUID")})).SessionID;
        return once([&] { return Level::End(session, run); });
    };
    step(std::function([] { return User::UpdateConsent(Consent::Accepted, Consent::Rejected); }));
    int earned = play(0, {.Distance = 50, .GameTime = 9}).RuvizazAwarded +
                 play(1, {.Distance = 50, .GameTime = 9}).RuvizazAwarded;
    auto mission = step(std::function([] { return LootBox::LootBoxGenerateMission(); })).NewMissionData;
    // Bringing the mission's box home is what makes the new loot box that the following steps
    // unlock and open.
    Level::EndResponse third = play(2, {.LootBoxCollected = {mission}, .Distance = 900, .GameTime = 9});
    ASSERT_EQ(third.NewLootBoxes.size(), 1u);
    std::string box = third.NewLootBoxes[0]->LootBoxID;
    step(std::function([] { return User::ChangeName("Marmalade", 0); }));
    once([&] { return LootBox::StartUnlockingLootBoxRequest(box); });
    once([] { return Tutorial::ClaimTutorialFreeRezRequest(); });
    const auto config = GameConfigurationManager::Instance();
    const int chestPrice = config->LootBox.UnlockData.at(0).InstantUnlockRezCost;
    auto drop = once([&] { return LootBox::OpenLootBoxRequest(box, true, chestPrice); }).DropData;
    step(std::function([&] { return Equipment::Equip(drop->EquipmentDropped.at(0).Equipment->EquipmentID); }));
    earned +=
        third.RuvizazAwarded + drop->RuvizazDropped + play(3, {.Distance = 90000, .GameTime = 300}).RuvizazAwarded;

    ExpectSameWallet("the lessons");
    EXPECT_EQ(Shown().DisplayName, "Marmalade");
    EXPECT_EQ(Shown().Currencies.Ruvizaz, earned);
    // Two Rez for each level above the first: a player at level 3 has got 4. Levels give no
    // Ruvizaz, so the runs and the chest alone make up the sum in earned.
    int forLevels = 2 * (Shown().Level - 1);
    EXPECT_EQ(Shown().Currencies.Rez, config->Tutorial.FreeRezAmount - chestPrice + forLevels);
    EXPECT_EQ(Shown().Equipment.size(), 3u);
}

TEST_F(FirstSteps, BeginsAnewWithoutTheDatabaseOrWithoutThePlayersFile) {
    auto remove = [&](std::string_view start) {
        // The program must be gone before its files are. Names are compared by their start, so
        // files that the database keeps beside backend.db under longer names go with it.
        Kill();
        for (const auto& file : std::filesystem::directory_iterator(File("")))
            if (file.path().filename().string().starts_with(start)) std::filesystem::remove(file);
        Launch();
    };
    Launch();
    std::string name = UserManager::Instance()->User->Username;
    Ask(Tutorial::ClaimTutorialFreeRezRequest());
    remove("backend.db");
    // The name is kept in the player's own file, so the lost database gives a new, empty account
    // under the old name. Without game.json there is no name to return to, and a new one is made.
    EXPECT_EQ(UserManager::Instance()->User->Username, name);
    EXPECT_EQ(UserManager::Instance()->User->BackendPlayerID, AtTheBackend()->BackendPlayerID);
    EXPECT_EQ(Shown().Currencies.Rez, 0);
    remove("game.json");
    EXPECT_NE(UserManager::Instance()->User->Username, name);
}

TEST_F(FirstSteps, AKilledProgramLosesNothingAndGetsNothingTwice) {
    Launch();
    std::string player = UserManager::Instance()->User->BackendPlayerID;
    const Data::Shop::ShopItemInfo bundle = host::Content::Shipped()->FindGood("Bundle_Ruvizaz_Small")->Item;
    // Enough Rez for all the rounds below. What has been paid is later worked out from this
    // amount, so nothing else may change the Rez.
    Ask(Backend::Request::Ask<Response>("Cheats", Data::Cheat::CheatType::GainRez,
                                        Data::Cheat::InventoryData{.Amount = 1'000'000}));
    // Nothing of the game may be running when the process is forked; parent and child each launch
    // their own.
    Kill();
    // The killed program counts here what the backend has confirmed to it.
    void* shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& bought = *new (shared) std::atomic<int>(0);
    // Ever later, and at least until it has got as far as buying something.
    for (int delay = 10; delay <= 230 || bought == 0; delay += delay < 230 ? 20 : delay) {
        // The delays are 10, 30 and so on up to 230 ms, then double to 460, 920 and further while
        // nothing has been bought. The last one allowed is 29'440.
        ASSERT_LT(delay, 30'000) << "nothing can be bought";
        pid_t program = fork();
        if (program == 0) {
            // The first part is the interval, and zero lets it fire once. The second is seconds
            // and microseconds: 1840 ms are 1 s and 840'000. It is set in the child because timers
            // do not pass through a fork.
            itimerval timer{{}, {delay / 1000, delay % 1000 * 1000}};  // its signal ends the process
            setitimer(ITIMER_REAL, &timer, nullptr);
            for (Launch(); !HasFailure();) {
                Ask(Shop::BuyGoodRequest(bundle));
                // Counted after the reply and before the delivery. A signal between the payment
                // and this line leaves one purchase paid and not counted.
                if (!HasFailure()) ++bought;
                Ask(Shop::ConsumePurchasedGoodsRequest());
            }
            // Reached only after a failure. It leaves at once, because returning would run the
            // rest of the test and the fixture's cleanup in the child too, on the parent's folder.
            _exit(1);
        }
        int status = 0;
        waitpid(program, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM) << "it ended by itself, with " << status;

        // The parent goes on with the files the child left and fetches what was paid but not
        // delivered.
        Launch();
        Ask(Shop::ConsumePurchasedGoodsRequest());
        Data::User::CurrencyData wallet = AtTheBackend()->Currencies;
        int paid = (1'000'000 - wallet.Rez) / bundle.RezCost;
        EXPECT_EQ(UserManager::Instance()->User->BackendPlayerID, player);
        EXPECT_THAT(paid - bought, testing::AnyOf(0, 1)) << delay;  // the last reply may not have arrived
        // Holds only if each payment was delivered exactly once: a lost delivery would leave less
        // Ruvizaz, a repeated one more.
        EXPECT_EQ(wallet.Ruvizaz, paid * bundle.RuvizazAwarded) << delay;
        // Takes an uncounted purchase into the count, so that the next round again differs by one
        // at most.
        bought = paid;
        Kill();
    }
    munmap(shared, sizeof(int));
}
