/*
 * Checks paths made of nodes and the walkers that follow them. MakePath builds a path on a scene
 * object, and the tests ask it for lengths, points, next nodes and the tables of its curves, or
 * edit and copy it. Walkers are either stepped by hand with Update or, as components, driven by
 * Loop::Frames. The fixture clears the shared Loop after each test.
 */
#include "foundation/WPathWalker.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/data/Json.h"

namespace {
using CurveType = WPath::CurveType;

class PathListener : public Component, public IPathListener {
public:
    int Changes = 0;
    void OnPathChanged(WPath&) override { ++Changes; }
};

class WPathTest : public testing::Test {
protected:
    void TearDown() override { Loop::Clear(); }

    static WPath* MakePath(std::vector<Vector2> places, CurveType curve = CurveType::Linear, bool loop = false,
                           bool pingPong = false) {
        // The nodes are filled in by the callback of Add; tests then read lengths and tables
        // without calling Refresh themselves.
        return SceneObject::Create("path")->Add<WPath>([&](WPath& path) {
            path.SetLoop(loop);
            path.SetPingPong(pingPong);
            for (Vector2 place : places) {
                path.Nodes().push_back(std::make_shared<WPath::PathNode>());
                path.Last()->LocalPosition = place;
                path.Last()->Curve = curve;
            }
        });
    }
    static WPathWalker MakeWalker(WPath* path) {
        WPathWalker walker;
        walker.Init(path, 0, 0, 0);
        return walker;
    }
    // Seconds until it has finished; 1000 if it never does.
    static float WalkToTheEnd(WPathWalker walker) {
        // The walker is a copy, so the caller's own does not move. Whole steps are counted so that
        // rounding errors of 1/60 do not add up.
        int steps = 0;
        while (walker.Update(1 / 60.f) && steps < 60'000) ++steps;
        return float(steps) / 60;
    }
};

struct Place {
    Vector2 Point;
    int Index, Direction;
    float Share;
};
// Gathers the point and the three values that GetPoint hands back by reference, so that one
// expectation can check them together.
Place At(WPath* path, float ratio) {
    Place place;
    place.Point = path->GetPoint(ratio, false, place.Index, place.Direction, place.Share);
    return place;
}
}  // namespace

COMPONENT(PathListener, Component)

TEST_F(WPathTest, AnswersBySharesOfItsLength) {
    std::vector<Vector2> corner{{0, 0}, {10, 0}, {10, 10}};
    WPath* open = MakePath(corner);
    EXPECT_EQ(open->CalculateLength(), 20);
    // A quarter of 20 is 5, which is half of the first segment of length 10.
    Place quarter = At(open, 0.25f);
    EXPECT_TRUE(quarter.Point == Vector2(5, 0) && quarter.Index == 0 && quarter.Share == 0.5f);
    // Ratios above 1 stop at the end, reported as the last node with a share of 0.
    Place end = At(open, 7);
    EXPECT_TRUE(end.Point == Vector2(10, 10) && end.Index == 2 && end.Share == 0);
    // The loop adds the closing side from (10, 10) to (0, 0), the root of 200.
    EXPECT_FLOAT_EQ(MakePath(corner, CurveType::Linear, true)->CalculateLength(), 34.142136f);
    WPath* pingPong = MakePath(corner, CurveType::Linear, false, true);
    // Going back counts too, so the length doubles, and after the last node comes the one before
    // it.
    EXPECT_EQ(pingPong->CalculateLength(), 40);
    EXPECT_EQ(pingPong->Last()->NextNode, 1);

    // Paths without length must not divide by it: a single node, two in one place and none at all
    // still give a point. A ratio of NaN counts as the start, and an index outside the path gives
    // the origin.
    EXPECT_EQ(At(MakePath({{3, 4}}), 0.5f).Point, Vector2(3, 4));
    EXPECT_EQ(At(MakePath({{3, 4}, {3, 4}}, CurveType::Linear, true), 0.5f).Point, Vector2(3, 4));
    EXPECT_EQ(At(MakePath({}, CurveType::Linear, true, true), 0.5f).Point, Vector2(0, 0));
    EXPECT_EQ(At(open, NAN).Point, Vector2(0, 0));
    EXPECT_EQ(open->GetPoint(9, 1, 0.5f), Vector2(0, 0));
}

TEST_F(WPathTest, StepsFromNodeToNode) {
    struct Case {
        bool Loop, PingPong;
        int From, Direction, To, NewDirection;
    };
    // Node and direction are changed in place, and -1 together with a false result means that the
    // path ends there. At the far end ping-pong wins over loop. At the start, going backwards,
    // ping-pong alone ends, while both together turn round to node 1.
    for (auto [loop, pingPong, from, direction, to, newDirection] : {Case{false, false, 2, 1, -1, 1},
                                                                     {true, false, 2, 1, 0, 1},
                                                                     {false, true, 2, 1, 1, -1},
                                                                     {true, true, 2, 1, 1, -1},
                                                                     {false, false, 0, -1, -1, -1},
                                                                     {true, false, 0, -1, 2, -1},
                                                                     {false, true, 0, -1, -1, -1},
                                                                     {true, true, 0, -1, 1, 1}}) {
        WPath* path = MakePath({{0, 0}, {1, 0}, {2, 0}}, CurveType::Linear, loop, pingPong);
        EXPECT_EQ(path->GetNextNode(from, direction), to != -1);
        EXPECT_TRUE(from == to && direction == newDirection) << loop << pingPong << from;
    }
}

TEST_F(WPathTest, KeepsTablesOfEvenSteps) {
    WPath* brief = MakePath({{0, 0}, {25, 0}}, CurveType::HermiteInterpolation);
    // For 25 units the table holds no more than the two ends.
    EXPECT_EQ(brief->First()->LUT, (std::vector<Vector2>{{0, 0}, {25, 0}}));

    // Any curve: exact ends, and no step much shorter or longer than the others.
    for (float length = 1; length < 3000; length = length * 1.07f + 0.3f)
        for (Vector2 last : {Vector2(2, 0), Vector2(1.5f, 1), Vector2(1, -1)}) {
            // The third node shapes the bend of the first segment: straight on, off to a side, or
            // at a right angle.
            WPath* path = MakePath({{0, 0}, {length, 0}, last * length},
                                   length < 500 ? CurveType::HermiteInterpolation : CurveType::Bezier);
            const auto& table = path->First()->LUT;
            EXPECT_TRUE(table.front() == Vector2(0, 0) && table.back() == Vector2(length, 0));
            // The mean step of the table; single steps may differ from it by 35 percent.
            float even = path->First()->PixelDistance / float(table.size() - 1);
            for (size_t i = 1; i < table.size(); ++i)
                EXPECT_NEAR(glm::distance(table[i], table[i - 1]) / even, 1, 0.35)
                    << length << " " << i << " of " << table.size();
            // Removed at once, so that paths do not pile up in the scene over all lengths.
            Destroy(&path->Node());
        }
}

TEST_F(WPathTest, BearsAnyFile) {
    // Holds a huge segment next to a tiny one, a place that is not a number, and squares too large
    // for a float.
    WPath* path =
        MakePath({{0, 0}, {1e6f, 0}, {1e6f, 1e-3f}, {NAN, 3}, {1e30f, 1e30f}}, CurveType::HermiteInterpolation);
    for (float resolution : {1e30f, 0.f, -5.f, float(NAN), float(INFINITY)}) {
        path->SetResolution(resolution);
        path->Refresh();
        // The limit must hold for any resolution, or a segment this long would ask for a table of
        // enormous size.
        for (auto& node : path->Nodes()) EXPECT_LE(node->LUT.size(), 4096);
    }
    auto data = Json::Deserialize<std::shared_ptr<WPath::PathData>>(
        R"({"Loop":true,"Nodes":[{"LocalPosition":{"x":1,"y":2},"Curve":9,"CustomData":{"10":2}},null,{"CustomData":null}]})");
    path->Data = data;
    path->Refresh();
    // Of the three entries the null one is dropped, and a node whose CustomData is null is kept.
    EXPECT_EQ(path->Nodes().size(), 2);
    EXPECT_EQ(path->First()->CustomData.at(10), 2);
    // A curve numbered 9 loads without failing, and a point on its segment comes out as the
    // origin.
    EXPECT_EQ(path->GetPoint(0, 1, 0.5f), Vector2(0, 0));
}

TEST_F(WPathTest, TurnsAndMirrors) {
    WPath* path = MakePath({{2, 0}, {5, 1}, {9, 4}}, CurveType::Bezier);
    // The handle points from the first node toward the last, (9, 4) less (2, 0), brought to length
    // 5.
    EXPECT_TRUE(Same(path->First()->BezierPositionPrevious, Normalized(Vector2(7, 4)) * 5.f));
    path->First()->HermiteBias = 0.5f;
    path->First()->SpeedToNext = 7;
    path->FlipHorizontal();
    // Mirrors within the path's own bounds: x runs from 2 to 9, so 2 becomes 9 and 9 becomes 2.
    // The path stays where it was.
    EXPECT_EQ(path->First()->LocalPosition, Vector2(9, 0));
    EXPECT_EQ(path->Last()->LocalPosition, Vector2(2, 4));
    path->FlipVertical();
    EXPECT_EQ(path->First()->LocalPosition, Vector2(9, 4));
    Vector2 handle = path->First()->BezierPositionNext;
    path->Reverse();
    // The speed belongs to the segment between the first two nodes. After reversing, that segment
    // starts at node 1, so the speed moves there. The bias changes sign with the direction, and
    // the two handles of a node swap.
    EXPECT_TRUE(path->Nodes()[1]->SpeedToNext == 7 && path->Nodes()[1]->HermiteBias == -0.5f);
    EXPECT_EQ(path->Last()->BezierPositionPrevious, handle);
    path->Reverse();
    EXPECT_TRUE(path->First()->SpeedToNext == 7 && path->First()->HermiteBias == 0.5f);
}

TEST_F(WPathTest, CopiesHaveNodesOfTheirOwnAndTellTheirListeners) {
    WPath* path = MakePath({{0, 0}, {10, 0}});
    auto* listener = SceneObject::Create("listener")->Add<PathListener>();
    // The empty entry must be skipped.
    path->EditorListeners = {nullptr, &listener->Node()};
    WPath* copy = Clone(path);
    copy->First()->LocalPosition = {5, 5};
    EXPECT_EQ(path->First()->LocalPosition, Vector2(0, 0));
    path->OnLoaded();
    path->ValueChange();
    // Listeners are not told within ValueChange itself; the call comes with the following frames.
    EXPECT_EQ(listener->Changes, 0);
    Loop::Frames(2);
    EXPECT_EQ(listener->Changes, 1);
}

TEST_F(WPathTest, WalkersKeepTheirPace) {
    WPath* path = MakePath({{0, 0}, {100, 0}, {100, 100}});
    path->Nodes()[1]->WaitBeforeNext = 2;
    // 200 units at a speed of 100 take 2 s, and the wait at the corner adds 2 more. The tolerance
    // is a few steps of 1/60 s.
    EXPECT_NEAR(WalkToTheEnd(MakeWalker(path)), 4, 0.06);

    // Also over a segment too short for a table, and over one without length.
    WPathWalker brief = MakeWalker(MakePath({{0, 0}, {25, 0}}, CurveType::HermiteInterpolation));
    // An eighth of a second at 100 per second is 12.5.
    brief.Update(0.125f);
    EXPECT_FLOAT_EQ(brief.CurrentPosition().x, 12.5f);
    EXPECT_LT(WalkToTheEnd(MakeWalker(MakePath({{0, 0}, {5, 5}, {5, 5}, {0, 0}}))), 1);

    WPathWalker half = MakeWalker(MakePath({{0, 0}, {100, 0}}));
    half.SetRatio(0.5f);
    EXPECT_EQ(half.CurrentPosition(), Vector2(50, 0));
    EXPECT_EQ(half.CurrentPathSpeed(), Vector2(100, 0));
    half.SetRatio(1);
    // At the end there is nothing left to walk, so Update returns false at once, as it does for a
    // single node or no path.
    EXPECT_FALSE(half.Update(0.1f));
    EXPECT_EQ(half.CurrentPosition(), Vector2(100, 0));
    EXPECT_FALSE(MakeWalker(MakePath({{3, 3}})).Update(1));
    EXPECT_FALSE(MakeWalker(nullptr).Update(1));
}

TEST_F(WPathTest, BrakingWalkersArrive) {
    for (int length = 20; length <= 400; length += 10)
        for (int speed = 20; speed <= 200; speed += 10)
            for (int deceleration = 20; deceleration <= 300; deceleration += 10) {
                WPath* path = MakePath({{0, 0}, {length, 0}, {length, length}});  // with a stop in the middle
                for (auto& node : path->Nodes()) {
                    node->SpeedToNext = float(speed);
                    node->DecelerationFromPrevious = float(deceleration);
                }
                // Braking from full speed takes speed / deceleration seconds but covers just half
                // the way full speed would, so half that time is lost. With 100 for all three
                // values this gives 1 + 0.5 s, and two segments with the slack may take 3.5 s. A
                // walker that brakes to a halt short of its node would run into the step limit and
                // fail.
                float ideal = float(length) / float(speed) + 0.5f * float(speed) / float(deceleration);
                ASSERT_LT(WalkToTheEnd(MakeWalker(path)), 2 * ideal + 0.5f)
                    << length << " " << speed << " " << deceleration;
                Destroy(&path->Node());
            }
}

TEST_F(WPathTest, ObjectsMoveWithTheirWalker) {
    WPath* path = MakePath({{1000, 0}, {1100, 0}});
    path->SetPingPong(true);
    SceneObject* object = SceneObject::Create("platform");
    object->SetPosition({7, 7});
    auto* walker = object->Add<WPathWalkerComponent>([&](WPathWalkerComponent& w) {
        w.Visual = SceneObject::Create("visual", object);
        w.FollowPathAngle = true;
    });
    // With false the path is followed from where the object stands: half a second at 100 brings x
    // from 7 to 57, not to 1050.
    walker->SetPath(path, false);
    walker->SetRatio(0);
    Loop::Frames(30);
    EXPECT_NEAR(object->Position().x, 57, 0.1);
    EXPECT_EQ(walker->Visual->LocalScale().y, -1);
    bool mayGo = false;
    // While this returns false the walker stands still, so the next 30 frames change nothing.
    walker->CanContinue = [&] { return mayGo; };
    Loop::Frames(30);
    EXPECT_NEAR(object->Position().x, 57, 0.1);
    mayGo = true;
    Loop::Frames(60);
    // In 60 frames it covers the remaining 50 units and the same way back, so it is at 57 again,
    // now heading left with the visual's y scale turned round. The turn costs some precision,
    // hence the wider tolerance.
    EXPECT_NEAR(object->Position().x, 57, 2);
    EXPECT_EQ(walker->Visual->LocalScale().y, 1);
    // A callback may set another path, and so end the walker that called it.
    walker->ChangingNode = [&] { walker->SetPath(path, true); };
    // The start node is 50 units away, about 30 frames, so the callback runs within these. With
    // true the object takes the path's own place, between 1000 and 1100.
    Loop::Frames(60);
    EXPECT_TRUE(object->Position().x >= 1000 && object->Position().x <= 1100);
}
