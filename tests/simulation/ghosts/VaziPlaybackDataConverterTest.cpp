/*
 * Checks the packed form of a recording: snapshots become bytes, the bytes become base64, and a
 * small JSON object carries that with a version. Reading goes the same way back, with fewer
 * decimals than were written. Damaged bytes give the snapshots before the damage, whereas text of
 * the wrong shape throws a JsonError.
 */
#include "simulation/ghosts/VaziPlaybackDataConverter.h"

#include <gtest/gtest.h>

#include "engine/data/Digest.h"
#include "engine/data/Json.h"

using namespace PlaybackData;
using Converter = VaziPlaybackDataConverter;
using enum Snapshot::SnapshotTypes;

namespace {
// The values have more decimals than the packed form keeps, some of them negative, to show that
// digits are cut towards zero and not rounded: -45.67 comes back as -45.6 and -0.004 as 0.
Snapshot BallAt(float time) {
    return {.SnapshotType = Normal,
            .Time = time,
            .Position = {-12.34f, 5.06f},
            .LunsaAngle = -45.67f,
            .ThrusterState = true,
            .Velocity = {3.456f, -0.004f}};
}
Snapshot RagdollAt(float time) {
    return {.SnapshotType = Ragdoll,
            .Time = time,
            .RagdollPosition = {838860, -7},
            .RagdollVelocity = {-700, 0.5f},
            .RagdollAngle = -90.25f,
            .KickCountLeft = 3};
}
}  // namespace

TEST(VaziPlaybackDataConverter, IsPackedAndRead) {
    VaziPlaybackData run;
    run.Snapshots = {BallAt(1.2345f), RagdollAt(2)};
    // A snapshot on the ball takes 18 bytes and one of the ragdoll 20, with nothing before or
    // between them.
    EXPECT_EQ(Converter::SnapshotsToByteArray(run.Snapshots).size(), 38);

    std::string text = Converter::WriteJson(run);
    EXPECT_EQ(text, "{\"version\":1,\"snapshots\":\"" +
                        engine::ToBase64(Converter::SnapshotsToByteArray(run.Snapshots)) + "\"}");
    VaziPlaybackData read = Converter::ReadJson(text);
    ASSERT_EQ(read.Snapshots.size(), 2);
    Snapshot ball = BallAt(1.234f), ragdoll = RagdollAt(2);
    ball.Position = {-12.3f, 5.0f};
    ball.LunsaAngle = -45.6f;
    ball.Velocity = {3.45f, 0};
    ragdoll.RagdollAngle = -90.2f;
    EXPECT_EQ(read.Snapshots[0], ball);
    EXPECT_EQ(read.Snapshots[1], ragdoll);

    EXPECT_EQ(Converter::WriteJson({}), R"({"version":1,"snapshots":""})");
    // Other member names are accepted.
    EXPECT_TRUE(Converter::ReadJson(R"({"a":1,"b":""})").Snapshots.empty());
}

TEST(VaziPlaybackDataConverter, EndsWhereItIsDamaged) {
    std::string bytes = Converter::SnapshotsToByteArray({BallAt(0), BallAt(1), RagdollAt(2)});
    // The snapshots end at bytes 18, 36 and 56. A length of 55 loses the ragdoll for want of one
    // byte, and 35 leaves just the first ball.
    for (auto [length, count] : {std::pair(56, 3), {55, 2}, {37, 2}, {36, 2}, {35, 1}, {1, 0}})
        EXPECT_EQ(Converter::ByteArrayToSnapshots(bytes.substr(0, size_t(length))).size(), count) << length;
    // Times must rise. The repeated 1 ends the reading, and the good snapshot at 2 behind it is
    // dropped too.
    EXPECT_EQ(
        Converter::ByteArrayToSnapshots(Converter::SnapshotsToByteArray({BallAt(0), BallAt(1), BallAt(1), BallAt(2)}))
            .size(),
        2);
}

TEST(VaziPlaybackDataConverter, RefusesWhatIsNone) {
    for (std::string text :
         {std::string(), std::string("[]"), std::string("{}"), std::string(R"({"version":1})"),
          std::string(R"({"version":1,"snapshots":7})"), std::string(R"({"version":1,"snapshots":"?"})"),
          R"({"version":1,"snapshots":")" + std::string(Converter::LongestText, 'A') + "\"}"})
        EXPECT_THROW(Converter::ReadJson(text), engine::JsonError) << text.substr(0, 40);
}
