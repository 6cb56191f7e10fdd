#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Math.h"

// A recorded run.
namespace PlaybackData {

using engine::Vector2;

// One moment: of the ball with its rider, or of the rider alone once she has fallen off.
struct Snapshot {
    enum class SnapshotTypes : uint8_t { Normal, Ragdoll };

    SnapshotTypes SnapshotType{};
    float Time = 0;  // seconds since the recording began
    // Normal.
    Vector2 Position{0, 0};
    float LunsaAngle = 0;  // degrees
    bool ThrusterState = false;
    Vector2 Velocity{0, 0};
    // Ragdoll.
    Vector2 RagdollPosition{0, 0};
    Vector2 RagdollVelocity{0, 0};
    float RagdollAngle = 0;  // how fast she turns, in degrees per second
    int KickCountLeft = 0;

    bool operator==(const Snapshot&) const = default;
};

struct VaziPlaybackData {
    // A run that nobody flew, told as if the road were straight: x is the way along it, y the distance to the left
    // of its line, and angles count from its direction. It is bent onto whatever road it is played on.
    static constexpr int AlongRoadVersion = 2;

    int PlaybackVersion = 1;
    std::vector<Snapshot> Snapshots;  // oldest first
};

}  // namespace PlaybackData
