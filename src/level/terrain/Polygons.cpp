#include "level/terrain/Polygons.h"

#include "foundation/WMath.h"

namespace Polygons {

bool IsClockwiseSegmentsConvex(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2 p5) {
    return IsClockwiseSegmentsConvex(p1, p2, p3) && IsClockwiseSegmentsConvex(p2, p3, p4) &&
           IsClockwiseSegmentsConvex(p3, p4, p5);
}

// ---- triangles ----

bool IsValidTriangle(int triangleStartIndex, int triangleEndIndex, const Outline& points, Vector2 p1, Vector2 p2,
                     Vector2 p3) {
    if (Cross(p1 - p2, p3 - p2) > 0) return false;

    // Measured from a corner, so that far from the origin no digits are lost. A triangle without area divides
    // by zero on purpose: no point lies inside it then.
    Vector2 toSecond = p2 - p1, toThird = p3 - p1;
    float scale = 1 / Cross(toSecond, toThird);
    int count = int(points.size());
    auto before = [count](int index) { return index > 0 ? index - 1 : count - 1; };
    for (int k = before(triangleStartIndex); k != triangleEndIndex; k = before(k)) {
        Vector2 toPoint = points[size_t(k)] - p1;
        float second = scale * Cross(toPoint, toThird);
        if (!(second > 0)) continue;
        float third = scale * Cross(toSecond, toPoint);
        if (third > 0 && 1 - second - third > 0) return false;
    }
    return true;
}

namespace {
constexpr int MostEarAttempts = 10'000;

// Cuts off the corner before `index` if that is an ear, else goes back by one.
void CutEar(Outline& polygon, int& index, std::vector<Vector2>& corners) {
    int count = int(polygon.size());
    int tip = WMath::Wrap(index - 1, count), start = WMath::Wrap(index - 2, count);
    Vector2 p1 = polygon[size_t(index)], p2 = polygon[size_t(tip)], p3 = polygon[size_t(start)];
    if (count != 3 && !IsValidTriangle(start, index, polygon, p1, p2, p3)) {
        index = tip;
        return;
    }
    corners.insert(corners.end(), {p3, p2, p1});
    polygon.erase(polygon.begin() + tip);
    if (index > tip) --index;
}
}  // namespace

std::vector<Vector2> CutEars(Outline polygon) {
    std::vector<Vector2> corners;
    corners.reserve(3 * polygon.size());
    int index = 0;
    for (int attempt = 0; attempt < MostEarAttempts && polygon.size() > 2; ++attempt) CutEar(polygon, index, corners);
    return corners;
}

// ---- convex pieces ----

namespace {
// Goes round the shape. Each piece grows forwards, then backwards, while it stays convex, and is cut off.
class Decomposition {
public:
    Decomposition(Outline shape, int budget) : _workingShape(std::move(shape)), _budget(budget) {}

    ConvexPieces Run() {
        while (_workingShape.size() > 2 && Spend() && NextPiece()) {
        }
        CoverRestWithTriangles();
        return std::move(_result);
    }

private:
    int Wrap(int index) const { return WMath::Wrap(index, int(_workingShape.size())); }
    Vector2 At(int index) const { return _workingShape[size_t(Wrap(index))]; }
    bool Spend() { return --_budget >= 0; }

    // False when there is nothing more to get.
    bool NextPiece() {
        _indexStart = _indexCurrent;
        _indexEnd = Wrap(_indexStart + 1);
        _cut = false;
        GrowForward();
        if (_indexEnd == _indexStart) {
            _result.Pieces.push_back(std::exchange(_workingShape, {}));
            return false;
        }

        _hasAxisPoint = false;
        _workingIndex = _indexStart;
        _workingPoint = At(_indexStart);
        GrowBackward();
        _workingShape[size_t(_workingIndex)] = _workingPoint;
        _indexCurrent = _indexEnd;
        return _cut || _indexEnd != _indexLastAdded;
    }

    void GrowForward() {
        while (_indexEnd != _indexStart && Spend()) {
            int next = Wrap(_indexEnd + 1);
            Vector2 start = At(_indexStart), end = At(_indexEnd);
            if (!IsClockwiseSegmentsConvex(At(_indexEnd - 1), end, At(next), start, At(_indexStart + 1))) return;
            if (next != _indexStart && !IsValidTriangle(_indexStart, next, _workingShape, At(next), end, start)) return;
            _indexEnd = next;
        }
    }

    void GrowBackward() {
        while (_indexStart != _indexEnd && Spend()) {
            if (CutAlongAxis({1, 0}) || CutAlongAxis({0, -1})) return;
            int previous = Wrap(_indexStart - 1);
            if (!CanBeginAt(At(previous))) return CutShape();
            if (!_hasAxisPoint) {
                _workingPoint = At(previous);
                _workingIndex = previous;
            }
            _indexStart = previous;
        }
    }

    // Whether the piece stays convex and empty with this point before its start.
    bool CanBeginAt(Vector2 point) const {
        Vector2 start = At(_indexStart), end = At(_indexEnd);
        return IsClockwiseSegmentsConvex(At(_indexEnd - 1), end, point, start, At(_indexStart + 1)) &&
               IsValidTriangle(Wrap(_indexStart - 1), _indexEnd, _workingShape, start, point, end);
    }

    // Notes where the line through the piece's end meets the edge before its start. Cuts, and says so, when that
    // place will not do but an earlier one did.
    bool CutAlongAxis(Vector2 axis) {
        Vector2 start = At(_indexStart), previous = At(_indexStart - 1), end = At(_indexEnd);
        float share, along;
        if (!WMath::LinesIntersect(start, previous, end, end + axis, share, along)) return false;
        if (!(share > 0 && share < 1)) return false;

        Vector2 crossing = start + (previous - start) * share;
        if (CanBeginAt(crossing)) {
            _hasAxisPoint = true;
            _workingPoint = crossing;
            _workingIndex = _indexStart;
            return false;
        }
        if (_hasAxisPoint) CutShape();
        return _hasAxisPoint;
    }

    // The piece's two ends stay in the shape.
    void CutShape() {
        Spend();
        Outline piece;
        if (_hasAxisPoint) piece.push_back(_workingPoint);
        piece.push_back(At(_workingIndex));
        while (_workingIndex != _indexEnd && Wrap(_workingIndex + 1) != _indexEnd) {
            piece.push_back(At(_workingIndex + 1));
            Remove(Wrap(_workingIndex + 1));
        }
        piece.push_back(At(_indexEnd));
        if (piece.size() < 3) return;
        _result.Pieces.push_back(std::move(piece));
        _indexLastAdded = _indexCurrent;
        _cut = true;
    }

    void Remove(int removed) {
        _workingShape.erase(_workingShape.begin() + removed);
        for (int* index : {&_workingIndex, &_indexStart, &_indexEnd, &_indexCurrent, &_indexLastAdded})
            if (*index >= removed) *index = Wrap(*index - 1);
    }

    // Ground without a collider would let the ball fall out of the level.
    void CoverRestWithTriangles() {
        std::vector<Vector2> corners = CutEars(_workingShape);
        for (size_t i = 0; i < corners.size(); i += 3) {
            Vector2 a = corners[i], b = corners[i + 1], c = corners[i + 2];
            if (Cross(b - a, c - a) == 0) continue;
            _result.Pieces.push_back({a, b, c});
            _result.IsBudgetExhausted = true;
        }
    }

    Outline _workingShape;  // what is not cut off yet
    int _budget;            // of steps
    ConvexPieces _result;
    int _indexCurrent = 0;    // where the next piece starts
    int _indexLastAdded = 0;  // to come round to it without a cut is to be stuck

    // The piece that grows.
    int _indexStart = 0, _indexEnd = 0;
    int _workingIndex = 0;        // its first point in the shape
    Vector2 _workingPoint{0, 0};  // takes that point's place after the cut
    bool _hasAxisPoint = false;   // the working point lies on the edge before
    bool _cut = false;
};
}  // namespace

ConvexPieces GenerateCollision(Outline shape, int budget) { return Decomposition(std::move(shape), budget).Run(); }

}  // namespace Polygons
