// What the game meets: answers in later frames, in the order of the questions, and whatever a network does.
#include <filesystem>

#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Loop.h"
#include "engine/core/Worker.h"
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

// Keeps whatever the client is told in one list, `Heard`: replies by name, failures as "no " and
// the name, script messages by their code, and the end of a session. One list for all of these
// lets a test compare their order too.
class LocalBackendTest : public BackendTest {
protected:
    // Signs in by the same path that the tests use. Two frames bring the answer, and the list is
    // emptied so that a test starts with nothing in it.
    LocalBackendTest() {
        Client.OnScriptMessage.AddForever([this](const std::string& code, const JsonTree&) { Heard.push_back(code); });
        Client.OnSessionTerminated.AddForever([this] { Heard.push_back("terminated"); });
        Ask(BackendRequest::Of(Kind::Authentication).Set("userName", "ada").Set("password", "secret"),
            "Authentication");
        Frame(2);
        Heard.clear();
    }
    // Both hold static state, so settings and pending work would otherwise reach the next test.
    ~LocalBackendTest() override {
        StandIn::Reset();
        Loop::Clear();
    }

    // The name is captured by value, since the callbacks run in later frames, when the argument is
    // gone.
    void Ask(const BackendRequest& request, const std::string& name) {
        Client.Send(
            request, [this, name](const BackendReply&) { Heard.push_back(name); },
            [this, name](const BackendReply&) { Heard.push_back("no " + name); });
    }
    void Ask(const std::string& event) { Ask(BackendRequest::Event(event), event); }
    // The clock moves by 16 before each frame of the loop, so 60 frames make 960 milliseconds, not
    // quite a second.
    void Frame(int count = 1) {
        for (; count > 0; --count) {
            Wait(16);
            Loop::Frame(Loop::FixedFrame);
        }
    }

    // It works on the same file as the fixture's `Ada`, which is how a sign-in there can end the
    // session here.
    LocalBackend Client{{File(), 0, true}, 0};
    std::vector<std::string> Heard;
};

}  // namespace

TEST_F(LocalBackendTest, AnswersInLaterFramesInOrder) {
    // Thirty frames are 480 milliseconds and seventy are 1,120, so a delay of one second falls
    // between the two checks. The third request is not late itself but has to wait behind the
    // second.
    StandIn::Set("Backend.Rewards_Get", {.Late = 1});
    Ask("Friend_GetFriends");
    Ask("Rewards_Get");
    Ask("Tutorial_ClaimFreeRez");
    // Nothing may be answered from within `Send`.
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
    // The request without an answer fails after 20 seconds or a little less: 19 * 60 frames are
    // 18.24 seconds and two more rounds make 20.16. Meanwhile the requests asked after it are
    // answered.
    StandIn::Set("Backend.Rewards_Get", {.Silent = true});
    StandIn::Set("Backend.Friend_GetFriends", {.Fail = "out of order"});
    Ask("Rewards_Get");
    Ask("Friend_GetFriends");
    Ask("Friend_GetRequests");
    Frame(19 * 60);
    EXPECT_THAT(Heard, ElementsAre("no Friend_GetFriends", "Friend_GetRequests"));
    Frame(2 * 60);
    EXPECT_THAT(Heard, Contains("no Rewards_Get"));

    // For the client a lost reply is like silence, so this too takes the whole time limit. The
    // setting has to be cleared before the second try, whose quick refusal shows that the first
    // one had its effect.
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
    // The name without an event stands for the backend as a whole.
    StandIn::Set("Backend", {.Fail = "offline"});
    EXPECT_FALSE(Client.Available());
}

TEST_F(LocalBackendTest, KnowsOneProgramForEachPlayer) {
    EXPECT_TRUE(Client.Authenticated());
    // The same player signs in from another program. The client finds out within 120 frames, and
    // from then on its requests fail.
    Ada->SignUp("ada");
    Frame(2 * 60);
    EXPECT_FALSE(Client.Authenticated());
    EXPECT_THAT(Heard, ElementsAre("terminated"));
    Ask("User_GetServerData");
    Frame(2);
    EXPECT_THAT(Heard, Contains("no User_GetServerData"));
}

namespace {
// What an earlier game would have in the place of this file: the same without stamps.
std::string WithoutStamps(const std::string& file) {
    const std::string plain = file + ".plain";
    sqlite3* database = nullptr;
    sqlite3_open(plain.c_str(), &database);
    auto run = [&](const std::string& sql) {
        EXPECT_EQ(sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << sql;
    };
    run("ATTACH '" + file + "' AS stamped");
    // The statements are gathered first and run afterwards. Those that create tables come before
    // the INSERTs that fill them, and the condition on `sql` drops automatic indexes, whose text
    // is null.
    std::vector<std::string> steps;
    auto note = [](void* steps, int, char** row, char**) {
        static_cast<std::vector<std::string>*>(steps)->emplace_back(row[0]);
        return 0;
    };
    sqlite3_exec(database, R"(SELECT sql FROM stamped.sqlite_master WHERE sql <> '' UNION ALL
        SELECT 'INSERT INTO main.' || name || ' SELECT * FROM stamped.' || name FROM stamped.sqlite_master
        WHERE type = 'table')",
                 note, &steps, nullptr);
    std::ranges::for_each(steps, run);
    // Closing comes before reading, so that the file is complete.
    sqlite3_close(database);
    // SQLite keeps the user version here. Copying tables does not carry it over, so it is put in
    // by hand.
    constexpr size_t version = 60, size = 4;  // in both headers
    return Files::Read(plain)->replace(version, size, *Files::Read(file), version, size);
}
}  // namespace

// One wrong bit anywhere, and a program that is killed while it repairs that.
TEST_F(BackendTest, LosesNothingByAWrongBit) {
    const std::string everything = Ada->Everything();
    Ada.reset();
    const std::string whole = *Files::Read(File());
    std::string damaged;
    for (int attempt = 0; attempt < 40; ++attempt) {
        damaged = whole;
        // Walks through the file in 40 steps and through the eight bits of a byte. With 81,920
        // bytes, attempt 5 hits byte 10,240 + 485 = 10,725 and flips bit 5.
        damaged[whole.size() * attempt / 40 + attempt * 97 % 4096] ^= char(1 << attempt % 8);
        Files::Write(File(), damaged);
        const pid_t repair = fork();
        if (repair == 0) {
            // From 1 to 8,230 microseconds, so that the repair is cut off at different points. The
            // 1 is needed because a timer of zero never fires, and the child would pause forever.
            const itimerval timer{{}, {0, attempt * 211 + 1}};  // its signal ends the process
            setitimer(ITIMER_REAL, &timer, nullptr);
            host::Store store(File());
            while (true) pause();
        }
        // The child has to be gone before the parent opens the file.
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

// Newer versions of SQLite read long texts so.
TEST_F(BackendTest, PartsOfAPageAreReadAndProvedToo) {
    Ada.reset();
    constexpr int page = 2 * 4096, part = 1000;
    const std::string whole = *Files::Read(File());
    for (bool isDamaged : {false, true}) {
        std::string pages = whole;
        // Flips nothing in the first round. Byte 4000 lies outside both parts read below, which
        // end at 1000 and 1300, so the damage is noticed only if the whole page is checked.
        pages[page + 4000] ^= char(isDamaged);
        Files::Write(File(), pages);
        const host::Connection database = host::OpenChecked(File());
        sqlite3_file* file = nullptr;
        sqlite3_file_control(database.get(), "main", SQLITE_FCNTL_FILE_POINTER, &file);
        for (int start : {0, 300}) {
            std::string found(part, ' ');
            const int result = file->pMethods->xRead(file, found.data(), part, page + start);
            EXPECT_EQ(result, isDamaged ? SQLITE_CORRUPT : SQLITE_OK) << start;
            // The part itself is undamaged, yet its bytes must not be handed out along with the
            // error.
            EXPECT_EQ(found == whole.substr(page + start, part), !isDamaged) << start;
        }
    }
}

// Their pages had no stamps. Whatever gets in the way of taking them over, the player goes on with what he had.
TEST_F(BackendTest, TakesOverTheFilesOfEarlierGames) {
    const std::string everything = Ada->Everything();
    Ada.reset();
    const std::string earlier = WithoutStamps(File());
    // Puts the old files back when it is done, so the next case starts from the earlier format
    // again.
    auto startsAsEver = [&](const char* what) {
        Ada = Start();
        EXPECT_TRUE(Ada->Everything() == everything) << what;
        Ada.reset();
        for (const char* ending : {"", ".copy"}) Files::Write(File() + ending, earlier);
    };
    for (const char* ending : {"", ".copy"}) Files::Write(File() + ending, earlier);
    startsAsEver("both whole");

    for (std::string_view text : {"\"rez\":", "\"NextDraws\":"})
        for (size_t place = earlier.find(text); size_t offset : {0, 2}) {
            std::string damaged = earlier;
            damaged[place + offset] ^= 1;
            Files::Write(File(), damaged);
            startsAsEver("a wrong bit");
        }

    const pid_t onFullDisk = fork();
    if (onFullDisk == 0) {
        // Without this the signal would kill the child at the limit. Ignored, it leaves a failed
        // write, which must be reported as something other than damage: exit code 0.
        signal(SIGXFSZ, SIG_IGN);
        const rlimit room{earlier.size() / 2, earlier.size() / 2};
        setrlimit(RLIMIT_FSIZE, &room);
        try {
            host::Store store(File());
        } catch (const host::StoreError& error) {
            _exit(error.IsDamage());
        }
        _exit(2);
    }
    int answer = 0;
    waitpid(onFullDisk, &answer, 0);
    EXPECT_EQ(answer, 0);
    startsAsEver("a full disk");

    std::vector<pid_t> games;
    for (int i = 0; i < 4; ++i)
        if (games.push_back(fork()); games.back() == 0) {
            host::Store{File()};
            // Leaves without running the test program's own cleanup in the child.
            _exit(0);
        }
    for (pid_t game : games) {
        waitpid(game, &answer, 0);
        EXPECT_EQ(answer, 0);
    }
    startsAsEver("several at once");
}

// Otherwise it grows for as long as the game is played, and each start has to read all of it.
TEST_F(BackendTest, WhatItsLogHoldsGoesIntoItsFileDuringPlay) {
    const std::string everything = Ada->Everything();
    Ada->Backend.Home().Database.KeepCopy();
    engine::Worker::Run([] { return true; }).Get();  // which is done after the copy
    // The log beside it is left behind on purpose: equal contents then prove that the main file
    // has them.
    Files::Write(File() + "2", *Files::Read(File()));
    EXPECT_TRUE(Program(File() + "2", Content).Everything() == everything);
}

TEST_F(BackendTest, IsWritableAgainAfterItWasReadOnly) {
    namespace fs = std::filesystem;
    for (const char* ending : {"", "-wal", "-shm"}) fs::permissions(File() + ending, fs::perms::owner_read);
    auto again = Start();
    for (const char* ending : {"", "-wal", "-shm"})
        EXPECT_EQ(fs::status(File() + ending).permissions(), fs::perms::owner_read | fs::perms::owner_write) << ending;
}

TEST_F(BackendTest, RequestsThatItDoesNotServeSignNobodyIn) {
    // The token would sign bob in if these kinds were served.
    for (Kind kind : {Kind::LeaderboardAroundMe, Kind::ChallengeEvent})
        EXPECT_TRUE(Ada->Send(kind, "", {{"accessToken", "bob@example"}}).contains("error"));
    EXPECT_EQ(Ada->Record()["backendPlayerID"], Ada->Player);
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
