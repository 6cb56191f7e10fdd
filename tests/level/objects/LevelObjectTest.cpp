/*
 * Checks what level objects do with their records: initialising, waking by a trigger, walking
 * along a track, turning, resizing and saving. Make creates an object with an empty record and
 * lists it in Objects, Link writes one object's GUID into another's record, and Build initialises
 * the list and then connects it. A test fills in the records before Build, because that is when
 * they are read, and calls Save to see what goes back into them.
 */
#include "level/objects/LevelObject.h"

#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "foundation/WPath.h"
#include "level/objects/AwakeTrigger.h"
#include "level/objects/ObjectRotator.h"
#include "level/curves/Track.h"
#include "level/patterns/PatternObjectData.h"

using testing::ElementsAre;

namespace {
// Wakes when its trigger is touched, and needs two frames to get ready.
class Sleeper : public LevelObject {
public:
    int Steps = 0;
    // The check of IsActivated lets only the first touch count.
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override {
        if (!IsActivated && parameter == "awake") Activate();
    }
    // The base class's steps run first, as a nested routine. Steps then shows how far this one has
    // got, and reaches 2 only if it is resumed after its first pause.
    engine::Steps<> InitializeAsync(bool inPlayMode) override {
        co_yield LevelObject::InitializeAsync(inPlayMode);
        ++Steps;
        co_yield Empty;
        ++Steps;
        co_yield Empty;
    }
};
class Plank : public ResizableObject {
public:
    int Changes = 0;
    // Counts the calls, so a test can tell a real change of size from a repeated one.
    void OnSizeChanged() override { ++Changes; }
};

class LevelObjectTest : public testing::Test {
protected:
    void TearDown() override { Loop::Clear(); }

    // `prepare` is handed to Add, but the record is attached only after Add returns, so `prepare`
    // cannot use the record.
    template <class T>
    T& Make(Vector3 position = {0, 0, 0}, const std::function<void(T&)>& prepare = [](T&) {}) {
        SceneObject* object = SceneObject::Create("object");
        object->SetPosition(position);
        T& made = *object->Add<T>(prepare);
        made.PatternObjectData = std::make_shared<PatternObjectData>();
        Objects.push_back(&made);
        return made;
    }
    // The box is centred on the position and measures 100 by 200. The word "awake" travels with
    // the touch as its parameter, and Sleeper listens for exactly that.
    AwakeTrigger& MakeTrigger(Vector3 position) {
        return Make<AwakeTrigger>(position, [](AwakeTrigger& trigger) {
            trigger.Trigger = trigger.Node().Add<BoxCollider>();
            trigger.Trigger->SetTrigger(true);
            trigger.Node().Add<OnCollision>()->StringParameter = "awake";
            trigger.DefaultSize = {100, 200};
        });
    }
    // Straight, 200 long.
    Track& MakeRoad(Vector3 position) {
        Track& road = Make<Track>(position);
        road.Curve = road.Node().Add<WPath>();
        for (float x : {0.f, 100.f, 200.f}) {
            auto node = std::make_shared<WPath::PathNode>();
            node->LocalPosition.x = x;
            node->Curve = WPath::CurveType::Linear;
            road.Curve->Nodes().push_back(node);
        }
        // The track and its record hold the same path, so initialising from the record finds these
        // nodes.
        road.PatternObjectData->AdditionalData.Share("Curve", road.Curve->Data);
        return road;
    }
    // Linking waits until every object is initialised, since a GUID may name an object that comes
    // later in the list.
    void Build(bool inPlayMode = true) {
        for (LevelObject* object : Objects) object->Initialize(inPlayMode);
        for (LevelObject* object : Objects) object->PostInitObjectLinking(inPlayMode, Objects);
    }
    static void Link(LevelObject& object, const std::string& key, const LevelObject& to) {
        object.PatternObjectData->AdditionalData.Set(key, to.PatternObjectData->GUID);
    }

    std::vector<LevelObject*> Objects;
};
}  // namespace

COMPONENT(Sleeper, LevelObject)
COMPONENT(Plank, ResizableObject)

TEST_F(LevelObjectTest, IsInitialisedStepByStepOrAtOnce) {
    Sleeper& object = Make<Sleeper>();
    object.IsActivated = true;
    engine::Steps<> routine = object.InitializeRoutine(true);
    // Creating the routine runs none of it; the flag is reset only once the routine is stepped.
    EXPECT_TRUE(object.IsActivated);
    int steps = 0;
    while (routine.Next()) ++steps;
    EXPECT_EQ(steps, 3);
    EXPECT_FALSE(object.IsActivated);
    // The pool's way in does all steps in one call, so Steps goes from 2 to 4.
    static_cast<IPoolable&>(object).Initialize();
    EXPECT_EQ(object.Steps, 4);
}

TEST_F(LevelObjectTest, WakesWhenItsTriggerIsTouched) {
    AwakeTrigger& trigger = MakeTrigger({300, 0, 0});
    Sleeper &awake = Make<Sleeper>(), &asleep = Make<Sleeper>(), &astray = Make<Sleeper>();
    Link(asleep, "TriggerID", trigger);
    Link(astray, "TriggerID", awake);  // which is no trigger
    Build();
    // An object with no trigger is awake from the start. A GUID that names something other than a
    // trigger counts as none, so such an object does not sleep for ever.
    EXPECT_TRUE(awake.IsActivated && astray.IsActivated);

    SceneObject* ball = SceneObject::Create("ball");
    ball->SetPosition(Vector2(200, 0));
    // The trigger reaches from x = 250 to 350 and from y = -100 to 100. At x = 200 with a radius
    // of 5 the ball ends at 205 and misses it; at (260, 90) it is inside.
    ball->Add<CircleCollider>()->SetRadius(5);
    Loop::Frames(2);
    EXPECT_FALSE(asleep.IsActivated);
    ball->SetPosition(Vector2(260, 90));
    Loop::Frames(2);
    EXPECT_TRUE(asleep.IsActivated);

    asleep.Save();
    EXPECT_EQ(asleep.PatternObjectData->AdditionalData.Text("TriggerID"), trigger.PatternObjectData->GUID);
    // Swaps the old GUID for its new one under the given key, as is needed when records are copied
    // under new GUIDs.
    asleep.Swizzle({{trigger.PatternObjectData->GUID, "new"}}, "TriggerID");
    EXPECT_EQ(asleep.PatternObjectData->AdditionalData.Text("TriggerID"), "new");
    astray.Save();
    // Saving drops a link that led to no trigger instead of writing it back.
    EXPECT_FALSE(astray.PatternObjectData->AdditionalData.Has("TriggerID"));
}

TEST_F(LevelObjectTest, WalksAlongItsTrackOnceThatIsActivated) {
    Track& road = MakeRoad({1000, 50, 0});
    AwakeTrigger& trigger = MakeTrigger({0, 900, 0});
    Link(road, "TriggerID", trigger);
    LevelObject& walker = Make<LevelObject>({7, 8, 9});
    Link(walker, "TrackID", road);
    walker.PatternObjectData->AdditionalData.Set("TrackSpeed", "60");
    walker.PatternObjectData->AdditionalData.Set("TrackPhase", 0.25);
    Build();
    // The track is still asleep, so the walker keeps its own place.
    EXPECT_EQ(walker.Node().Position(), Vector2(7, 8));

    road.Activate();
    walker.ToggleWalk(true);
    // A phase of 0.25 on a road 200 long starts the walk 50 along it, at 1000 + 50. The walker
    // takes x and y from the road but keeps its own depth.
    EXPECT_EQ(walker.Node().Position(), Vector2(1050, 50));
    EXPECT_EQ(walker.Node().Depth(), 9);
    Loop::Frames(30);
    // Half a second at 60 adds 30 to 1050.
    EXPECT_NEAR(walker.Node().Position().x, 1080, 2);

    walker.Save();
    EXPECT_EQ(walker.PatternObjectData->AdditionalData.Number("TrackSpeed"), 60);
    walker.ToggleWalk(false);
    EXPECT_FALSE(walker.PathWalker);
}

TEST_F(LevelObjectTest, StandsStillAndShowsItsBoxWhileItIsEdited) {
    LevelObject& object = Make<LevelObject>();
    object.PlacementCollider = SceneObject::Create("PlacementCollider", &object.Node())->Add<BoxCollider>();
    auto* solid = SceneObject::Create("solid", &object.Node())->Add<CircleCollider>();
    *object.PatternObjectData = Json::Deserialize<PatternObjectData>(
        R"({"X": 12, "Y": -3, "Z": 4, "Angle": 90, "ScaleX": 2, "ScaleY": 3, "FlipX": true})");
    // Outside play mode the object and its solid collider are switched off, and only the box used
    // for placing it stays active.
    Build(false);
    EXPECT_FALSE(object.IsEnabled() || solid->IsEnabled());
    EXPECT_TRUE(object.PlacementCollider->Node().IsActive());
    // FlipX is kept in the sign of the x scale, so ScaleX 2 becomes -2.
    EXPECT_EQ(object.Node().LocalScale(), Vector3(-2, 3, 1));
    EXPECT_EQ(object.Node().Position(), Vector2(12, -3));

    object.Node().SetPosition(Vector3(12.7f, -3.9f, 0));
    object.Node().SetLocalRotation(-90);
    object.Save();
    // Saving cuts the fraction off towards zero: 12.7 becomes 12, and -3.9 becomes -3 rather than
    // -4.
    EXPECT_EQ(object.PatternObjectData->Position(), Vector3(12, -3, 0));
    // Angles are stored from 0 upwards, so -90 is written as 270.
    EXPECT_EQ(object.PatternObjectData->Angle, 270);
    EXPECT_TRUE(object.PatternObjectData->FlipX);
    object.FlipXScale();
    EXPECT_EQ(object.Node().LocalScale(), Vector3(2, 3, 1));
    object.FlipXScale();
    // The object is flipped again at this point. Once flipping is forbidden, the record has to
    // come out unflipped.
    object.CanFlipX = false;
    object.FlipXScale();
    object.Save();
    EXPECT_FALSE(object.PatternObjectData->FlipX);

    // The same object is built a second time, so play mode must undo all that editing switched
    // off.
    Build(true);
    EXPECT_TRUE(object.IsEnabled() && solid->IsEnabled());
    EXPECT_FALSE(object.PlacementCollider->Node().IsActive());
    EXPECT_EQ(object.FinalPlacementCollider(), object.PlacementCollider);
}

TEST_F(LevelObjectTest, TurnsByItsRecord) {
    LevelObject& object = Make<LevelObject>({100, 0, 0});
    object.PatternObjectData->AdditionalData.Set(
        "ObjectRotator", R"({"Speed": 90, "RotateDegree": 45, "WaitTime": 1, "AnchorPosX": 50})");
    Build();
    Vector2 anchor = object.Node().Find("Rotator/AnchorPoint")->Position();
    // The anchor lies 50 to the right of the object at 100. The object swings round that point,
    // and the point itself must not move.
    EXPECT_EQ(anchor, Vector2(150, 0));
    // A turn of 45 at 90 a second takes 30 frames, so after 40 the object has turned once and is
    // resting.
    Loop::Frames(40);
    EXPECT_NEAR(object.Node().Rotation(), 45, 0.01);
    EXPECT_LT(glm::distance(object.Node().Position(), anchor + Rotated({-50, 0}, 45)), 0.01f);
    Loop::Frames(75);  // 0.5 s turning, 1 s at rest
    // Of the 115 frames so far, 90 went on the turn and the rest. The other 25 add 1.5 degrees
    // each, which makes about 82.5.
    EXPECT_GT(object.Node().Rotation(), 60);
    // Switching the object off halts the turn midway. Otherwise 60 more frames would easily finish
    // it at 90.
    object.IsActivated = false;
    Loop::Frames(60);
    EXPECT_LT(object.Node().Rotation(), 89);
    object.IsActivated = true;
    Loop::Frames(30);
    // The turn goes on from where it stopped and ends at 90, not 45 beyond the halt.
    EXPECT_NEAR(object.Node().Rotation(), 90, 0.01);
    EXPECT_LT(glm::distance(object.Node().Find("Rotator/AnchorPoint")->Position(), anchor), 0.01f);
    object.Save();
    EXPECT_EQ(Json::Deserialize<ObjectRotatorData>(*object.PatternObjectData->AdditionalData.Text("ObjectRotator"))
                  .AnchorPosX,
              50);
}

// Turn, walk to the next node, stop, turn, walk on.
TEST_F(LevelObjectTest, TurnsAtTheNodesOfItsTrack) {
    Track& road = MakeRoad({0, 0, 0});
    LevelObject& object = Make<LevelObject>();
    Link(object, "TrackID", road);
    object.PatternObjectData->AdditionalData.Set("TrackSpeed", 100);
    object.PatternObjectData->AdditionalData.Set("ObjectRotator",
                                                 R"({"Speed": 90, "RotateDegree": 45, "WaitTime": 9})");
    Build();
    Loop::Frames(28);
    // The first turn lasts 30 frames, so the walk has hardly begun at frame 28.
    EXPECT_LT(object.Node().Position().x, 5);
    Loop::Frames(70);
    // After the turn, 100 at a speed of 100 takes 60 frames, so the middle node is reached at
    // about frame 90.
    EXPECT_NEAR(object.Node().Position().x, 100, 5);
    Loop::Frames(60);
    // The second turn is done long before the WaitTime of 9 seconds is over: on a track, reaching
    // a node starts the turn.
    EXPECT_NEAR(object.Node().Rotation(), 90, 0.01);
    EXPECT_GT(object.Node().Position().x, 105);
    // With its rotator gone the object must walk on, not wait at the next node for a turn that
    // never comes.
    Destroy(object.Node().Find("Rotator"));
    Loop::Frames(60);
    EXPECT_GT(object.Node().Position().x, 180);
}

TEST_F(LevelObjectTest, KeepsItsSizeWithinLimitsAndSteps) {
    // With MinSize as the step, 5 / 2 = 2.5 goes down to 2 steps and 7 / 2 = 3.5 goes up to 4, so
    // a half goes to the even number. The limits have the last word: 100 ends at 11, although that
    // is no multiple of 2, and 0 is raised to 1.
    struct {
        Vector2 Stored, Size;
    } cases[] = {{{5, 2.5f}, {4, 2}}, {{7, 3.5f}, {8, 4}}, {{100, 0}, {11, 1}}};
    for (auto& [stored, size] : cases) {
        Plank& plank = Make<Plank>({0, 0, 0}, [](Plank& plank) {
            plank.FreeResize = false;
            plank.MinSize = {2, 1};
            plank.MaxSize = {11, 9};
            plank.DefaultSize = {3, 3};
        });
        EXPECT_EQ(plank.Size(), Vector2(3, 3));
        plank.PatternObjectData->AdditionalData.Set("Width", stored.x);
        plank.InitializeSync(true);
        EXPECT_EQ(plank.Size(), Vector2(3, 3)) << "one of the two is not enough";
        plank.PatternObjectData->AdditionalData.Set("Height", stored.y);
        plank.InitializeSync(true);
        EXPECT_EQ(plank.Size(), size);
        int changes = plank.Changes;
        plank.SetSize(size);
        // Setting the size it already has must not report a change.
        EXPECT_EQ(plank.Changes, changes);
        plank.Save();
        EXPECT_EQ(plank.PatternObjectData->AdditionalData.Number("Width"), size.x);
    }
}
