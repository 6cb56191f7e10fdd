#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/ghosts/PlaybackData.h"

class Vazi;

// Records the ball's run: a moment now and then, and of those only what the ones around it do not tell.
class VaziPlaybackRecorder : public Component {
public:
    float Interval = 0.5f;  // seconds between two moments, at least

    std::shared_ptr<PlaybackData::VaziPlaybackData> Data;  // the newest recording, finished or not

    void StartRecording();
    void StopRecording() { _isRecording = false; }
    bool IsRecording() const { return _isRecording; }

    // How well the moments before and after it predict the middle one; 1 at best.
    static float Score(const PlaybackData::Snapshot& previous, const PlaybackData::Snapshot& middle,
                       const PlaybackData::Snapshot& next);

    void OnFrame() override;

private:
    void TakeSnapshot();

    bool _isRecording = false;
    double _referenceTime = 0;  // the game time at which the recording begins
};
