/*
 * Tests the command line from both sides: one full set of arguments whose values are read back,
 * and a row of faulty ones whose messages are compared.
 */
#include "app/Options.h"

#include <gtest/gtest.h>

TEST(Options, ReadsAllOfARun) {
    // Values at the edge: the seed is the largest that 64 bits hold, picture 90 falls on the last
    // of 90 frames, and "90=b=c.png" is split at its first equals sign, so the rest stays in the
    // file name.
    Options options =
        Options::Parse({"--scene", "Gameplay", "--frames", "90", "--picture", "1=a.png", "--picture", "90=b=c.png",
                        "--size", "1920x1080", "--seed", "18446744073709551615", "--debug-physics"});
    EXPECT_EQ(options.Scene, "Gameplay");
    EXPECT_EQ(options.Frames, 90);
    EXPECT_EQ(options.Pictures, (std::vector<std::pair<int64_t, std::string>>{{1, "a.png"}, {90, "b=c.png"}}));
    EXPECT_EQ(options.Height, 1080);
    EXPECT_EQ(options.Seed, UINT64_MAX);
    EXPECT_TRUE(options.DebugPhysics && options.IsRepeatable());
    EXPECT_EQ(options.Given.at("frames"), "90");
    EXPECT_FALSE(Options::Parse({}).IsRepeatable());
}

TEST(Options, SaysWhatIsWrong) {
    // Gives the message of the error, or an empty text if the arguments were accepted. So a
    // comparison with "" below means that they must be refused, whatever the wording.
    auto complaint = [](std::vector<std::string> arguments) -> std::string {
        try {
            Options::Parse(arguments);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(complaint({"--nonsense"}), "There is no option --nonsense; --help lists them all.");
    EXPECT_EQ(complaint({"Gameplay"}), "\"Gameplay\" is no option; --help lists them all.");
    EXPECT_EQ(complaint({"--scene"}), "--scene needs NAME.");
    EXPECT_EQ(complaint({"--tour", ""}), "--tour needs SCRIPT.");
    EXPECT_EQ(complaint({"--input", "/dev/zero"}), "--input needs FILE: /dev/zero is a device.");
    // Each option is fine alone; only together are they wrong, as frame 5 lies beyond the 3 that
    // are run.
    EXPECT_EQ(complaint({"--picture", "5=a.png", "--frames", "3"}),
              "There is no frame 5 for a.png: --frames ends at 3.");
    for (const char* size : {"1920", "1920x", "0x5", "x", "1920x-1", "10x10x10"})
        EXPECT_NE(complaint({"--size", size}), "") << size;
    for (const char* frames : {"0", "-1", "ten", "1.5", ""}) EXPECT_NE(complaint({"--frames", frames}), "") << frames;
}
