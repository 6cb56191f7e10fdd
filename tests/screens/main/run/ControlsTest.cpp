// Real levels, played through the controls on the screen.
#include "level/run/Checkpoint.h"
#include "screens/main/run/UIActionButton.h"
#include "screens/main/run/UIGameOver.h"
#include "screens/main/run/UIKicksCount.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/input/InputWheel.h"
#include "simulation/powerups/TimeOrb.h"
#include "support/InLevel.h"

namespace {

// A place on the screen as input events write it.
std::string Place(Vector2 world) {
    // Gives the point as shares of the screen's width and height, so the middle becomes "0.500
    // 0.500" at any resolution.
    Vector2 share = Camera::Main()->ToScreen(world) / Input::ScreenSize();
    return fmt::format("{:.3f} {:.3f}", share.x, share.y);
}
std::string OnWheel(Vector2 direction) {
    // Expects a direction of length one and lands 55 units from the wheel's centre.
    return Place(Scenes::FindFirst<InputWheel>()->Node().Position() + direction * 55.f);
}
std::string OnThrust() { return Place(Scenes::FindFirst<UIActionButton>()->SweatPackButton->Node().Position()); }

// One way of playing. Begin presses and holds what thrusts, and Steer may then be called again and
// again with a direction of length one.
struct Hands {
    const char* Name;
    void (*Begin)();  // to thrust
    void (*Steer)(Vector2 direction);
};
void PrintTo(const Hands& hands, std::ostream* out) { *out << hands.Name; }

const Hands Keys{
    "Keys", [] { Input::Feed("key down Space"); },
    [](Vector2 to) {
        // Sets all four keys at each call, so none stays down from the last direction. For (0.95,
        // 0.31) just Right is held; for (0.8, 0.6) Right and Up are.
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

class OnControls : public InLevel, public testing::WithParamInterface<Hands> {
protected:
    // To the next orb in sight, else straight on.
    static Vector2 WayOfOrbs() {
        // Doubles as the fallback and the limit: an orb must take less effort than 700 to be
        // chosen. One at (400, 100) costs 500 and wins over one at (450, -100), which costs 550.
        // Orbs less than 30 ahead are passed by.
        Vector2 best(700, 0);
        auto effort = [](Vector2 way) { return way.x + std::abs(way.y); };
        for (const TimeOrb* orb : Scenes::FindAll<TimeOrb>()) {
            Vector2 way = orb->Node().Position() - Ball().Position();
            if (way.x > 30 && effort(way) < effort(best)) best = way;
        }
        // Steers by the difference between the wanted and the present speed, with a little lift.
        // Going straight on at (500, 0) gives (700 - 300, 40), so nearly level; a ball that climbs
        // fast is steered down.
        return Normalized(Normalized(best) * 700.f - Ball().SoftBody->Velocity() * 0.6f + Vector2(0, 40));
    }
    static bool AreResultsShown() { return UIController::Instance()->GameOverMenu->IsVisible(); }
};

}  // namespace

TEST_P(OnControls, ARaceIsWonByWhoFollowsTheOrbsAndItsResultsWaitThreeSeconds) {
    Start({{"patterns", "Doormat,Hills,Gap"}});
    // Thrust is already held when the run begins and must count from there.
    Loop::Frames(3 * Second - 10);  // just before "GO"
    GetParam().Begin();
    // Ends early when the run is over, won or lost; 70 seconds is the limit for a player who gets
    // stuck.
    for (int frame = 0; frame < 70 * Second && LevelManager::Instance()->InPlay; ++frame, Loop::Frames(1))
        if (frame % 6 == 0) GetParam().Steer(WayOfOrbs());  // ten times a second, as a person might
    ASSERT_TRUE(UIInGame::Mode()->HasSucceeded()) << "came to " << Ball().Position().x;

    double won = Time::Now();
    // Pausing must have no effect between the win and the results, nor delay them.
    Press("key", "Escape");
    EXPECT_FALSE(Hud().PauseButton->IsActive());
    Until(AreResultsShown);
    EXPECT_NEAR(Time::Now() - won, 3, 0.05);
    EXPECT_TRUE(Hud().PauseButton->IsActiveSelf());
}
INSTANTIATE_TEST_SUITE_P(With, OnControls, testing::Values(Keys, Pad, Fingers, Mouse),
                         testing::PrintToStringParamName());

// Shares the fixture but takes no parameter, so GetParam must not be called here.
TEST_F(OnControls, AKickOverAGateRevivesAndWhoTapsOnStillSeesHisDistance) {
    Start({{"patterns", "Doormat"}});
    Loop::Frames(4 * Second);
    // Short of the gate and a little above it, so that a kick can carry the dead ball across.
    Ball().SoftBody->SetPosition(Scenes::FindFirst<Checkpoint>()->Node().Position() + Vector2(-420, 60));
    Loop::Frames(1);
    Ball().Kill();
    Loop::Frames(Second);  // the first kick must wait
    ASSERT_TRUE(Ball().IsDead());
    EXPECT_EQ(Hud().KicksCount->Node().GetAllInChildren<Image>().size(), 3u);
    Press("key", "Space");
    Until([] { return !Ball().IsDead(); }, 4);
    Loop::Frames(1);
    EXPECT_EQ(Hud().KicksCount->Node().GetAllInChildren<Image>().size(), 0u);

    Until(AreResultsShown);
    // Five taps over some 1.7 seconds must not close the results. After a quiet second, a single
    // tap does.
    for (int tap = 0; tap < 5; ++tap) {
        Press("pad", "A");
        Loop::Frames(Second / 3);
    }
    ASSERT_TRUE(AreResultsShown()) << "they were meant for the run";
    Loop::Frames(Second);
    Press("pad", "A");
    Until([] { return !AreResultsShown(); }, 1);
}
