/*
 * Moves a ball along a recording by setting its position, speed and angle at each physics step,
 * between the two moments around the elapsed time. OnPhysicsStep finds that pair and Apply mixes
 * it, then passes it to the ball or to the ragdoll. Recordings told along a straight road are
 * first bent onto the current one. When the last moment has passed, End stops playback and either
 * closes the replay or removes the ball.
 */
#include "simulation/ghosts/VaziPlaybackPlayer.h"

#include "level/run/LevelManager.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/RunUi.h"
#include "level/run/Level.h"
#include "level/run/LevelPatternGenerator.h"

COMPONENT(VaziPlaybackPlayer, Component)

void VaziPlaybackPlayer::SetGhost(bool isGhost) {
    _isGhost = isGhost;
    // IsGhostReplay is changed only here, whereas IsReplay also follows the start and stop of
    // playback.
    if (Vazi* ball = Get<Vazi>()) ball->IsGhostReplay = ball->IsReplay = isGhost;
}

void VaziPlaybackPlayer::StartPlayback() {
    if (!Data || Data->Snapshots.empty()) return;
    _referenceTime = Time::LastStep();
    _isPlaying = true;
    _index = 0;
    // The line of an earlier playback may belong to another road.
    _road.Clear();
    Get<Vazi>()->IsReplay = true;
    // Puts the ball in its first place now instead of at the next step.
    if (Data->Snapshots.size() > 2) Apply(Data->Snapshots[0], Data->Snapshots[1], 0);
}

void VaziPlaybackPlayer::StopPlayback() {
    _isPlaying = false;
    Get<Vazi>()->IsReplay = false;
}

void VaziPlaybackPlayer::OnPhysicsStep() {
    if (!_isPlaying) return;
    const std::vector<Snapshot>& all = Data->Snapshots;
    if (Get<Vazi>()->IsPaused()) {
        // Moving the start along with the pause keeps the elapsed time still, so the recording
        // goes on where it stopped. The same moment as both ends holds the ball there.
        _referenceTime += double(Time::Step());
        return Apply(all[_index], all[_index], 0);
    }
    // Subtracted as doubles and only then narrowed, which keeps the fraction exact late in a long
    // session.
    float elapsed = float(Time::LastStep() - _referenceTime);
    // With moments at 0, 0.5 and 1.2 and 0.7 elapsed, the index becomes 1 and the ratio 0.2 / 0.7,
    // about 0.29. One step passes at most 100 moments; the next goes on from there.
    for (int passed = 0; passed < 100 && _index + 1 < all.size() && all[_index + 1].Time < elapsed; ++passed) ++_index;
    if (_index + 1 >= all.size()) return End();
    const Snapshot &from = all[_index], &to = all[_index + 1];
    // Clamped, as the elapsed time can lie before the first moment, or past the second one when
    // the limit above was reached.
    Apply(from, to, std::clamp((elapsed - from.Time) / (to.Time - from.Time), 0.f, 1.f));
}

void VaziPlaybackPlayer::End() {
    StopPlayback();
    LevelManager* levels = LevelManager::Instance();
    const BaseMode* mode = GameModeManager::ModeOfRun();
    if (levels && levels->IsReplayMode() && mode && !mode->IsOver()) {  // the player had given up
        RunUi::Current().ShowResults();
        return levels->EndGame(LevelManager::FinishReasons::Quit);
    }
    Get<Vazi>()->Disappear();
    // Has to come last: for a ghost this destroys the very ball that this component sits on.
    if (GhostManager* ghosts = GhostManager::Instance()) ghosts->ClearGhost();
}

void VaziPlaybackPlayer::Apply(const Snapshot& from, const Snapshot& to, float ratio) {
    // There is nothing halfway between a ball and a ragdoll. The ball is left to itself until the
    // next moment has passed, when both ends are of the new kind.
    if (from.SnapshotType != to.SnapshotType) return;
    if (from.SnapshotType == Snapshot::SnapshotTypes::Ragdoll) return ApplyRagdoll(from, to, ratio);
    // A flag can't be mixed, so the thruster keeps the state of the earlier moment.
    const Snapshot moment{.Position = glm::mix(from.Position, to.Position, ratio),
                          .LunsaAngle = InterpolateAnglesDegree(from.LunsaAngle, to.LunsaAngle, ratio),
                          .ThrusterState = from.ThrusterState,
                          .Velocity = glm::mix(from.Velocity, to.Velocity, ratio)};
    const bool isAlongRoad = Data->PlaybackVersion == PlaybackData::VaziPlaybackData::AlongRoadVersion;
    ApplyBall(isAlongRoad ? BendOntoRoad(moment) : moment);
}

PlaybackData::Snapshot VaziPlaybackPlayer::BendOntoRoad(Snapshot straight) {
    constexpr float LookAhead = 40;
    const Level* level = Level::Instance();
    if (!level || !level->PatternGenerator) return straight;
    _road.Extend(*level->PatternGenerator);

    const float way = straight.Position.x;
    const Vector2 onLine = _road.PointAt(way);
    // Measured from 40 behind to 40 ahead, so that a short kink in the road doesn't jerk the ball
    // round.
    const float heading = SignedAngle({1, 0}, _road.PointAt(way + LookAhead) - _road.PointAt(way - LookAhead));
    // On a road that heads 90 degrees, a place 3 to the left lies at {-3, 0} from the line, a
    // speed of {50, 0} becomes {0, 50} and an angle of 10 becomes 100.
    return {.Position = onLine + Rotated({0, straight.Position.y}, heading),
            .LunsaAngle = straight.LunsaAngle + heading,
            .ThrusterState = straight.ThrusterState,
            .Velocity = Rotated(straight.Velocity, heading)};
}

void VaziPlaybackPlayer::ApplyBall(const Snapshot& moment) {
    Vazi& ball = *Get<Vazi>();
    // The recording is back to a normal moment, so the fall is undone first.
    if (ball.LastRagdoll) ball.Recover();
    // At x = 10 with a speed of 5 and a step of 0.02 the ball is put at 9.9, and the step brings
    // it to 10.
    ball.SoftBody->GlideTo(moment.Position - moment.Velocity * Time::Step());  // the step moves it on
    ball.SoftBody->SetVelocity(moment.Velocity);
    ball.Lunsa->SetAngle(moment.LunsaAngle);
    ball.CommandSweatPack = moment.ThrusterState;
}

void VaziPlaybackPlayer::ApplyRagdoll(const Snapshot& from, const Snapshot& to, float ratio) {
    Vazi& ball = *Get<Vazi>();
    // The first ragdoll moment makes the ball lose its rider; if that yields no ragdoll, there is
    // nothing to move.
    if (!ball.LastRagdoll) ball.Kill();
    LunsaRagdoll* ragdoll = ball.LastRagdoll;
    if (!ragdoll) return;
    // A differing count means that a kick lies between the two moments. Its direction isn't
    // recorded, so the way travelled stands in: from {0, 0} to {3, 3} gives 45 degrees.
    if (ragdoll->KickCountLeft() != to.KickCountLeft) {
        Vector2 way = to.RagdollPosition - from.RagdollPosition;
        ragdoll->ApplyKickEffect(glm::degrees(std::atan2(way.y, way.x)));
    }
    ragdoll->MoveTowards(glm::mix(from.RagdollPosition, to.RagdollPosition, ratio));
    ragdoll->SetVelocity(glm::mix(from.RagdollVelocity, to.RagdollVelocity, ratio));
    ragdoll->SetAngularVelocity(glm::mix(from.RagdollAngle, to.RagdollAngle, ratio));
}

float VaziPlaybackPlayer::InterpolateAnglesDegree(float angle1, float angle2, float ratio) {
    float a = std::fmod(angle1, 360.f), b = std::fmod(angle2, 360.f);
    float turns = angle1 - a;
    // From 10 to 350, b becomes -10, and the way is 20 down instead of 340 up.
    if (a < b) b -= 360;
    // From 350 to 10, a becomes -10, and halfway gives 0. From 370 to 20, a is -350 and b -340,
    // and with the full turn added back halfway gives 15.
    if (a - b > 180) a -= 360;
    return turns + glm::mix(a, b, ratio);
}
