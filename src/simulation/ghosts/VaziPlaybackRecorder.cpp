/*
 * Samples the ball while a run goes on and keeps only the moments that can't be worked out from
 * their neighbours. OnFrame waits for the interval and TakeSnapshot reads the ball; Score then
 * tells how well the last kept moment lies on the line from the one before it to the new one. If
 * it lies there closely enough, the new moment replaces it, so steady motion costs little. Pauses
 * are taken out of the time.
 */
#include "simulation/ghosts/VaziPlaybackRecorder.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(VaziPlaybackRecorder, Component, Interval)

using PlaybackData::Snapshot;

namespace {
constexpr float PredictedScore = 0.99f;
// Only room set aside; a longer run still fits.
constexpr size_t LongRun = 600;  // moments; five restless minutes

// Full marks within the margin, then falling evenly to 0 at the range: an error of 2 in a range of
// 10 gives 0.8. The larger of range and margin is the divisor, so a range of 0 does no harm.
float Closeness(float error, float range, float margin) {
    return error <= margin ? 1 : std::max(1 - error / std::max(range, margin), 0.f);
}
// The error is measured against the distance between the outer two, so a fast stretch may stray
// further than a slow one.
float Closeness(Vector2 previous, Vector2 middle, Vector2 next, float ratio, float margin) {
    return Closeness(glm::length(glm::mix(previous, next, ratio) - middle), glm::length(previous - next), margin);
}

Snapshot SnapshotOf(const Vazi& ball) {
    Snapshot snapshot;
    if (const LunsaRagdoll* ragdoll = ball.LastRagdoll) {
        snapshot.SnapshotType = Snapshot::SnapshotTypes::Ragdoll;
        snapshot.RagdollPosition = ragdoll->Node().Position();
        snapshot.RagdollVelocity = ragdoll->BodyTorso->Velocity();
        snapshot.RagdollAngle = ragdoll->BodyTorso->AngularVelocity();
        snapshot.KickCountLeft = ragdoll->KickCountLeft();
    } else {
        snapshot.Position = ball.Position();
        // Full turns are dropped, which keeps the angle within what its few bits can hold when it
        // is written.
        snapshot.LunsaAngle = std::fmod(ball.Lunsa->Angle(), 360.f);
        snapshot.ThrusterState = ball.CommandSweatPack;
        snapshot.Velocity = ball.SoftBody->Velocity();
    }
    return snapshot;
}
}  // namespace

void VaziPlaybackRecorder::StartRecording() {
    // A second start leaves the running recording as it is.
    if (_isRecording) return;
    _isRecording = true;
    _referenceTime = Time::LastStep();
    // A new object each time, as others may still hold the last one.
    Data = std::make_shared<PlaybackData::VaziPlaybackData>();
    Data->Snapshots.reserve(LongRun);
    // OnFrame looks at the last moment without asking whether there is one, so the first is taken
    // here.
    TakeSnapshot();
}

void VaziPlaybackRecorder::OnFrame() {
    if (!_isRecording) return;
    if (Get<Vazi>()->IsPaused()) {
        _referenceTime += Time::Delta();  // the countdown is no part of it
        return;
    }
    // Counts from the last sample, even if that one has replaced another.
    if (Time::LastStep() - _referenceTime - double(Data->Snapshots.back().Time) > double(Interval)) TakeSnapshot();
}

void VaziPlaybackRecorder::TakeSnapshot() {
    Snapshot next = SnapshotOf(*Get<Vazi>());
    next.Time = float(Time::LastStep() - _referenceTime);
    std::vector<Snapshot>& all = Data->Snapshots;
    // Needs two earlier moments, so the first is never replaced and the recording keeps its
    // beginning.
    if (all.size() >= 2 && Score(all[all.size() - 2], all.back(), next) >= PredictedScore)
        all.back() = next;
    else
        all.push_back(next);
}

float VaziPlaybackRecorder::Score(const Snapshot& previous, const Snapshot& middle, const Snapshot& next) {
    // A fall, a recovery or a kick can't be worked out from the neighbours, so a moment at such a
    // change is kept.
    for (const Snapshot* other : {&previous, &next})
        if (other->SnapshotType != middle.SnapshotType || other->KickCountLeft != middle.KickCountLeft) return 0;
    bool isRagdoll = middle.SnapshotType == Snapshot::SnapshotTypes::Ragdoll;
    auto position = isRagdoll ? &Snapshot::RagdollPosition : &Snapshot::Position;
    auto velocity = isRagdoll ? &Snapshot::RagdollVelocity : &Snapshot::Velocity;
    float ratio = (middle.Time - previous.Time) / (next.Time - previous.Time);
    // Angles are compared without regard to full turns: between 359 and 1 the middle is taken as
    // 180, so a moment at 0 scores low and is kept. For a ragdoll these angles are all 0, and its
    // turning speed isn't scored.
    float angleError = std::abs(glm::mix(previous.LunsaAngle, next.LunsaAngle, ratio) - middle.LunsaAngle);
    // The weights add up to 1, so little may go wrong: a closeness of 0.9 in position alone gives
    // 0.94, below the 0.99 needed, and the moment is kept.
    return 0.6f * Closeness(previous.*position, middle.*position, next.*position, ratio, 0.1f) +
           0.1f * Closeness(previous.*velocity, middle.*velocity, next.*velocity, ratio, 10) +
           0.3f * Closeness(angleError, 360, 0.1f);
}
