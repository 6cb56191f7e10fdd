/*
 * Gives each test a data folder of its own and checks what Files and Preferences leave there after
 * plain writes, a killed writer, a full disk and broken text. The fixture puts the former folder
 * back at the end.
 */
#include "engine/data/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Loop.h"
#include "engine/core/Worker.h"
#include "engine/data/Preferences.h"
#include "support/TemporaryFolder.h"

using namespace engine;

namespace {
class DataFolder : public testing::Test {
protected:
    DataFolder() { Files::SetDataFolder(_folder.Path + "/player"); }
    ~DataFolder() override { Files::SetDataFolder(_before); }

private:
    // Members are set before the body of the constructor runs, so this still reads the former
    // folder. The destructor's body in turn puts it back before the temporary folder goes.
    std::string _before = Files::DataFolder();
    TemporaryFolder _folder;
};
}  // namespace

TEST_F(DataFolder, KeepsOnePreviousCopyForTheOwnerOnly) {
    EXPECT_FALSE(Files::Read("game.json"));
    EXPECT_TRUE(Files::Write("game.json", "one"));
    EXPECT_TRUE(Files::Write("game.json", "two"));
    EXPECT_EQ(Files::Read("game.json"), "two");
    EXPECT_EQ(Files::ReadPrevious("game.json"), "one");

    struct stat status;
    stat((Files::DataFolder() + "/game.json").c_str(), &status);
    // The mask leaves the permissions and drops the bits for the kind of file.
    EXPECT_EQ(status.st_mode & 0777, 0600u);
    stat(Files::DataFolder().c_str(), &status);
    EXPECT_EQ(status.st_mode & 0777, 0700u);

    Files::SetAside("game.json");
    EXPECT_FALSE(Files::Exists("game.json"));
    // A folder cannot be read as a file; the answer is empty, as for a missing one.
    EXPECT_FALSE(Files::Read("."));
}

TEST_F(DataFolder, AWriterKilledAtAnyMomentLeavesAWholeFile) {
    // Different in letter and length, so that a cut or mixed file equals neither.
    const std::string texts[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
    Files::Write("game.json", texts[0]);
    // The writer is killed after 97 to 3783 microseconds, at another point of its work each time.
    for (int delay = 1; delay < 40; ++delay) {
        pid_t writer = fork();
        if (writer == 0) {
            itimerval timer{{}, {0, delay * 97}};  // its signal ends the process
            setitimer(ITIMER_REAL, &timer, nullptr);
            // The child must never leave this loop, or it would go on with the tests as a second
            // process. It begins with the text that is not yet in the file.
            for (int i = 1;; ++i) Files::Write("game.json", texts[i % 2]);
        }
        // Only when the writer is gone does the file stand still.
        waitpid(writer, nullptr, 0);
        std::string left = Files::Read("game.json").value_or("absent");
        ASSERT_TRUE(left == texts[0] || left == texts[1]) << delay << ": " << left.size();
    }
}

TEST_F(DataFolder, PreferencesAreSavedWithinASecond) {
    Preferences::SetInteger("runs", 3);
    Preferences::SetNumber("volume", 0.1f);
    EXPECT_EQ(Preferences::Integer("runs"), 3);
    Loop::Frames(60);
    // Waits for a job queued behind the save, so that the file is complete when it is read.
    Worker::Run([] { return true; }).Get();  // jobs run one after the other
    EXPECT_EQ(Files::Read("preferences.json"), "{\n  \"runs\": 3,\n  \"volume\": 0.1\n}");

    std::string folder = Files::DataFolder();
    Files::SetDataFolder(folder + "/other");
    // Another folder means other preferences: the remembered values are dropped, and a missing
    // number reads as 0.
    EXPECT_EQ(Preferences::Integer("runs"), 0);
    Files::SetDataFolder(folder);
    EXPECT_EQ(Preferences::Number("volume"), 0.1f);
}

TEST_F(DataFolder, BrokenPreferencesGiveWayToTheCopyBeforeThem) {
    Files::Write("preferences.json", R"({"runs": 3})");
    // This write makes the good text the previous copy, which the first look at the preferences
    // then falls back to.
    Files::Write("preferences.json", R"({"runs": )");
    EXPECT_EQ(Preferences::Integer("runs"), 3);
    EXPECT_EQ(Files::Read("preferences.json"), R"({"runs": 3})");  // for the next start too
    EXPECT_TRUE(Files::Exists("preferences.json.unreadable"));
}

TEST_F(DataFolder, AFullDiskLeavesTheOldFile) {
    Files::Write("game.json", "old");
    // New text goes to this name first. Through the link it reaches a device that refuses each
    // write for lack of space, so the write fails before the old file is replaced.
    ASSERT_EQ(symlink("/dev/full", (Files::DataFolder() + "/game.json.new").c_str()), 0);
    EXPECT_FALSE(Files::Write("game.json", "new"));
    EXPECT_EQ(Files::Read("game.json"), "old");
    EXPECT_FALSE(Files::Exists("game.json.new"));
}
