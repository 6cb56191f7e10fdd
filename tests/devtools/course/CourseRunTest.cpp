/*
 * Plays the trial course from its start by feeding input events as text, so the whole way from
 * device to ball is tested. Each Hands value turns the same two wishes, to thrust and to steer in
 * a direction, into the events of one device. WayOfOrbs chooses the direction from the orbs ahead,
 * and the first test steers by it until the run ends. The second test covers dying, reviving and
 * the ghost of the last run.
 */
#include "devtools/course/CourseRun.h"

#include "level/objects/LevelObject.h"
#include "simulation/OnCourse.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/input/InputWheel.h"

namespace {

// A place on the screen as input events write it.
std::string Place(Vector2 world) {
    // Written as a share of the screen, so the middle is 0.500 0.500 at every resolution.
    Vector2 share = Camera::Main()->ToScreen(world) / Input::ScreenSize();
    return fmt::format("{:.3f} {:.3f}", share.x, share.y);
}
std::string OnWheel(Vector2 direction) {
    return Place(Scenes::FindFirst<InputWheel>()->Node().Position() + direction * 55.f);
}
std::string OnThrust() {
    return Place(Scenes::FindFirst<InputWheel>()->Node().Parent()->Find("ThrustButton")->Position());
}

struct Hands {
    const char* Name;
    void (*Begin)();  // to thrust
    void (*Steer)(Vector2 direction);
};
// PrintToStringParamName takes the test names from here, so Name may hold only letters, digits and
// underscores.
void PrintTo(const Hands& hands, std::ostream* out) { *out << hands.Name; }

const Hands Keys{
    "Keys", [] { Input::Feed("key down Space"); },
    [](Vector2 to) {
        // Each call sets all four keys, which lets go of those from the last direction. With
        // (0.71, 0.71) Right and Up are down; with (0.95, 0.30) only Right is.
        for (auto [key, share] : {std::pair("Right", to.x), {"Left", -to.x}, {"Up", to.y}, {"Down", -to.y}})
            Input::Feed(fmt::format("key {} {}", share > 0.38f ? "down" : "up", key));
    }};
const Hands Pad{"Pad", [] { Input::Feed("pad down A"); },
                [](Vector2 to) {
                    Input::Feed(fmt::format("pad axis LeftX {:.2f}", to.x));
                    Input::Feed(fmt::format("pad axis LeftY {:.2f}", to.y));
                }};
const Hands Fingers{"Fingers",
                    [] { Input::Feed("touch 0 down " + OnWheel({1, 0})), Input::Feed("touch 1 down " + OnThrust()); },
                    [](Vector2 to) { Input::Feed("touch 0 move " + OnWheel(to)); }};
const Hands Mouse{
    "Mouse",
    [] { Input::Feed("mouse down Left " + OnWheel({1, 0})), Input::Feed("mouse down Right " + OnWheel({1, 0})); },
    [](Vector2 to) { Input::Feed("mouse move " + OnWheel(to)); }};

class TrialCourse : public OnCourse, public testing::WithParamInterface<Hands> {
protected:
    void SetUp() override {
        OnCourse::SetUp();
        Loop::Frames(3 * Second - 8);  // just before "GO"
        Run = Scenes::FindFirst<CourseRun>();
    }

    // As the first sign says: to the next orb or power-up in sight, else straight on.
    Vector2 WayOfOrbs() const {
        // The starting value doubles as the limit of sight: an object whose effort is 700 or more
        // is not chosen.
        Vector2 best(700, 0), ball = Run->Ball->Position();
        auto effort = [](Vector2 way) { return way.x + std::abs(way.y); };
        for (LevelObject* object : Run->Course->GetAllInChildren<LevelObject>()) {
            Vector2 way = object->Node().Position() - ball;
            bool isWanted = object->LevelObjectType == LevelObjectType::Powerup && way.x > 30;
            if (isWanted && effort(way) < effort(best)) best = way;
        }
        // Part of the velocity is taken off to damp the flight. With the way straight ahead and a
        // velocity of (500, 200), this gives (400, -80), so the ball is steered down against its
        // climb.
        return Normalized(Normalized(best) * 700.f - Run->Ball->SoftBody->Velocity() * 0.6f + Vector2(0, 40));
    }

    Ref<CourseRun> Run;
};

}  // namespace

TEST_P(TrialCourse, IsFinishedByWhoFollowsTheOrbs) {
    GetParam().Begin();
    for (int frame = 0; frame < 70 * Second && !Run->HasEnded() && !Run->Ball->IsDead(); frame += 6) {
        GetParam().Steer(WayOfOrbs());  // ten times a second, as a person might
        Loop::Frames(6);
    }
    EXPECT_TRUE(CourseMode::Current()->HasSucceeded()) << "came to " << Run->Ball->Position().x;
}
INSTANTIATE_TEST_SUITE_P(With, TrialCourse, testing::Values(Keys, Pad, Fingers, Mouse),
                         testing::PrintToStringParamName());

// Runs once and without a parameter, so GetParam must not be called here.
TEST_F(TrialCourse, AKickOverACheckpointRevivesAndTheNextRunRacesThisOne) {
    Loop::Frames(Second);
    Run->Ball->SoftBody->SetPosition(Run->Course->Find("Checkpoint1")->Position() + Vector2(-520, 260));
    Loop::Frames(1);
    Run->Ball->Kill();
    Loop::Frames(Second);  // the first kick must wait
    ASSERT_TRUE(Run->Ball->IsDead());
    Input::Feed("key down Space");
    Input::Feed("key up Space");
    Loop::Frames(4 * Second);
    EXPECT_FALSE(Run->Ball->IsDead());

    // Without another key, this second death has to end the run within 15 seconds.
    Run->Ball->Kill();
    for (int i = 0; i < 15 && !Run->HasEnded(); ++i) Loop::Frames(Second);
    ASSERT_TRUE(Run->HasEnded());
    EXPECT_FALSE(CourseMode::Current()->HasSucceeded());

    Input::Feed("key down Return");
    Loop::Frames(8 * Second);
    EXPECT_FALSE(Run);
    auto balls = Scenes::FindAll<Vazi>();
    // The new ball has had no steering and waits near the start; the other one is the ghost.
    ASSERT_EQ(balls.size(), 2u);
    EXPECT_LT(balls[0]->Position().x, 100);
    EXPECT_GT(balls[1]->Position().x, 4500);  // as the last run: the first ghost needs longer
}
