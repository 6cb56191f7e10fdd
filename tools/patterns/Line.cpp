/*
 * Builds smooth curves from a few points and answers questions about places on them. Through turns
 * the points into cubic curves and samples these closely; from then on a line is just its straight
 * pieces and the running distance at each sample. Places are therefore given as distances from the
 * start, and what one method returns, such as Hit, can be passed to another, such as At.
 */
#include "Line.h"

namespace {
constexpr float SampleSpacing = 12;

float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

// Between two directions, and nearer to the flatter one on each axis.
Vector2 TangentBetween(Vector2 before, Vector2 after) {
    Vector2 tangent(0, 0);
    // An axis on which the direction changes sign gets 0. From (0.6, 0.8) to (0.8, -0.6) only x is
    // left, which gives the level (1, 0) of a summit.
    for (int axis : {0, 1})
        if (before[axis] * after[axis] > 0) tangent[axis] = before[axis] * after[axis] / (before[axis] + after[axis]);
    // Reached when no axis keeps its sign, as in a turn from (1, 0) to (0, 1); the sum then gives
    // the diagonal.
    if (tangent == Vector2(0, 0)) tangent = before + after;
    if (tangent == Vector2(0, 0)) Refuse("a line turns back on the spot");
    return glm::normalize(tangent);
}

std::vector<Vector2> Tangents(const std::vector<Vector2>& points, bool isClosed) {
    std::vector<Vector2> chords;
    for (size_t i = 1; i < points.size(); ++i) {
        if (glm::distance(points[i - 1], points[i]) < 20) Refuse("the points of a line are at least 20 apart");
        chords.push_back(glm::normalize(points[i] - points[i - 1]));
    }
    // Both ends of a closed line get the same tangent, so it passes its first point without a
    // corner.
    std::vector<Vector2> tangents(points.size(),
                                  isClosed ? TangentBetween(chords.back(), chords.front()) : Vector2(1, 0));
    for (size_t i = 1; i < chords.size(); ++i) tangents[i] = TangentBetween(chords[i - 1], chords[i]);
    return tangents;
}

// So long that a quarter turn becomes a quarter of an ellipse.
Vector2 Handle(Vector2 tangent, Vector2 chord) {
    return tangent * std::min(glm::length(chord) / 3, 0.553f * std::abs(glm::dot(chord, tangent)));
}

// Shares of the ways from a and from b at which the two meet.
std::optional<Vector2> Meeting(Vector2 a, Vector2 wayA, Vector2 b, Vector2 wayB) {
    // Solves a + x · wayA = b + y · wayB. The turn is close to 0 for parallel ways, which have no
    // single meeting.
    float turn = Cross(wayA, wayB);
    if (std::abs(turn) < 1e-3f) return {};
    return Vector2(Cross(b - a, wayB), Cross(b - a, wayA)) / turn;
}
}  // namespace

// The distances run parallel to the points: (0, 0), (3, 4), (3, 10) give 0, 5, 11.
Line::Line(std::vector<Vector2> points) : _points(std::move(points)), _distances{0} {
    if (_points.size() < 2) Refuse("a line needs two points");
    for (size_t i = 1; i < _points.size(); ++i)
        _distances.push_back(_distances.back() + glm::distance(_points[i - 1], _points[i]));
}

Line Line::Through(std::vector<Vector2> points, bool isClosed, std::vector<float>* marks) {
    if (points.size() < (isClosed ? 3 : 2)) Refuse("a line has too few points");
    if (isClosed) points.push_back(points.front());
    std::vector<Vector2> tangents = Tangents(points, isClosed);
    std::vector<Vector2> samples{points.front()};
    std::vector<size_t> passed{0};
    for (size_t i = 1; i < points.size(); ++i) {
        Vector2 chord = points[i] - points[i - 1];
        // Both are offsets from the start of the piece to the inner control points of a cubic
        // curve.
        Vector2 first = Handle(tangents[i - 1], chord), second = chord - Handle(tangents[i], chord);
        // A chord of 100 gives 8 + 2 = 10 parts, so nine samples between its ends.
        int count = int(glm::length(chord) / SampleSpacing) + 2;
        for (int k = 1; k < count; ++k) {
            float t = float(k) / float(count), rest = 1 - t;
            samples.push_back(points[i - 1] + 3 * rest * t * (rest * first + t * second) + t * t * t * chord);
        }
        // The size before the push is the index that the point is about to get.
        passed.push_back(samples.size());
        // The given point itself is stored and not a computed one, so a closed line ends exactly
        // where it began. Crossing relies on that to recognise neighbours.
        samples.push_back(points[i]);
    }
    Line line(std::move(samples));
    if (marks)
        for (size_t index : passed) marks->push_back(line._distances[index]);
    return line;
}

Vector2 Line::At(float distance) const {
    // The search leaves out the first and last distance, so a piece is found for any distance and
    // the share may leave 0 to 1. With 0, 5, 11 from above, 14 falls on the last piece with share
    // 1.5 and gives (3, 13).
    auto after = std::upper_bound(_distances.begin() + 1, _distances.end() - 1, distance);
    size_t i = size_t(after - _distances.begin());
    float share = (distance - _distances[i - 1]) / (_distances[i] - _distances[i - 1]);
    return _points[i - 1] + (_points[i] - _points[i - 1]) * share;
}

Vector2 Line::Direction(float distance) const {
    return glm::normalize(At(distance + SampleSpacing) - At(distance - SampleSpacing));
}

float Line::RadiusAt(float distance) const {
    constexpr float Stretch = 80;
    // On a circle, directions 80 apart differ by about 80 / radius: at a radius of 400 by 0.2, and
    // 80 / 0.2 is 400 again.
    return Stretch / glm::distance(Direction(distance - Stretch / 2), Direction(distance + Stretch / 2));
}

std::vector<float> Line::EvenSteps(float longest) const {
    // A length of 100 with steps of at most 30 gives 4 steps of 25, hence five distances.
    int count = int(std::ceil(Length() / longest));
    std::vector<float> steps;
    for (int i = 0; i <= count; ++i) steps.push_back(Length() * float(i) / float(count));
    return steps;
}

Line Line::Reversed() const { return Line({_points.rbegin(), _points.rend()}); }

std::optional<float> Line::Hit(Vector2 from, Vector2 direction) const {
    std::optional<float> hit;
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 1; i < _points.size(); ++i) {
        auto shares = Meeting(from, direction, _points[i - 1], _points[i] - _points[i - 1]);
        // The small margin at both ends of a piece keeps rounding from losing a ray that passes
        // through a joint.
        if (!shares || shares->x < 0 || shares->x > nearest || std::abs(shares->y - 0.5f) > 0.501f) continue;
        nearest = shares->x;
        hit = glm::mix(_distances[i - 1], _distances[i], shares->y);
    }
    return hit;
}

float Line::DistanceTo(Vector2 point) const {
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 1; i < _points.size(); ++i) {
        Vector2 start = _points[i - 1], way = _points[i] - start;
        // Clamped, so that a point beyond the end of a piece is measured to that end.
        float share = std::clamp(glm::dot(point - start, way) / glm::dot(way, way), 0.f, 1.f);
        nearest = std::min(nearest, glm::distance(point, start + way * share));
    }
    return nearest;
}

std::optional<Vector2> Line::Crossing(const Line& other) const {
    for (size_t i = 1; i < _points.size(); ++i)
        for (size_t k = 1; k < other._points.size(); ++k) {
            Vector2 a = _points[i - 1], b = _points[i], c = other._points[k - 1], d = other._points[k];
            if (a == c || a == d || b == c || b == d) continue;  // neighbours
            auto shares = Meeting(a, b - a, c, d - c);
            // Gives the start of the crossing piece, at most one piece away from the crossing
            // itself.
            if (shares && std::abs(shares->x - 0.5f) <= 0.5f && std::abs(shares->y - 0.5f) <= 0.5f) return a;
        }
    return {};
}

bool Line::IsClockwise() const {
    float area = 0;
    // Sums up twice the signed area, negative for clockwise with y upwards. The line has to end on
    // its first point for this to be the whole area.
    for (size_t i = 1; i < _points.size(); ++i) area += Cross(_points[i - 1], _points[i]);
    return area < 0;
}

// Holds the first and last value outside the pairs, of which there must be at least one. Between
// (0, 10) and (100, 20), a distance of 25 gives about 11.56.
float Eased(const std::vector<Vector2>& values, float distance) {
    if (distance <= values.front().x) return values.front().y;
    for (size_t i = 1; i < values.size(); ++i) {
        Vector2 from = values[i - 1], to = values[i];
        if (distance < to.x) return from.y + (to.y - from.y) * glm::smoothstep(from.x, to.x, distance);
    }
    return values.back().y;
}
