/*
 * Checks that polygon ground made of several pieces acts as one surface, and that odd outlines are
 * either solid or ignored. Balls and a soft ball slide, rest or fall on it, while the log of the
 * ears tells how often a contact began or ended. That log runs on through a whole test unless it
 * is cleared, so some counts below add up over the rounds.
 */
#include "engine/physics/PhysicsScene.h"
#include "engine/physics/SoftBall.h"

using namespace engine;

namespace {

class GroundTest : public PhysicsTest {
protected:
    // The slope is cos(x / 160) / 10, at most a tenth, and one wave is 2 * Pi * 160, about 1005
    // long.
    static float Height(float x) { return 16 * std::sin(x / 160); }

    // Waves from 0 to `end`, one collider from each valley to the next.
    static void Waves(float end) {
        // The sine is lowest at three quarters of a wave, here at x of about 754.
        constexpr float valley = 1.5f * Pi * 160;
        std::vector<Vector2> piece;
        int count = 0;
        auto close = [&](float x) {
            piece.insert(piece.end(), {{x, Height(x)}, {x, -100}, {piece.front().x, -100}});
            // Hands the finished outline over and starts the next one with the same point, so
            // neighbours share their corner exactly and leave no gap.
            Ground("wave" + std::to_string(count++), std::exchange(piece, {{x, Height(x)}}));
        };
        for (float x = 0, next = valley; x <= end; x += 10) {
            // The valley lies between two samples: at x = 760 the piece is closed at 754 first,
            // and 760 then belongs to the next one.
            if (x > next) close(next), next += 2 * Pi * 160;
            piece.push_back({x, Height(x)});
        }
        close(end);
    }
};

}  // namespace

TEST_F(GroundTest, LetsABodySlideOverAllItsPieces) {
    Waves(4000);
    Rigidbody& ball = Ball("ball", {50, Height(50) + 5.3f});
    ball.SetMaterial(std::make_shared<PhysicsMaterial>(0.f, 0.f));
    ball.SetCanSleep(false);
    Steps(2);
    Vector2 slope = Normalized({1, std::cos(50 / 160.f) / 10});
    ball.SetVelocity(slope * 150.f);
    // Energy for each unit of mass: half the speed squared plus gravity, 300, times height. With
    // no friction it should stay nearly the same, so a knock at a joint between pieces shows up as
    // a loss.
    auto energy = [&] { return glm::dot(ball.Velocity(), ball.Velocity()) / 2 + 300 * ball.Position().y; };
    // Measured against the deepest valley, where all of it is speed.
    float lowest = 300 * (-16 + 5), start = energy() - lowest;
    for (int i = 0; i < 60 * 60 && ball.Position().x < 3050; ++i) Steps(1);
    EXPECT_GE(ball.Position().x, 3050);
    EXPECT_GE(energy() - lowest, 0.95f * start);
    EXPECT_LE(energy() - lowest, 1.01f * start);
    // The pieces meet at about 754, 1759 and 2765, so at 3050 the ball has left the first three. A
    // second begin would mean that it hopped.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(Ear::Count("wave" + std::to_string(i), "begin"), 1) << i;
        EXPECT_EQ(Ear::Count("wave" + std::to_string(i), "end"), 1) << i;
    }
}

TEST_F(GroundTest, JoinsAnewWhenAPieceComesOrGoes) {
    auto block = [](float left, float right, float top, float bottom) -> SceneObject& {
        return Ground("block", {{left, top}, {right, top}, {right, bottom}, {left, bottom}});
    };
    // Blocks in two rows, their joints shifted, and a last one that comes while the ball is on its way.
    for (float x = 0; x < 400; x += 100) block(x, x + 100, 0, -20), block(x - 50, x + 50, -20, -40);
    Rigidbody& ball = Ball("ball", {10, 5.2f});
    ball.SetMaterial(std::make_shared<PhysicsMaterial>(0.f, 0.f));
    ball.SetVelocity({150, 0});
    Steps(90);
    // After 90 steps at 150 the ball is near 235, so the block joins the row well before the ball
    // reaches 400.
    SceneObject& last = block(400, 600, 0, -40);
    Steps(120);
    EXPECT_GT(ball.Position().x, 500);
    EXPECT_NEAR(ball.Velocity().x, 150, 0.1);
    EXPECT_NEAR(ball.Position().y, 5.2, 0.2);

    // Without it the row ends in a wall.
    Destroy(&last);
    ball.SetPosition({500, -10});
    ball.SetGravityScale(0);
    ball.SetVelocity({-300, 0});
    Steps(60);
    // The face at x = 400 was hidden while the last block touched it and must stop the ball again:
    // 400 plus the radius 5 and a small gap.
    EXPECT_NEAR(ball.Position().x, 405.2, 0.2);
}

TEST_F(GroundTest, CarriesASoftBallAndLetsItOut) {
    Waves(2000);
    // The ring reaches 23 from the centre, so both balls start partly inside the ground, the
    // second with its centre 10 below the surface.
    for (float above : {6.f, -10.f}) {
        SoftBall ball({300, Height(300) + above});
        auto isAbove = [](Rigidbody* body, float by) { return body->Position().y - Height(body->Position().x) > by; };
        Steps(30);
        for (Rigidbody* body : ball.Ring) EXPECT_TRUE(isAbove(body, 4.5f));
        Steps(150);
        EXPECT_TRUE(isAbove(ball.Core, 17)) << ball.Core->Position().y;
        // Undeformed, the core would be about 23 above the ground. Its weight may press the ring
        // in, but by no more than some 6 units.
        EXPECT_FALSE(isAbove(ball.Core, 21)) << ball.Core->Position().y;
        Destroy(ball.Root);
    }
}

TEST_F(GroundTest, IsSolidEverywhereWhateverItsOutline) {
    std::vector<Vector2> hill;
    // The added 0, 1, 2 makes the outline jagged, with many inward corners.
    for (int i = 0; i < 30; ++i) hill.push_back({float(i) * 10, 60 * std::sin(float(i) * Pi / 29) + float(i % 3)});
    Ground("hill", hill);
    for (size_t i = 1; i < hill.size(); ++i) {
        Rigidbody& ball = Ball("on hill", (hill[i - 1] + hill[i]) * 0.5f + Vector2(0, 8), 2);
        ball.SetVelocity({0, -100});
        Steps(6);
        // Each round adds exactly one begin to the log, so the total equals the number of edges
        // tried so far.
        EXPECT_EQ(Ear::Count("on hill", "begin"), int(i));
        Destroy(&ball.Node());
    }

    struct {
        const char* Name;
        std::vector<Vector2> Points;
        bool HasArea;
    } cases[] = {
        {"repeated points", {{0, 0}, {0, 0}, {0, 40}, {20, 40}, {40, 40}, {40, 40}, {40, 40.05f}, {40, 0}}, true},
        {"one point", {{5, 5}}, false},
        {"nothing", {}, false},
        {"ends that coincide", {{0, 0}, {0, 40}, {40, 40}, {40, 0}, {0, 0}}, true},
        {"corner without area", {{0, 0}, {0, 40}, {20, 40}, {20, 70}, {20, 40}, {40, 40}, {40, 0}}, true},
        {"a line", {{0, 40}, {20, 40}, {40, 40}}, false},
        {"an outline that crosses itself", {{0, 0}, {40, 40}, {0, 40}, {40, 0}}, false},
    };
    for (const auto& each : cases)
        for (BodyType type : {BodyType::Static, BodyType::Kinematic, BodyType::Dynamic}) {
            SCOPED_TRACE(each.Name);
            SceneObject& block = Ground("block", each.Points, {1000, 0});
            // Forgets the round before, so that the count below speaks of this outline and body
            // type alone.
            Ear::All().clear();
            // A static block goes without a body. The other two get one after their collider is
            // already active, and no gravity, so that they stay under the falling ball.
            if (type != BodyType::Static)
                block.Add<Rigidbody>([&](Rigidbody& body) { body.SetType(type), body.SetGravityScale(0); });
            Rigidbody& ball = Ball("ball", {1010, 60});
            Steps(60);
            EXPECT_EQ(Ear::Count("ball", "begin") > 0, each.HasArea);
            Destroy(&ball.Node());
            Destroy(&block);
        }
}
