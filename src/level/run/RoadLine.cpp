#include "level/run/RoadLine.h"

#include "level/run/LevelPatternGenerator.h"

void RoadLine::Clear() {
    _marks.clear();
    _newest = nullptr;
}

void RoadLine::Extend(const LevelPatternGenerator& road) {
    auto following = [&]() -> Pattern* {
        if (_marks.empty()) return road.First();
        return _newest && !_newest->LinkedExitPatterns.empty() ? _newest->LinkedExitPatterns.front().Get() : nullptr;
    };
    while (Pattern* next = following()) {
        if (next == road.Last() && road.IsBuilding()) return;
        Append(*next);
    }
}

// The orbs swing about the track that distances are measured on; over a pattern, both count the same.
void RoadLine::Append(Pattern& pattern) {
    _newest = &pattern;
    const std::vector<Vector2> points = pattern.FlightLine();
    if (_marks.empty()) _marks.push_back({points.front(), 0});
    const size_t first = _marks.size();
    const float start = _marks.back().Way;

    float flown = 0;
    for (Vector2 point : points) {
        flown += glm::distance(_marks.back().Position, point);
        _marks.push_back({point, flown});
    }
    const std::span<Mark> added = std::span(_marks).subspan(first);
    for (Mark& mark : added) mark.Way = start + pattern.Length * mark.Way / std::max(flown, 1.f);
}

// The middle of a short stretch, which rounds the corners where two lines meet.
Vector2 RoadLine::PointAt(float way) const {
    constexpr int SamplesEachSide = 3;
    const float spacing = std::min(12.f, way / SamplesEachSide);  // it begins exactly at the start
    Vector2 sum(0, 0);
    for (int i = -SamplesEachSide; i <= SamplesEachSide; ++i) sum += UnroundedAt(way + float(i) * spacing);
    return sum / float(2 * SamplesEachSide + 1);
}

Vector2 RoadLine::UnroundedAt(float way) const {
    if (_marks.empty()) return {0, 0};
    const auto after = std::ranges::upper_bound(_marks, way, {}, &Mark::Way);
    if (after == _marks.begin()) return _marks.front().Position;
    if (after == _marks.end()) return _marks.back().Position;
    const Mark& before = *(after - 1);
    return glm::mix(before.Position, after->Position, (way - before.Way) / (after->Way - before.Way));
}
