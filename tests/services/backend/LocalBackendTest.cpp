// What the game meets: answers in later frames, in the order of the questions, and whatever a network does.
#include <filesystem>

#include <sqlite3.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "services/StandIn.h"
#include "services/backend/BackendTest.h"
#include "services/backend/LocalBackend.h"

using engine::Files;
using engine::Loop;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using Kind = BackendRequest::Kind;

namespace {

class LocalBackendTest : public BackendTest {
protected:
    LocalBackendTest() {
        Client.OnScriptMessage.AddForever([this](const std::string& code, const JsonTree&) { Heard.push_back(code); });
        Client.OnSessionTerminated.AddForever([this] { Heard.push_back("terminated"); });
        Ask(BackendRequest::Of(Kind::Authentication).Set("userName", "ada").Set("password", "secret"),
            "Authentication");
        Frame(2);
        Heard.clear();
    }
    ~LocalBackendTest() override {
        StandIn::Reset();
        Loop::Clear();
    }

    void Ask(const BackendRequest& request, const std::string& name) {
        Client.Send(
            request, [this, name](const BackendReply&) { Heard.push_back(name); },
            [this, name](const BackendReply&) { Heard.push_back("no " + name); });
    }
    void Ask(const std::string& event) { Ask(BackendRequest::Event(event), event); }
    void Frame(int count = 1) {
        for (; count > 0; --count) {
            Wait(16);
            Loop::Frame(Loop::FixedFrame);
        }
    }

    LocalBackend Client{{File(), 0, true}, 0};
    std::vector<std::string> Heard;
};

}  // namespace

TEST_F(LocalBackendTest, AnswersInLaterFramesInOrder) {
    StandIn::Set("Backend.Rewards_Get", {.Late = 1});
    Ask("Friend_GetFriends");
    Ask("Rewards_Get");
    Ask("Tutorial_ClaimFreeRez");
    EXPECT_THAT(Heard, IsEmpty());
    Frame(30);
    EXPECT_THAT(Heard, ElementsAre("Friend_GetFriends"));
    Frame(40);
    EXPECT_THAT(Heard, ElementsAre("Friend_GetFriends", "Rewards_Get", "Tutorial_ClaimFreeRez"));
}

TEST_F(LocalBackendTest, TellsWhatARequestCausesAfterItsReply) {
    Ask(BackendRequest::Event("Cheats")
            .Set("cheatType", int(Data::Cheat::CheatType::GainXP))
            .Set("cheatData", {{"Amount", 5}}),
        "Cheats");
    Ask("User_GetServerData");  // which the older total of the message must not undo
    Frame(3);
    EXPECT_THAT(Heard, ElementsAre("Cheats", "User_GainXP", "User_GetServerData"));
}

TEST_F(LocalBackendTest, CanBeAwaySilentOrBroken) {
    StandIn::Set("Backend.Rewards_Get", {.Silent = true});
    StandIn::Set("Backend.Friend_GetFriends", {.Fail = "out of order"});
    Ask("Rewards_Get");
    Ask("Friend_GetFriends");
    Ask("Friend_GetRequests");
    Frame(19 * 60);
    EXPECT_THAT(Heard, ElementsAre("no Friend_GetFriends", "Friend_GetRequests"));
    Frame(2 * 60);
    EXPECT_THAT(Heard, Contains("no Rewards_Get"));

    StandIn::Set("Backend.Tutorial_ClaimFreeRez", {.Lost = true});
    Ask("Tutorial_ClaimFreeRez");
    Frame(21 * 60);
    EXPECT_THAT(Heard, Contains("no Tutorial_ClaimFreeRez"));
    StandIn::Set("Backend.Tutorial_ClaimFreeRez", {});
    Heard.clear();
    Ask("Tutorial_ClaimFreeRez");
    Frame(2);
    EXPECT_THAT(Heard, Contains("no Tutorial_ClaimFreeRez"));  // the first has been served after all

    EXPECT_TRUE(Client.Available());
    StandIn::Set("Backend", {.Fail = "offline"});
    EXPECT_FALSE(Client.Available());
}

TEST_F(LocalBackendTest, KnowsOneProgramForEachPlayer) {
    EXPECT_TRUE(Client.Authenticated());
    Ada->SignUp("ada");
    Frame(2 * 60);
    EXPECT_FALSE(Client.Authenticated());
    EXPECT_THAT(Heard, ElementsAre("terminated"));
    Ask("User_GetServerData");
    Frame(2);
    EXPECT_THAT(Heard, Contains("no User_GetServerData"));
}

// One wrong bit anywhere, and a program that is killed while it repairs that.
TEST_F(BackendTest, LosesNothingByAWrongBit) {
    const std::string everything = Ada->Everything();
    Ada.reset();
    const std::string whole = *Files::Read(File());
    std::string damaged;
    for (int attempt = 0; attempt < 40; ++attempt) {
        damaged = whole;
        damaged[whole.size() * attempt / 40 + attempt * 97 % 4096] ^= char(1 << attempt % 8);
        Files::Write(File(), damaged);
        const pid_t repair = fork();
        if (repair == 0) {
            const itimerval timer{{}, {0, attempt * 211 + 1}};  // its signal ends the process
            setitimer(ITIMER_REAL, &timer, nullptr);
            host::Store store(File());
            while (true) pause();
        }
        waitpid(repair, nullptr, 0);
        Ada = Start();
        ASSERT_EQ(Ada->Everything(), everything) << attempt;
        Ada.reset();
    }
    bool isKept = false;  // somebody may be able to save more from it
    for (const auto& file : std::filesystem::directory_iterator(std::filesystem::path(File()).parent_path()))
        isKept |= Files::Read(file.path()) == damaged;
    EXPECT_TRUE(isKept);
}

TEST(CheckedPages, AreMadeFromThoseOfEarlierGames) {
    TemporaryFolder folder;
    const std::string file = folder.Path + "/old.db";
    sqlite3* old = nullptr;
    sqlite3_open(file.c_str(), &old);
    sqlite3_exec(old, "CREATE TABLE t (a); INSERT INTO t VALUES (randomblob(9000))", nullptr, nullptr, nullptr);
    sqlite3_close(old);
    auto isWhole = [&] {
        return sqlite3_exec(host::OpenChecked(file).get(), "SELECT * FROM t", nullptr, nullptr, nullptr) == SQLITE_OK;
    };
    EXPECT_FALSE(isWhole());
    host::StampPages(file);
    EXPECT_TRUE(isWhole());
}

TEST_F(BackendTest, IsWritableAgainAfterItWasReadOnly) {
    namespace fs = std::filesystem;
    for (const char* ending : {"", "-wal", "-shm"}) fs::permissions(File() + ending, fs::perms::owner_read);
    auto again = Start();
    for (const char* ending : {"", "-wal", "-shm"})
        EXPECT_EQ(fs::status(File() + ending).permissions(), fs::perms::owner_read | fs::perms::owner_write) << ending;
}

TEST_F(BackendTest, StartsAnewWhenItsFileAndItsCopyAreDamaged) {
    std::string name = Ada->Record()["displayName"];
    Ada = Start();
    Ada->SignUp("ada");
    EXPECT_EQ(Ada->Record()["displayName"], name);

    Ada.reset();
    Files::Write(File(), "a soup of letters");
    Files::Write(File() + ".copy", "another soup");
    Ada = Start();
    EXPECT_EQ(Ada->Backend.Home().Database.Repaired(), host::Store::Repair::Anew);
    EXPECT_EQ(Ada->Send(Kind::Authentication, "", {{"userName", "ada"}, {"password", "secret"}}).value("userId", ""),
              "");
    Ada->SignUp("ada");
    EXPECT_NE(Ada->Player, "");
    int kept = 0;
    for (const auto& file : std::filesystem::directory_iterator(std::filesystem::path(File()).parent_path()))
        kept += file.file_size() == 17;
    EXPECT_EQ(kept, 1);  // somebody may want to look into it
}
