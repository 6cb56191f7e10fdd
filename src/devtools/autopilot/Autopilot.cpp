/*
 * Plays a run by feeding input events, with the faults of a chosen Pilot. In each frame of play it
 * follows the line of the current pattern, notes progress, stores what is to be seen and gets back
 * an older sight, from which Aim finds a direction. That goes to the stick, for key players by way
 * of a simulated wheel, and the thrust button is pressed or released. Outside play it lets go of
 * everything. NoteProgress must run before See, because _seen is 0 only until See has counted the
 * first frame of a run.
 */
#include "devtools/autopilot/Autopilot.h"

#include <algorithm>

#include "engine/input/InputBindings.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(Autopilot, Component)

namespace {
// The nearest direction in which neither ground nor a danger lies right ahead.
Vector2 PastObstacles(Vector2 ball, Vector2 wanted) {
    constexpr float Clearance = 22;
    LayerMask obstacles = LayerMask::Of({"Terrain", "Hazard"});
    // Tries the wanted direction first, then ever wider turns to either side. The circles of
    // radius 22 at 50 and 90 together cover the way from 28 to 112. If all nine are blocked, the
    // wanted direction stands.
    for (float turn : {0.f, 30.f, -30.f, 60.f, -60.f, 90.f, -90.f, 120.f, -120.f}) {
        Vector2 direction = Rotated(Normalized(wanted), turn);
        auto isBlocked = [&](float way) {
            return Physics::OverlapCircle(ball + direction * way, Clearance, obstacles);
        };
        if (!isBlocked(50) && !isBlocked(90)) return direction;
    }
    return wanted;
}
}  // namespace

std::span<const Pilot> Pilot::All() {
    static constexpr Pilot pilots[] = {
        {.Name = "good", .LateBy = 0.1f, .AimError = 3, .Oversteer = 0.5f},
        {.Name = "fair", .LateBy = 0.2f, .AimError = 10},
        {.Name = "keys", .LateBy = 0.2f, .AimError = 10, .UsesKeys = true},
        {.Name = "poor", .LateBy = 0.35f, .AimError = 22, .ThrustShare = 0.75f},
        {.Name = "blind", .IsBlind = true},
    };
    return pilots;
}

// Null for a name that no pilot has.
const Pilot* Pilot::Find(std::string_view name) {
    auto found = std::ranges::find(All(), name, &Pilot::Name);
    return found == All().end() ? nullptr : &*found;
}

Autopilot& Autopilot::Engage(const Pilot& pilot, int seed) {
    if (Autopilot* earlier = Scenes::FindFirst<Autopilot>()) Destroy(&earlier->Node());
    SceneObject* object = SceneObject::Create("Autopilot");
    Scenes::SurviveLoads(object);
    Autopilot& autopilot = *object->Add<Autopilot>();
    // Kept as a pointer, so the pilot must outlive the autopilot; those from Pilot::All do.
    autopilot._pilot = &pilot;
    autopilot._random = SeededRandom(uint64_t(seed));
    return autopilot;
}

void Autopilot::OnFrame() {
    const LevelManager* levels = LevelManager::Instance();
    if (!levels || !levels->InPlay || levels->IsReplayMode()) {
        return LetGo();
    }
    const Level& level = *levels->CurrentLevel;
    if (!level.PatternGenerator->Current()) return;  // deleted in the inspector
    _line.Follow(*level.PatternGenerator->Current());
    NoteProgress(level.VaziDistanceDone());
    Sight sight = See(*level.Vazi);
    ChangeMood();

    constexpr float KickAngle = 25;  // above the line, for she falls
    const LunsaRagdoll* ragdoll = level.Vazi->LastRagdoll;
    Vector2 direction = Rotated(Aim(sight), ragdoll ? KickAngle : 0);
    Steer(_pilot->UsesKeys ? TurnByKeys(direction) : direction);
    // A kick needs a fresh press, so the button is released in the frame after each one. On the
    // ball, thrust is held for as long as the mood wants it.
    Press(ragdoll ? ragdoll->CanKick() && !_isPressed : _wantsThrust && !sight.IsHeld);
}

void Autopilot::LetGo() {
    // Resetting _seen centres the stick once, not in each idle frame, and makes the next run start
    // without old sights.
    if (std::exchange(_seen, 0)) Steer({0, 0});
    Press(false);
}

void Autopilot::NoteProgress(float distance) {
    // Slow progress adds up, as _farthest moves only with a gain: at 0.4 a frame, the third frame
    // reaches 1.2 and counts.
    bool hasGained = _seen == 0 || distance > _farthest + 1;
    _stalledFor = hasGained ? 0 : _stalledFor + Time::Delta();
    if (hasGained) _farthest = distance;
}

// Notes this frame, and gives the one that the pilot has just taken in.
Autopilot::Sight Autopilot::See(const Vazi& ball) {
    const LunsaRagdoll* ragdoll = ball.LastRagdoll;
    _sights[_seen % _sights.size()] = {ragdoll ? ragdoll->Node().Position() : ball.Position(),
                                       ragdoll ? ragdoll->BodyTorso->Velocity() : ball.SoftBody->Velocity(),
                                       ball.IsPaused()};
    // Counts in frames at 60 a second: 0.2 seconds are 12 frames. Early in a run there are fewer
    // sights to go back to, and the ring of 32 allows 31 at most.
    size_t late = std::min({size_t(std::lround(_pilot->LateBy * 60)), _seen, _sights.size() - 1});
    return _sights[(_seen++ - late) % _sights.size()];
}

// A mistake lasts a moment.
void Autopilot::ChangeMood() {
    constexpr float MoodSeconds = 0.25f;
    _moodLeft -= Time::Delta();
    if (_moodLeft > 0) return;
    _moodLeft = MoodSeconds;
    double sum = _random.Next() + _random.Next() + _random.Next();  // nearly normal: 1.5, give or take 0.5
    // Doubling turns the spread of 0.5 into 1, so AimError is the standard deviation in degrees.
    // The sum ends at 0 and 3, which limits the error to three times AimError.
    _error = float(2 * (sum - 1.5)) * _pilot->AimError;
    _wantsThrust = _random.Next() < _pilot->ThrustShare;
}

Vector2 Autopilot::Aim(const Sight& sight) const {
    constexpr float SecondsAhead = 0.3f, LeastAhead = 150, MostOversteer = 45, LeastSpeed = 100;
    constexpr float Patience = 0.4f;  // seconds without getting on, until he looks for what is in the way
    if (_pilot->IsBlind) return {1, 0};
    float speed = glm::length(sight.Velocity);
    // The sight is LateBy old, so that time is added to the look ahead. At speed 1000 and 0.2 late
    // this gives 500; at speed 200 it would be 100 and is raised to 150.
    float ahead = std::max(speed * (SecondsAhead + _pilot->LateBy), LeastAhead);
    Vector2 wanted = _line.PointAhead(sight.Position, ahead) - sight.Position;
    if (_stalledFor > Patience) wanted = PastObstacles(sight.Position, wanted);

    // A slow ball has no telling direction of travel, so its drift counts as none. With Oversteer
    // 0.5, a drift of 40 degrees turns the aim 20 further.
    float drift = speed > LeastSpeed ? SignedAngle(sight.Velocity, wanted) : 0;
    float oversteer = std::clamp(drift * _pilot->Oversteer, -MostOversteer, MostOversteer);
    return Rotated(Normalized(wanted), oversteer + _error);
}

void Autopilot::Steer(Vector2 direction) {
    auto push = [](std::string_view name, float value) {
        // Goes through the first pad axis bound to each action, so changed bindings are respected.
        const PadAxis stick = InputBindings::Get().Axes.at(name).Pad.at(0);
        Input::Feed({.What = InputEvent::Kind::PadAxis, .Code = int(stick), .Value = value});
    };
    push("SteerHorizontal", direction.x);
    push("SteerVertical", direction.y);
}

// He holds the arrows that turn the wheel his way, and lets go when it is nearly there.
Vector2 Autopilot::TurnByKeys(Vector2 direction) {
    constexpr float LeastPress = 0.06f, NearEnough = 8;  // seconds, degrees
    _sinceArrows += Time::Delta();
    if (_sinceArrows > LeastPress) {
        float turn = SignedAngle(_wheel, direction), eighths = SignedAngle({1, 0}, direction) / 45;
        // Picks the eighth at or beyond the target, so that the wheel can reach it. From 0 to 60
        // degrees, 60 / 45 = 1.33 is rounded up to 2, and he holds 90; coming from 90 it is
        // rounded down to 1, and he holds 45.
        Vector2 beyond = Rotated({1, 0}, 45 * (turn > 0 ? std::ceil(eighths) : std::floor(eighths)));
        Vector2 arrows = std::abs(turn) > NearEnough ? beyond : Vector2(0, 0);
        // Only a change restarts the clock, so arrows are held, or left alone, for at least
        // LeastPress.
        if (std::exchange(_arrows, arrows) != arrows) _sinceArrows = 0;
    }
    if (_arrows == Vector2(0, 0))
        _keyTurn.Stop();
    else
        _wheel = _keyTurn.Advance(_wheel, _arrows, Time::Delta());
    return _wheel;
}

void Autopilot::Press(bool isPressed) {
    // Sends an event only when the state changes, so it may be called in each frame.
    if (std::exchange(_isPressed, isPressed) == isPressed) return;
    using enum InputEvent::Kind;
    const InputBindings::Button& thrust = InputBindings::Get().Buttons.at("Thrust");
    if (thrust.Keys.empty())
        Input::Feed({isPressed ? PadDown : PadUp, int(thrust.Pad.at(0))});
    else
        Input::Feed({isPressed ? KeyDown : KeyUp, int(thrust.Keys[0])});
}
