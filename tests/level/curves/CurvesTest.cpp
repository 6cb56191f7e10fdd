/*
 * Checks curve objects in built patterns: rows of orbs, tracks that carry walkers, and the
 * distance track in the editor. Row makes the data for an orb curve, Build turns it into a scene,
 * and OrbPlaces reads the result back as rounded x positions. Several tests build the same data
 * twice, so they also cover what the copies share and what the second build picks up from changed
 * nodes.
 */
#include "level/BuiltPattern.h"
#include "level/curves/CurveNodeDataInspector.h"
#include "level/curves/DistanceTrack.h"
#include "level/curves/OrbCurve.h"
#include "level/objects/AwakeTrigger.h"
#include "simulation/ball/AttachedObject.h"
#include "simulation/powerups/TimeOrb.h"

namespace {
class CurvesTest : public BuiltPattern {
protected:
    static std::vector<float> OrbPlaces(const Component& row) {
        std::vector<float> places;
        for (TimeOrb* orb : row.Node().GetAllInChildren<TimeOrb>())
            places.push_back(std::round(orb->Node().Position().x));
        return places;
    }
    // The curve's record is added last, so a test can reach it as Objects.back().
    static std::shared_ptr<PatternData> Row(const std::vector<Vector2>& points, bool loop = false) {
        auto data = EmptyPattern();
        AddCurve(*data, "Other_OrbCurve", points, loop).AdditionalData.Set("DistanceBetweenOrbs", "40");
        return data;
    }
};

// The length is cut into as many whole gaps as fit, and the gaps then stretch to fill it: 180
// holds four of 40, so they become 45. The hard case has three gaps of 60. A line of 30 is shorter
// than one gap and keeps only its first orb. The loop goes out and back, 160 in all, and leaves
// out the closing orb, which would stand on the first.
TEST_F(CurvesTest, OrbsShareWhatIsLeftOverAndStandFartherApartInHarderPatterns) {
    struct Case {
        std::vector<Vector2> Points;
        bool Loop;
        Difficulty Level;
        std::vector<float> Orbs;
    } cases[] = {
        {{{0, 0}, {180, 0}}, false, Difficulty::Easy, {0, 45, 90, 135, 180}},
        {{{0, 0}, {180, 0}}, false, Difficulty::Hard, {0, 60, 120, 180}},
        {{{0, 0}, {30, 0}}, false, Difficulty::Easy, {0}},
        {{{0, 0}, {80, 0}}, true, Difficulty::Easy, {0, 40, 80, 40}},
        {{}, false, Difficulty::Easy, {}},
    };
    for (const Case& c : cases) EXPECT_EQ(OrbPlaces(Build(Row(c.Points, c.Loop), {0, 0}, c.Level)), c.Orbs);
}

TEST_F(CurvesTest, ASectionIsEmptyOnlyBetweenTwoDisabledNodes) {
    auto data = Row({{0, 0}, {100, 0}, {220, 0}, {320, 0}});
    auto& nodes = CurveObject::FromPatternObjectData(*data->Objects.back())->Nodes;
    OrbCurve::ToggleDisabledSection(*nodes[1]);
    // One disabled node empties nothing: 320 in gaps of 40 still gives nine orbs.
    EXPECT_EQ(OrbPlaces(Build(data)).size(), 9u);
    // Now both ends of the section from 100 to 220 are marked, so the orbs at 120, 160 and 200 go
    // while the others keep their places.
    nodes[2]->CustomData[0] = 2;
    EXPECT_THAT(OrbPlaces(Build(data)), testing::ElementsAre(0, 40, 80, 240, 280, 320));
}

TEST_F(CurvesTest, TheRowGoesOnOverAJointWhicheverWayItsPartsRun) {
    // The first row is stored from right to left, yet it must be joined at its right end. From 200
    // to 330 there is room for three gaps of about 43.3, and as both ends have orbs already, only
    // the two between them are made.
    Pattern &before = Build(Row({{200, 0}, {0, 0}})), &after = Build(Row({{0, 0}, {200, 0}}), {330, 0});
    Steps<OrbCurve*> link = OrbCurve::CreateLinkRoutine(before.OrbCurveEnd, after.OrbCurveStart, &after.Node());
    link.Drain();
    EXPECT_THAT(OrbPlaces(**link.Last()), testing::ElementsAre(testing::FloatNear(243, 2), testing::FloatNear(287, 2)));
    // Without a row on one side there is nothing to join, and the routine ends before its first
    // step.
    EXPECT_FALSE(OrbCurve::CreateLinkRoutine(nullptr, after.OrbCurveStart, &after.Node()).Next());
}

TEST_F(CurvesTest, WalkersWaitForTheBallAndOutliveAnotherCopyOfTheirPattern) {
    auto data = EmptyPattern();
    std::string trigger = Add(*data, "Other_AwakeTrigger").GUID;
    PatternObjectData& track = AddCurve(*data, "Other_Track", {{0, 0}, {500, 0}});
    track.AdditionalData.Set("TriggerID", trigger);
    Add(*data, "PropSelector").AdditionalData.Set("TrackID", track.GUID);
    // Both copies come from the same records and so have the same GUIDs. Each walker must be tied
    // to the track and trigger of its own copy, or destroying one would break the other.
    Pattern &gone = Build(data, {0, 5000}), &pattern = Build(data);
    SceneObject& walker = pattern.Objects().back()->Node();
    Destroy(&gone.Node());

    SceneObject* visitor = SceneObject::Create("visitor");
    Collider& collider = *visitor->Add<CircleCollider>();
    OnCollision& relay = *All<AwakeTrigger>(pattern)[0]->Collision;
    relay.OnTriggerEntered(collider);
    Loop::Frames(30);
    EXPECT_EQ(walker.Position().x, 0) << "that was not the ball";

    visitor->Add<AttachedObject>()->Object = &collider;
    // A second touch must neither stop the walk nor start it over.
    for (int rimBody = 0; rimBody < 2; ++rimBody) relay.OnTriggerEntered(collider);
    Loop::Frames(30);
    EXPECT_NEAR(walker.Position().x, 50, 2);
}

TEST_F(CurvesTest, EditingKeepsAHandleOnEachNodeAndWritesIntoTheRecord) {
    auto data = EmptyPattern();
    PatternObjectData& record = AddCurve(*data, "Other_DistanceTrack", {{0, 0}, {300, 400}}, true);
    Pattern& pattern = Build(data, {0, 0}, Difficulty::Easy, Theme::Vape, false);
    DistanceTrack& track = *pattern.GetLengthTrack();
    // The sides 300 and 400 give a length of 500. The record asks for a loop, but a distance track
    // stays open.
    EXPECT_EQ(track.Distance, 500);
    EXPECT_FALSE(track.Curve->Loop());

    track.ExtendLine(track.Curve->Last())->LocalPosition = {300, 500};
    // Only an end of the line can be extended; the node at index 1 is now an inner one.
    EXPECT_EQ(track.ExtendLine(track.Curve->Nodes()[1].get()), nullptr);
    track.RefreshCurve(false);
    ASSERT_EQ(All<CurveNodeDataInspector>(pattern).size(), 3u);
    Loop::Frames(1);
    track.GetColliderUnderMouse({300, 500})->Get<CurveNodeDataInspector>()->PathNode->LocalPosition.y = 800;
    Loop::Frames(1);
    // Dragging the last node to y = 800 makes the second part 400 long, and 500 + 400 = 900.
    EXPECT_EQ(track.Distance, 900);
    // The placement box sits at the mean of the three nodes: x is (0 + 300 + 300) / 3 and y is (0
    // + 400 + 800) / 3.
    EXPECT_EQ(track.FinalPlacementCollider()->Node().LocalPosition(), Vector2(200, 400));

    track.Save();
    EXPECT_EQ(CurveObject::FromPatternObjectData(*PatternObjectData::Clone(record))->Nodes.size(), 3u);
}
}  // namespace
