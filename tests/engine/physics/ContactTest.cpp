/*
 * Checks which contact events colliders hear, when and in which order, and what overlap queries
 * find. Ear records each event with its receiver and the other side: begin, stay and end for solid
 * contacts, enter, inside and exit for triggers. A test changes the scene, runs steps and counts
 * the records, and some clear the list first so that only later events count. Through Ear's Answer
 * a test can also run code while an event is being delivered.
 */
#include "engine/physics/PhysicsScene.h"
#include "engine/physics/SoftBall.h"

using namespace engine;

namespace {
class ContactTest : public PhysicsTest {
protected:
    // Makes a trigger circle without a rigid body, so only its node can move it.
    static SceneObject& Ring(std::string name, Vector2 position, float radius) {
        return Object(std::move(name), position, [&](SceneObject& object) {
            object.Add<CircleCollider>(
                [&](CircleCollider& circle) { circle.SetRadius(radius), circle.SetTrigger(true); });
        });
    }
};
}  // namespace

TEST_F(ContactTest, TriggersNoticeWhatOnlyNodesMove) {
    SceneObject& magnet = Ring("magnet", {0, 0}, 50);
    SceneObject& orb = Ring("orb", {100, 0}, 5);
    SceneObject& laser = Box("laser", {0, 200}, {300, 5}, true);
    SceneObject& walker = Box("walker", {300, 200}, {20, 20});
    Steps(3);
    EXPECT_TRUE(Ear::All().empty());

    // The magnet reaches 50 and the orb 5, so at a distance of 40 they overlap. The walker's left
    // edge comes to 145, within the laser's end at 150.
    magnet.SetPosition(Vector2(60, 0));
    walker.SetPosition(Vector2(155, 200));
    Steps(1);
    EXPECT_EQ(Ear::Count("magnet", "enter"), 1);
    EXPECT_EQ(Ear::Count("orb", "enter"), 1);
    EXPECT_EQ(Ear::Count("laser", "enter"), 1);
    EXPECT_EQ(Ear::Count("walker", "enter"), 1);
    Steps(2);
    EXPECT_EQ(Ear::Count("orb", "inside"), 2);

    // A changed size counts like a movement: the laser now ends at 50 and loses the walker, which
    // hasn't moved.
    laser.Get<BoxCollider>()->SetSize({100, 5});
    orb.SetPosition(Vector2(300, 0));
    Steps(1);
    EXPECT_EQ(Ear::Count("magnet", "exit"), 1);
    EXPECT_EQ(Ear::Count("walker", "exit"), 1);
}

// A power-up may begin while the ball lies still.
TEST_F(ContactTest, AFreshTriggerNoticesOlderOnes) {
    Ring("orb", {0, 0}, 5);
    SceneObject& magnet = Ring("magnet", {500, 0}, 50);
    magnet.SetActive(false);
    Steps(1);
    // The magnet wakes at its old place and is put over the resting orb before the next step, and
    // the orb has to hear of it although it did nothing itself.
    magnet.SetActive(true);
    magnet.SetPosition(Vector2(20, 0));
    Steps(1);
    EXPECT_EQ(Ear::Count("orb", "enter"), 1);
}

TEST_F(ContactTest, PartsThatAreCarriedAlongDontNoticeEachOther) {
    SceneObject& hazard = *SceneObject::Create("hazard");
    for (Vector2 place : {Vector2(-5, 0), Vector2(5, 0)})
        Object("part", place, [](SceneObject& object) { object.Add<CircleCollider>()->SetTrigger(true); }, &hazard);
    Box("post", {300, 0}, {10, 10});
    for (int i = 0; i < 100; ++i) {
        // The parts touch nothing but the post on their way of 500 units. Each enters and leaves
        // it once, which makes two events, and any event between the parts would raise the count.
        hazard.MoveInWorld({5, 0});
        hazard.Turn(3);
        Steps(1);
    }
    EXPECT_EQ(Ear::Count("part", "enter"), 2);
    EXPECT_EQ(Ear::Count("post", "exit"), 2);
}

TEST_F(ContactTest, WhatAppearsNoticesSleepers) {
    Box("floor", {0, -10}, {200, 20});
    Ball("ball", {0, 5});
    // Long enough for the ball to fall asleep, so the new laser has to find a body that doesn't
    // move.
    Steps(120);
    SceneObject& laser = Box("laser", {0, 5}, {100, 5}, true);
    Steps(1);
    EXPECT_EQ(Ear::Count("laser", "enter"), 1);
    for (int i = 0; i < 60; ++i) {
        // A new size in every step must not restart the contact: the laser shrinks to 41 but
        // covers the ball throughout, giving 60 times inside and no further enter.
        laser.Get<BoxCollider>()->SetSize({100 - float(i), 5});
        Steps(1);
    }
    EXPECT_EQ(Ear::Count("laser", "inside"), 60);
}

TEST_F(ContactTest, WhatItsNodeMovesCarriesAndHitsSleepers) {
    SceneObject& lift = Box("lift", {0, -10}, {100, 20});
    Rigidbody& ball = Ball("ball", {0, 5});
    Rigidbody& other = Ball("other", {200, 0});
    other.SetGravityScale(0);
    Steps(120);
    for (int i = 0; i < 60; ++i) {
        lift.MoveInWorld({0, 1});
        Steps(1);
    }
    // The lift rises by 60 and takes the ball from 5 to 65; a ball left asleep would stay behind.
    EXPECT_NEAR(ball.Position().y, 65, 1);
    // The lift now spans 105 to 205 and so lies over the sleeping ball at 200, which has to be
    // pushed out to the right. The first ball loses its support and falls.
    lift.SetPosition(Vector2(155, 0));
    Steps(20);
    EXPECT_LT(ball.Position().y, 60);
    EXPECT_GT(other.Position().x, 205);
}

TEST_F(ContactTest, AHookMayRebuildTheWorld) {
    SceneObject& exit = Box("exit", {0, 0}, {20, 20}, true);
    Rigidbody& ball = Ball("ball", {-30, 0});
    ball.SetVelocity({600, 0});
    ball.SetGravityScale(0);
    // The hook runs while events are being delivered, and destroys the very object that is hearing
    // the event, adds colliders and changes the ball's type. Delivery has to cope with all of
    // that.
    exit.Get<Ear>()->Answer = [&](std::string_view what, Collider&) {
        if (what != "exit") return;
        Destroy(&exit);
        for (int i = 0; i < 50; ++i) {
            float x = float(i) * 20;
            // Fifty pieces side by side form a floor from x = 0 to 1000 with its top at -20, on
            // which the ball rests at -20 + 5 = -15.
            Ground("piece", {{x, -20}, {x + 20, -20}, {x + 20, -40}, {x, -40}});
        }
        ball.SetType(BodyType::Kinematic);
        ball.SetType(BodyType::Dynamic);
        ball.SetGravityScale(1);
        ball.SetVelocity({0, 0});
    };
    Steps(60);
    // The ball still hears its own exit, once, though the other side was destroyed in the hook.
    EXPECT_EQ(Ear::Count("ball", "exit"), 1);
    EXPECT_NEAR(ball.Position().y, -15, 0.5);
}

TEST_F(ContactTest, WhatSwitchesItselfOffIsTouchedOnce) {
    SceneObject& crate = Box("crate", {40, 0}, {20, 100}, true);
    // The first enter switches the crate off, so the other balls that arrive in the same step must
    // not reach it any more, and it hears no exit either.
    crate.Get<Ear>()->Answer = [&](std::string_view, Collider&) { crate.SetActive(false); };
    std::vector<Rigidbody*> balls;
    for (float y : {-20.f, 0.f, 20.f}) balls.push_back(&Ball("ball", {20, y}));
    for (Rigidbody* ball : balls) ball->SetVelocity({600, 0});
    Steps(5);
    EXPECT_EQ(Ear::Count("crate", "enter"), 1);
    EXPECT_EQ(Ear::Count("crate", "exit"), 0);
    // Only who was told of the begin is told of the end.
    EXPECT_EQ(Ear::Count("ball", "exit"), Ear::Count("ball", "enter"));
}

TEST_F(ContactTest, RemovalEndsPairsOnTheLivingSideAlsoWhileTimeStands) {
    SceneObject& zone = Box("zone", {0, 0}, {50, 50}, true);
    Rigidbody& ball = Ball("ball", {0, 0});
    ball.SetGravityScale(0);
    Steps(2);
    // With time standing still no physics step comes, but the end of a removed pair has to be
    // delivered all the same.
    Time::SetScale(0);
    std::string name;
    zone.Get<Ear>()->Answer = [&](std::string_view, Collider& other) { name = other.Node().Name(); };
    Ref<SceneObject> gone = &ball.Node();
    Destroy(&ball.Node());
    // Destroying delivers nothing at once; the exit comes with the next frame.
    EXPECT_EQ(Ear::Count("zone", "exit"), 0);
    Steps(1);
    EXPECT_EQ(Ear::Count("zone", "exit"), 1);
    EXPECT_TRUE(Ear::All().back().ByRemoval);
    // The hook can still read the name of the removed object, while the reference to it is empty
    // afterwards.
    EXPECT_EQ(name, "ball");
    EXPECT_FALSE(gone);
    EXPECT_EQ(Ear::Count("ball", "exit"), 0);
}

TEST_F(ContactTest, ABodyHearsTheEndWhenAColliderBelowItGoes) {
    Box("zone", {0, 0}, {50, 50}, true);
    SceneObject& body =
        Object("body", {0, 0}, [](SceneObject& object) { object.Add<Rigidbody>()->SetGravityScale(0); });
    SceneObject& limb = Object("limb", {0, 0}, [](SceneObject& object) { object.Add<CircleCollider>(); }, &body);
    Steps(2);
    limb.SetActive(false);
    Steps(1);
    // The collider sits on the child, but the events go to the body above it too. The body hears
    // the end, whereas the limb, switched off by then, does not.
    EXPECT_EQ(Ear::Count("body", "enter"), 1);
    EXPECT_EQ(Ear::Count("body", "exit"), 1);
    EXPECT_EQ(Ear::Count("limb", "exit"), 0);
}

// The soft ball writes the places of its ring in every step.
TEST_F(ContactTest, PlacingATouchingBodyEndsNothing) {
    Box("floor", {0, -10}, {100, 20});
    Rigidbody& ball = Ball("ball", {0, 5});
    Steps(20);
    Ear::All().clear();
    for (int i = 0; i < 60; ++i) {
        // The ball moves 30 units in all and so stays on the floor, which ends at 50.
        ball.SetPosition(ball.Position() + Vector2(0.5f, 0.01f));
        Steps(1);
    }
    EXPECT_EQ(Ear::Count("ball", "stay"), 60);
    // One stay for each side in 60 steps makes 120, which leaves no room for an end or a new
    // begin.
    EXPECT_EQ(Ear::All().size(), 120u);
}

TEST_F(ContactTest, ALayerThatStillMeetsChangesNothing) {
    Box("floor", {0, -10}, {100, 20});
    Rigidbody& ball = Ball("ball", {0, 5});
    Steps(60);
    Ear::All().clear();
    ball.Node().SetLayer(Layers::Find("Hazard"));
    Steps(2);
    EXPECT_EQ(Ear::Count("ball", "stay"), 2);
    // Two stays for each side: the change of layer must not end the contact and begin it again.
    EXPECT_EQ(Ear::All().size(), 4u);

    Ear::All().clear();
    // Fire doesn't meet the floor, so both sides hear the end and the ball falls through.
    ball.Node().SetLayer(Layers::Find("Fire"));
    Steps(20);
    EXPECT_EQ(Ear::Count("ball", "end"), 1);
    EXPECT_EQ(Ear::Count("floor", "end"), 1);
    EXPECT_LT(ball.Position().y, 0);
}

TEST_F(ContactTest, TheNormalPointsToTheReceiver) {
    // Both orders of creation are tried, since the normal must not depend on which collider is the
    // older one.
    for (bool isWallFirst : {true, false}) {
        Ear::All().clear();
        SceneObject* wall = isWallFirst ? &Box("wall", {0, 0}, {20, 20}) : nullptr;
        Rigidbody& ball = Ball("ball", {20, 0});
        if (!wall) wall = &Box("wall", {0, 0}, {20, 20});
        ball.SetGravityScale(0);
        ball.SetVelocity({-300, 0});
        Steps(10);
        for (const Heard& heard : Ear::All()) {
            if (heard.What != "begin") continue;
            EXPECT_GT(heard.Points, 0);
            // The ball is to the right of the wall, so the normal is 1 for the ball and -1 for the
            // wall.
            EXPECT_NEAR(heard.Normal.x, heard.Object == "ball" ? 1 : -1, 1e-3);
        }
        EXPECT_EQ(Ear::Count("ball", "begin"), 1);
        // Both go before the next round, which builds its own pair at the same places.
        Destroy(&ball.Node());
        Destroy(wall);
    }
}

TEST_F(ContactTest, EndsComeFirstAndOlderCollidersBeforeYounger) {
    SceneObject& first = Box("first", {0, 0}, {20, 20}, true);
    SceneObject& second = Box("second", {0, 0}, {20, 20}, true);
    Box("third", {200, 0}, {20, 20}, true);
    Rigidbody& ball = Ball("ball", {0, 0});
    ball.SetGravityScale(0);
    Steps(2);
    Ear::All().clear();
    // The second box and the ball go to 200 together, so their contact lasts, while the first is
    // left behind and the third is new.
    second.SetPosition(Vector2(200, 0));
    first.SetPosition(Vector2(100, 0));
    ball.SetPosition({200, 0});
    Steps(1);
    std::string order;
    for (const Heard& heard : Ear::All())
        if (heard.Object == "ball") order += heard.What + " " + heard.Other + ", ";
    // The exit comes before the rest, and the enter of the third before the inside of the second,
    // although the second is older.
    EXPECT_EQ(order, "exit first, enter third, inside second, ");
}

TEST_F(ContactTest, QuestionsFindWhatLiesWhollyInside) {
    Ground("hill", {{0, 0}, {0, 200}, {100, 300}, {200, 200}, {200, 0}});
    SceneObject& zone = Box("zone", {500, 0}, {100, 100}, true);
    // The circle is far from every edge of the hill, so a test of the outline alone would miss it.
    EXPECT_TRUE(Physics::OverlapCircle({100, 100}, 10));
    EXPECT_FALSE(Physics::OverlapCircle({-20, 100}, 10));
    // The query has to find the zone at its new place without a step in between.
    zone.SetPosition(Vector2(-20, 100));
    EXPECT_TRUE(Physics::OverlapCircle({-20, 100}, 10));
    EXPECT_FALSE(Physics::OverlapCircle({-20, 100}, 10, LayerMask::Of({"Terrain"})));
    // The point lies in the hill as well as in the zone, which reaches from -70 to 30, and the
    // zone is the answer.
    EXPECT_EQ(Physics::ColliderAt({20, 100}), zone.Get<Collider>());
}

TEST_F(ContactTest, FindsWhereTwoShapesMeet) {
    SceneObject& surface = Box("surface", {0, 0}, {100, 20}, true);
    Rigidbody& ball = Ball("ball", {30, 14});
    Vector2 place = Physics::MeetingPoint(*surface.Get<Collider>(), *ball.Get<Collider>());
    EXPECT_NEAR(place.x, 30, 0.1);
    // The surface's top is at 10 and the ball's lowest point at 14 - 5 = 9, so the meeting point
    // lies in that thin overlap.
    EXPECT_NEAR(place.y, 9.7, 0.6);
}
