#include "devtools/testbench/RoundedLine.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float LongestBend = 220;  // to each side of a corner; what lies between two bends is straight
constexpr int BendSteps = 48;

std::vector<Vector2> WithBends(std::span<const Vector2> corners) {
    std::vector<Vector2> line{corners.front()};
    for (size_t i = 1; i + 1 < corners.size(); ++i) {
        Vector2 corner = corners[i];
        auto towards = [&](Vector2 other) {
            return corner + Normalized(other - corner) * std::min(glm::distance(other, corner) / 2, LongestBend);
        };
        Vector2 from = towards(corners[i - 1]), to = towards(corners[i + 1]);
        for (int step = 0; step <= BendSteps; ++step) {
            float t = float(step) / BendSteps;
            line.push_back(glm::mix(glm::mix(from, corner, t), glm::mix(corner, to, t), t));
        }
    }
    line.push_back(corners.back());
    return line;
}

}  // namespace

std::vector<Vector2> RoundedLine(std::span<const Vector2> corners, float spacing) {
    if (corners.size() < 2) return {corners.begin(), corners.end()};
    std::vector<Vector2> line = WithBends(corners);
    std::vector<float> way{0};
    for (size_t i = 1; i < line.size(); ++i) way.push_back(way.back() + glm::distance(line[i - 1], line[i]));

    int count = std::max(1, int(std::lround(way.back() / spacing)));
    std::vector<Vector2> points;
    for (int i = 0; i < count; ++i) {
        float at = way.back() * float(i) / float(count);
        size_t next = size_t(std::upper_bound(way.begin(), way.end(), at) - way.begin());
        if (next == way.size()) break;  // a line without length
        points.push_back(glm::mix(line[next - 1], line[next], (at - way[next - 1]) / (way[next] - way[next - 1])));
    }
    points.push_back(line.back());
    return points;
}
