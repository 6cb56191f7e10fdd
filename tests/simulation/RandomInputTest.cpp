// A level in the hands of somebody who presses anything. A minute of it, or as many as are asked for:
//   VAZI_RANDOM_MINUTES=10 build-sanitized/tests --gtest_filter='InLevel.*'
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/powerups/TimeOrb.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "support/InLevel.h"

namespace {

// Mostly to the right.
class RandomHands {
public:
    // Meant to be called once a frame. One call in twelve does something, the others leave all
    // keys as they are.
    void Act() {
        if (_random.Next(12) != 0) return;
        // Four times in five the stick points between -35 and 60 degrees, otherwise anywhere.
        Vector2 stick = Rotated({1, 0}, _random.Next(5) ? _random.Range(-35, 60) : _random.Range(0, 360));
        const char* key = std::array{"Left", "Right", "Up", "Down"}[size_t(_random.Next(4))];
        // Drawn even if the chosen case has no use for it, so every action takes the same count of
        // random numbers.
        Vector2 place(_random.Range(0, 1), _random.Range(0, 0.4f));
        switch (_random.Next(8)) {
            case 0: return Grip(fmt::format("key down {}", key), fmt::format("key up {}", key));
            case 1: return Grip(fmt::format("mouse down Left {} {}", place.x, place.y), "mouse up Left 0 0");
            case 2: return Grip(fmt::format("touch 1 down {} {}", place.x, place.y), "touch 1 up 0 0");
            case 3: return Input::Feed("key up Space");
            case 4:
            case 5: return Input::Feed("key down Space");
            default:
                Grip(fmt::format("pad axis LeftX {}", stick.x), "pad axis LeftX 0");
                Input::Feed(fmt::format("pad axis LeftY {}", stick.y));
                Input::Feed("key down Space");
        }
    }

private:
    // Lets go of the last grip before it takes the next, so two directions, or mouse and touch,
    // are not held together. Space is fed apart from this and can stay down through many grips.
    void Grip(const std::string& press, std::string release) {
        if (!_release.empty()) Input::Feed(_release);
        Input::Feed(press);
        _release = std::move(release);
    }
    // The fixed seed makes the hands repeat the same sequence in each run of the test.
    SeededRandom _random{1};
    std::string _release;  // ends the present grip
};

// He would never come far by himself. Where an orb lies there is room for the ball.
void PutAnywhere(Vazi& ball) {
    std::vector<TimeOrb*> orbs = Scenes::FindAll<TimeOrb>();
    // With no orb in the scene at() throws, which fails the test instead of leaving the ball where
    // it was.
    ball.SoftBody->SetPosition(orbs.at(size_t(Random::Range(0, int(orbs.size()))))->Node().Position());
}

// Looks only at the middle point of each body. Resting on the ground or pressing a little into it
// does not count, a middle inside a terrain collider does.
bool HasPartInGround(const SceneObject& object) {
    return std::ranges::any_of(object.GetAllInChildren<Rigidbody>(), [](const Rigidbody* body) {
        return Physics::ColliderAt(body->Position(), LayerMask::Of({"Terrain"})) != nullptr;
    });
}

// The highest counts seen so far. Inactive objects are included, so pools that keep growing show
// up as well.
struct Counts {
    size_t Components = 0, Bodies = 0;

    void RaiseToPresent() {
        Components = std::max(Components, Scenes::FindAll<Component>(Inactive::Include).size());
        Bodies = std::max(Bodies, Scenes::FindAll<Rigidbody>(Inactive::Include).size());
    }
};

}  // namespace

// Plays run after run with random hands and checks each frame in play for finite numbers and for
// parts stuck in the ground. At the end it compares the object counts of both halves, which would
// drift apart if runs left things behind.
TEST_F(InLevel, TakesRandomInput) {
    Start();
    const char* minutes = std::getenv("VAZI_RANDOM_MINUTES");
    const int frames = (minutes ? std::stoi(minutes) : 1) * 60 * Second;
    // The physics world warns of numbers that are not finite.
    int listener =
        Log::Listen([](const LogEntry& entry) { EXPECT_EQ(entry.Type, LogType::Information) << entry.Message; });

    RandomHands hands;
    Counts most[2];  // in each half of the time
    Vazi* ball = &Ball();
    Ref<BaseMode> run;
    int runs = 0, framesOfRun = 0, framesInGround = 0;
    float farthest = 0;
    for (int frame = 0; frame < frames && !HasFailure(); ++frame) {
        hands.Act();
        // A run that lasts too long is ended here, so that restarts are tested too.
        if (++framesOfRun == 100 * Second) Ball().Kill();
        // Once the run is over, Return goes down on odd frames and up on even ones, so each press
        // is a new one.
        Input::Feed(Vazi::IsRunOver() && frame % 2 ? "key down Return" : "key up Return");
        Loop::Frames(1);
        if (!LevelManager::Instance()->InPlay) continue;
        // An empty reference means that the mode of the last run is gone, and the frames are
        // counted afresh from here.
        if (!run) run = UIInGame::Mode(), framesOfRun = 0, ++runs;
        if (framesOfRun == 5 * Second) PutAnywhere(*ball);

        Vector2 place = ball->Position();
        farthest = std::max(farthest, place.x);
        EXPECT_TRUE(std::isfinite(glm::length(place) + glm::length(ball->SoftBody->Velocity()))) << frame;
        bool isInGround =
            HasPartInGround(ball->Node()) || (ball->LastRagdoll && HasPartInGround(ball->LastRagdoll->Node()));
        // Counts frames in a row: one frame with all parts free sets it back to 0. Frames at
        // another time scale add nothing but do not reset it.
        framesInGround = isInGround ? framesInGround + (Time::Scale() == 1) : 0;
        EXPECT_LT(framesInGround, Second) << "frame " << frame << " at " << place.x << ", " << place.y;
        // The comparison serves as index: 0 in the first half of the time, 1 in the second.
        if (frame % Second == 0) most[frame >= frames / 2].RaiseToPresent();
    }
    // Places that PutAnywhere chose count as well.
    EXPECT_GT(farthest, 2000);
    double growth = frames >= 300 * Second ? 1.25 : 2;  // in a short time the fuller patterns may come late
    EXPECT_LT(most[1].Components, most[0].Components * growth);
    EXPECT_LT(most[1].Bodies, most[0].Bodies * growth);
    if (minutes)
        fmt::print("{} runs, up to {:.0f}; components {} then {}, bodies {} then {}\n", runs, farthest,
                   most[0].Components, most[1].Components, most[0].Bodies, most[1].Bodies);

    // The listener would otherwise go on failing later tests for their own warnings.
    Log::StopListening(listener);
}
