/*
 * Makes up a recording that covers a given distance in a given time. The run is first laid out
 * moment by moment at a speed of about 1, with gentle swaying, and then stretched along the road
 * until it passes the distance at the right second. For events, the mode decides whether the score
 * is the time or the distance.
 */
#include "services/backend/InventedRuns.h"

#include <algorithm>
#include <cmath>

#include "simulation/ghosts/VaziPlaybackDataConverter.h"

namespace host {

namespace {

using PlaybackData::Snapshot;

constexpr float Interval = 0.2f;      // seconds between two moments
constexpr float SpeedingUp = 1;       // seconds, and as many to slow down
constexpr float BeyondFinish = 1.5f;  // seconds that a racer rolls on

// Something that comes and goes, between -1 and 1.
struct Sway {
    float Period, Phase;

    // Takes two draws, period before phase, as the members are declared. Another order would turn
    // the same seed into another run.
    Sway(engine::SeededRandom& draws, float shortestPeriod)
        : Period(shortestPeriod * (1 + float(draws.Next()))), Phase(float(draws.Next())) {}
    float At(float time) const { return std::sin(2 * engine::Pi * (time / Period + Phase)); }
};

// Passes `distance` at `seconds`, and stands `rollOut` seconds later.
std::string Invent(float distance, float seconds, float rollOut, engine::SeededRandom& draws) {
    const Sway pace(draws, 5), drift(draws, 2), thrust(draws, 1.2f);
    // The number of steps is whole so that one moment falls exactly on `seconds`: 3.5 seconds give
    // 17 steps of about 0.206 instead of 0.2.
    const int moments = std::max(int(seconds / Interval), 2);
    const float step = seconds / float(moments), end = seconds + rollOut;

    // At a speed of about 1 first.
    PlaybackData::VaziPlaybackData run{.PlaybackVersion = PlaybackData::VaziPlaybackData::AlongRoadVersion};
    // Half a step of tolerance keeps rounding from dropping the last moment, at which the racer
    // stands.
    for (int i = 0; float(i) * step < end + step / 2; ++i) {
        const float time = float(i) * step;
        // Rises from 0 to 1 in the first second and falls back in the last. A run shorter than two
        // seconds never reaches 1.
        const float ease = std::clamp(std::min(time, end - time) / SpeedingUp, 0.f, 1.f);
        const float speed = ease * (1 + 0.1f * pace.At(time));
        const Snapshot before = i > 0 ? run.Snapshots.back() : Snapshot();
        // Moves on by the mean of the old and the new speed, so that position and speed agree with
        // each other.
        run.Snapshots.push_back(
            {.Time = time,
             .Position = {before.Position.x + step * (before.Velocity.x + speed) / 2, 8 * ease * drift.At(time)},
             .LunsaAngle = 20 + 12 * drift.At(time + drift.Period / 2),  // she holds the ball up
             .ThrusterState = time < seconds - SpeedingUp && thrust.At(time) > -0.6f,
             .Velocity = {speed, 0}});
    }

    // Measured at `seconds`, not at the end, as rolling out lies beyond the distance. If the first
    // layout got to 20, a distance of 3000 gives a scale of 150. The lower bound avoids a division
    // by zero.
    const float scale = distance / std::max(run.Snapshots[size_t(moments)].Position.x, 0.001f);
    for (Snapshot& moment : run.Snapshots) {
        moment.Position.x *= scale;
        moment.Velocity.x *= scale;
    }
    return VaziPlaybackDataConverter::WriteJson(run);
}

}  // namespace

std::string InventRun(double distance, double seconds, engine::SeededRandom draws) {
    return Invent(float(distance), float(seconds), 0, draws);
}

std::string InventEventRun(const Data::Event::EventData& event, double score, engine::SeededRandom draws) {
    // Rolling on for longer than slowing down takes lets a racer cross the finish at speed.
    if (event.Mode == Data::Event::Mode::Race) return Invent(event.LengthOfRace(), float(score), BeyondFinish, draws);
    return InventRun(score, event.RaceTotal, draws);
}

}  // namespace host
