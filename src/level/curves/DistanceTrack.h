#pragma once
#include "level/curves/Track.h"

// The way along which a pattern measures distances. Never closed, never shown in play.
class DistanceTrack : public Track {
public:
    float Distance = 0;  // of its line

    void RefreshLineRenderer() override;
};
