/*
 * Turns a list of nodes into a measured path and answers where a given share of a segment, or of
 * the whole way, lies. UpdateData does the computing ahead: it links each node to its next one,
 * measures the segment, fills its table of points, and finally lists the stretches of the whole
 * way. The two GetPoint functions read these results, so they lag behind the nodes until
 * UpdateData runs again. GetNextNode holds the rules for looping and turning, which measuring,
 * tables and neighbour lookups all share.
 */
#include "foundation/WPath.h"

#include <algorithm>
#include <ranges>

#include "foundation/WMath.h"

RECORD(WPath::PathNode, void, LocalPosition, SpeedToNext, WaitBeforeNext, AccelerationToNext, DecelerationFromPrevious,
       Curve, CustomData)
RECORD(WPath::PathData, void, Loop, PingPong, Resolution, Nodes)
ENUMERATION(WPath::CurveType, Linear, Bezier, HermiteInterpolation)
COMPONENT(WPath, Component, Data, EditorListeners)

namespace {
// Upper limit for the points of one table, the exact end included, however long the segment is.
constexpr int LongestTable = 4096;
constexpr float DefaultHandle = 5;

// A loaded number can lie outside the enumeration, so it is checked before the curve is measured
// or sampled.
bool IsKnown(WPath::CurveType curve) { return int(curve) >= 0 && int(curve) <= 2; }

// Pattern files may hold anything.
float Usable(float resolution) {
    // NaN has to be caught here: it would pass through std::min in MakeTable and reach a
    // conversion to int, which is undefined for it.
    if (!std::isfinite(resolution) || resolution <= 0) return 0.1f;
    return std::min(resolution, 1.f);
}
}  // namespace

// Handles, Hermite settings, CustomData and the computed fields keep their values, so the path
// needs UpdateData afterwards.
void WPath::PathNode::CopyFrom(const PathNode& node) {
    LocalPosition = node.LocalPosition;
    SpeedToNext = node.SpeedToNext;
    WaitBeforeNext = node.WaitBeforeNext;
    Curve = node.Curve;
    AccelerationToNext = node.AccelerationToNext;
    DecelerationFromPrevious = node.DecelerationFromPrevious;
}

// Compares the same fields as CopyFrom copies; nodes that differ in their handles or Hermite
// settings still count as equal.
bool WPath::PathNode::Equals(const PathNode& node) const {
    return LocalPosition == node.LocalPosition && SpeedToNext == node.SpeedToNext &&
           WaitBeforeNext == node.WaitBeforeNext && Curve == node.Curve &&
           AccelerationToNext == node.AccelerationToNext && DecelerationFromPrevious == node.DecelerationFromPrevious;
}

// ---- life ----

void WPath::OnLoaded() {
    if (!Data) Data = std::make_shared<PathData>();
    if (_initialized) {  // changed by hand
        UpdateData();
        ValueChange();
    } else if (Data.use_count() > 1) {  // a copy gets nodes of its own
        // Copying PathData duplicates just the pointers to the nodes, so the nodes are copied one
        // by one as well. Otherwise moving a node here would move it for the other owner too.
        Data = std::make_shared<PathData>(*Data);
        for (auto& node : Nodes())
            if (node) node = std::make_shared<PathNode>(*node);
    }
}

void WPath::OnFrame() {
    if (!_callListeners) return;
    // Cleared before the calls, so a listener that calls ValueChange itself is heard in the next
    // frame instead of being lost.
    _callListeners = false;
    // Goes by index and reads the size anew each time, because a listener may change the list
    // while it runs.
    for (size_t i = 0; i < EditorListeners.size(); ++i)
        if (SceneObject* object = EditorListeners[i])
            for (IPathListener* listener : object->GetAll<IPathListener>()) listener->OnPathChanged(*this);
}

void WPath::Initialize() {
    if (!_initialized) UpdateData();
}

void WPath::UpdateData() {
    _initialized = true;
    if (!Data) Data = std::make_shared<PathData>();
    // At dereferences without a check, so empty entries have to go before anything is measured.
    std::erase(Nodes(), nullptr);
    int direction = 1;
    for (int i = 0; IsNode(i); ++i) {
        PathNode& node = At(i);
        // The order matters: MeasureSegment reads NextNode, and MakeTable derives its spacing from
        // PixelDistance.
        node.NextNode = i;
        GetNextNode(node.NextNode, direction);
        node.PixelDistance = MeasureSegment(i);
        // After the measuring: a path without handles takes its final shape at its second update.
        if (node.Curve == CurveType::Bezier) AddMissingHandles(i);
        node.LUT = MakeTable(i);
    }
    MeasureWay();
}

float WPath::MeasureSegment(int index) const {
    const PathNode& node = At(index);
    if (node.NextNode < 0) return 0;
    // A curve of unknown type cannot be evaluated, so the length stored before is kept.
    if (!IsKnown(node.Curve)) return node.PixelDistance;
    Vector2 previous = node.LocalPosition;
    float length = 0;
    if (node.Curve != CurveType::Linear) {
        for (float ratio = 0.02f; ratio < 1; ratio += 0.02f) {
            // Forced, because the table is built from this very length and may still describe the
            // old shape.
            Vector2 point = GetPoint(index, 1, ratio, true);
            length += glm::distance(point, previous);
            previous = point;
        }
    }
    // The last chord runs to the node itself, so rounding in the summed ratio cannot leave out the
    // end. For a straight line it is the whole length.
    return length + glm::distance(At(node.NextNode).LocalPosition, previous);
}

void WPath::AddMissingHandles(int index) {
    int count = int(Nodes().size());
    PathNode& node = At(index);
    auto toward = [&](int other) {
        // Neighbours wrap around even on an open path: the first node's previous handle points
        // toward the last node.
        return Normalized(At(WMath::Wrap(other, count)).LocalPosition - node.LocalPosition) * DefaultHandle;
    };
    // A zero handle counts as missing. Once filled in, it stays as it is when nodes move later.
    if (Same(node.BezierPositionPrevious, {0, 0})) node.BezierPositionPrevious = toward(index - 1);
    if (Same(node.BezierPositionNext, {0, 0})) node.BezierPositionNext = toward(index + 1);
}

// Points at nearly equal distances along the segment, its exact ends included.
std::vector<Vector2> WPath::MakeTable(int index) const {
    const PathNode& node = At(index);
    if (!IsKnown(node.Curve)) return {node.LocalPosition};
    // Without a table, GetPoint evaluates the segment directly.
    if (node.Curve == CurveType::Linear || !(node.PixelDistance > 0)) return {};

    // A segment of 300 units at resolution 0.1 wants 30 points, which makes steps of 300 / 29,
    // about 10.3, and 122 samples of the curve. The floor of 2 below keeps the divisor at 1 or
    // more for short segments.
    float wanted = std::min(node.PixelDistance * Usable(Resolution()), float(LongestTable - 2));
    float step = node.PixelDistance / float(std::max(2, int(wanted)) - 1);
    int samples = int(wanted * 4) + 2;
    std::vector<Vector2> points{node.LocalPosition};
    Vector2 at = points[0];
    float sinceLast = 0;
    for (int k = 1; k < samples; ++k) {
        Vector2 next = GetPoint(index, 1, float(k) / float(samples - 1), true);
        float way = glm::distance(next, at);
        // Places a point after every full step of walked length; a chord may hold several or none.
        // With step 10, 7 already walked and a chord of 8, the point lies 3 along it and the
        // remaining 5 carry over to the next chord.
        while (sinceLast + way >= step && points.size() < size_t(LongestTable - 1)) {
            at += (next - at) * ((step - sinceLast) / way);
            points.push_back(at);
            sinceLast = 0;
            way = glm::distance(next, at);
        }
        sinceLast += way;
        at = next;
    }
    // By rounding, the last step may have ended just before the end itself.
    if (points.size() > 1 && glm::distance(at, points.back()) < step * 0.001f) points.pop_back();

    // The steps give way so that the rest behind the last one is as long as they are.
    std::vector<Vector2> table{points[0]};
    float steps = float(points.size() - 1), stepped = steps * step;
    // Three steps of 10 with a rest of 4 give 24 / 30 = 0.8: the points move from 10, 20 and 30 to
    // 8, 16 and 24, which leaves 10 up to the end at 34. If just the start was placed, the loop
    // does not run and the share goes unused.
    float share = (stepped + glm::distance(at, points.back()) - step) / stepped;
    for (size_t i = 1; i < points.size(); ++i) table.push_back(GetBufferValue(points, share * float(i) / steps));
    table.push_back(at);
    return table;
}

void WPath::MeasureWay() {
    _length = CalculateLength();
    _way.clear();
    int index = 0, direction = 1;
    float length = 0;
    // A path that loops has no end; there and back is all that a share of the length can mean.
    for (size_t most = 2 * Nodes().size() + 2; IsNode(index) && _way.size() < most;) {
        float after = length + At(index).PixelDistance;
        // An open path with segments of 10 and 20 yields 0 to 10, 10 to 30, and 30 to 30 for its
        // last node.
        _way.push_back({index, direction, length, after});
        length = after;
        if (!GetNextNode(index, direction)) break;
    }
}

// ---- questions ----

bool WPath::GetNextNode(int& currentNode, int& direction) const {
    int count = int(Nodes().size());
    currentNode += direction;
    if (currentNode >= count) {
        // PingPong wins over Loop: with 4 nodes, the step beyond node 3 leads to node 2 and turns
        // the direction.
        currentNode = PingPong() ? count - 2 : Loop() ? 0 : -1;
        if (PingPong()) direction = -1;
    } else if (currentNode < 0 && Loop()) {
        currentNode = PingPong() ? std::min(1, count - 1) : count - 1;
        if (PingPong()) direction = 1;
    }
    // Also catches paths too short to go on, such as a single node with PingPong, where count - 2
    // is -1.
    if (!IsNode(currentNode)) currentNode = -1;
    return currentNode != -1;
}

Vector2 WPath::GetPoint(int index, int direction, float ratio, bool forceCalculation) const {
    if (!IsNode(index)) return {0, 0};
    int next = index, nextDirection = direction;
    if (!GetNextNode(next, nextDirection)) return At(index).LocalPosition;
    if (!forceCalculation) {
        // A segment walked backwards is the other node's.
        bool isForward = direction == 1;
        const std::vector<Vector2>& table = At(isForward ? index : next).LUT;
        // The table runs from its own node onward, so walking it backwards mirrors the ratio.
        if (table.size() > 1) return GetBufferValue(table, isForward ? ratio : 1 - ratio);
    }
    return Evaluate(index, direction, next, nextDirection, ratio);
}

Vector2 WPath::Evaluate(int index, int direction, int next, int nextDirection, float ratio) const {
    const PathNode &from = At(index), &to = At(next);
    Vector2 start = from.LocalPosition, end = to.LocalPosition;
    switch (from.Curve) {
        case CurveType::Linear: return start + (end - start) * ratio;
        case CurveType::Bezier: {
            Vector2 points[] = {start, start + from.BezierPositionNext, end + to.BezierPositionPrevious, end};
            // Each round blends neighbouring points and leaves one fewer: four, three, two, then
            // the point on the curve.
            for (int left = 3; left > 0; --left)
                for (int k = 0; k < left; ++k) points[k] += (points[k + 1] - points[k]) * ratio;
            return points[0];
        }
        case CurveType::HermiteInterpolation: {
            int before = index, back = -direction, after = next;
            // At an open end the node stands in for its missing neighbour, so that side adds
            // nothing to the tangent.
            if (!GetNextNode(before, back)) before = index;
            if (!GetNextNode(after, nextDirection)) after = next;
            return WMath::HermiteInterpolation(At(before).LocalPosition, start, end, At(after).LocalPosition, ratio,
                                               from.HermiteTension, from.HermiteBias);
        }
    }
    return {0, 0};
}

Vector2 WPath::GetPoint(float ratio, bool forceCalculation, int& index, int& direction, float& nodeRatio) {
    Initialize();
    index = 0, direction = 1, nodeRatio = 0;
    if (_way.empty()) return {0, 0};
    float target = ratio > 0 ? _length * std::min(ratio, 1.f) : 0;
    // Picks the first stretch that ends beyond the target. With segments of 10 and 20, ratio 0.5
    // means 15, which falls in 10 to 30 at 5 / 20 = 0.25. Stretches without length are skipped, so
    // the division below has a divisor above zero.
    auto stretch = std::ranges::upper_bound(_way, target, {}, &Stretch::LengthAfter);
    bool isOnSegment = stretch != _way.end();
    // Nothing ends beyond the target at the very end of an open path; its last node then answers
    // with ratio 0.
    if (!isOnSegment) --stretch;
    index = stretch->Index, direction = stretch->Direction;
    if (isOnSegment) nodeRatio = (target - stretch->LengthBefore) / (stretch->LengthAfter - stretch->LengthBefore);
    return GetPoint(index, 1, nodeRatio, forceCalculation);
}

Vector2 WPath::GetBufferValue(const std::vector<Vector2>& buffer, float ratio) {
    if (buffer.empty()) return {0, 0};
    if (!(ratio > 0)) return buffer.front();
    if (ratio >= 1) return buffer.back();
    // With 5 points, ratio 0.3 is place 1.2: 0.8 of point 1 plus 0.2 of point 2.
    float place = ratio * float(buffer.size() - 1), whole = std::floor(place);
    const Vector2 &before = buffer[size_t(whole)], &after = buffer[size_t(std::ceil(place))];
    return before * (1 - (place - whole)) + after * (place - whole);
}

float WPath::CalculateLength() const {
    float length = 0;
    // The last node of an open path starts no segment that counts. An empty list is excepted, as
    // the unsigned size would wrap below zero.
    size_t segments = Nodes().size() - (Loop() || Nodes().empty() ? 0 : 1);
    for (size_t i = 0; i < segments; ++i) length += Nodes()[i]->PixelDistance;
    return PingPong() ? 2 * length : length;
}

// ---- changes ----

void WPath::Reverse() {
    std::erase(Nodes(), nullptr);
    std::reverse(Nodes().begin(), Nodes().end());
    for (auto& node : Nodes()) std::swap(node->BezierPositionPrevious, node->BezierPositionNext);
    // The settings of a segment go to the node that starts it now.
    for (int i = 1; IsNode(i); ++i) {
        // Going upward, each node takes from one that has not been overwritten yet. For A, B, C
        // turned into C, B, A, the segment from C to B gets the settings B held for it.
        PathNode &to = At(i - 1), &from = At(i);
        // Bias weighs the way in against the way out, which trade places when the direction turns.
        to.HermiteBias = -from.HermiteBias;
        to.HermiteTension = from.HermiteTension;
        to.SpeedToNext = from.SpeedToNext;
        to.WaitBeforeNext = from.WaitBeforeNext;
        to.AccelerationToNext = from.AccelerationToNext;
        to.DecelerationFromPrevious = from.DecelerationFromPrevious;
    }
    UpdateData();
}

void WPath::Flip(int axis) {
    std::erase(Nodes(), nullptr);
    auto place = [axis](const auto& node) -> float& { return node->LocalPosition[axis]; };
    if (!Nodes().empty()) {
        // Low and high are copies, so writing the nodes does not disturb them. Mirroring stays
        // within the same bounds: 2, 5 and 10 become 10, 7 and 2.
        auto [low, high] = std::ranges::minmax(Nodes() | std::views::transform(place));
        for (auto& node : Nodes()) place(node) = low + (high - place(node));
    }
    UpdateData();
}
