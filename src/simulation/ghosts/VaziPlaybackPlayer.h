#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/ghosts/PlaybackData.h"
#include "level/run/RoadLine.h"

class Vazi;

// Drives its ball by a recording: a ghost beside the player, or the player's own ball.
class VaziPlaybackPlayer : public Component {
public:
    std::shared_ptr<const PlaybackData::VaziPlaybackData> Data;

    void StartPlayback();  // nothing without a recording
    void StopPlayback();
    bool IsPlaying() const { return _isPlaying; }
    bool IsGhost() const { return _isGhost; }
    void SetGhost(bool isGhost);

    // The shorter way round, within the full turns of the first angle.
    static float InterpolateAnglesDegree(float angle1, float angle2, float ratio);

    void OnWake() override { SetGhost(false); }
    void OnPhysicsStep() override;

private:
    using Snapshot = PlaybackData::Snapshot;

    void Apply(const Snapshot& from, const Snapshot& to, float ratio);
    Snapshot BendOntoRoad(Snapshot straight);
    void ApplyBall(const Snapshot& moment);
    void ApplyRagdoll(const Snapshot& from, const Snapshot& to, float ratio);
    void End();

    bool _isPlaying = false, _isGhost = false;
    double _referenceTime = 0;  // the game time at which the recording begins
    size_t _index = 0;          // of the moment that was last passed
    RoadLine _road;             // for a run that is told along it
};
