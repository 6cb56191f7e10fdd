/*
 * Keeps the track open and hidden, and adds up the straight pieces of its line as Distance
 * whenever that line is refreshed.
 */
#include "level/curves/DistanceTrack.h"

COMPONENT(DistanceTrack, Track, Distance)

void DistanceTrack::RefreshLineRenderer() {
    Track::RefreshLineRenderer();
    Curve->SetLoop(false);
    Visible = false;
    if (!PathLineRender) return;
    PathLineRender->Closed = false;
    const std::vector<Vector2>& points = PathLineRender->Points;
    Distance = 0;
    for (size_t i = 1; i < points.size(); ++i) Distance += glm::distance(points[i - 1], points[i]);
}
