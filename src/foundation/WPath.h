#pragma once
#include <cmath>
#include <memory>
#include <vector>

#include <nlohmann/json.hpp>

#include "engine/core/Component.h"
#include "engine/data/OrderedMap.h"
#include "engine/render/Camera.h"
#include "foundation/Engine.h"

class WPath;

// Told by paths that list its object among their EditorListeners.
class IPathListener {
public:
    virtual ~IPathListener() = default;
    virtual void OnPathChanged(WPath& path) = 0;
};

// A way through nodes, in the space of its object: ground, tracks and rows of orbs follow it. From each
// node a segment leads to the next one. Lengths and tables of points are computed ahead; after a change
// of nodes or flags call Refresh.
class WPath : public Component {
public:
    enum class CurveType { Linear, Bezier, HermiteInterpolation };

    struct PathNode {
        Vector2 LocalPosition{0, 0};
        float SpeedToNext = 100;  // of whoever walks the path, in units per second
        float WaitBeforeNext = 0;
        float AccelerationToNext = 0;
        float DecelerationFromPrevious = 0;
        CurveType Curve = CurveType::HermiteInterpolation;               // of the segment that starts here
        OrderedMap<int, nlohmann::ordered_json> CustomData;              // belongs to the path's users
        Vector2 BezierPositionPrevious{0, 0}, BezierPositionNext{0, 0};  // handles, from the node
        float HermiteTension = 0, HermiteBias = 0;

        // Computed, of the segment that starts here.
        float PixelDistance = 0;   // its length
        int NextNode = 0;          // -1: the path ends here
        std::vector<Vector2> LUT;  // points at nearly equal distances; none on a straight line

        // Place, speed, wait, curve type, acceleration and deceleration.
        void CopyFrom(const PathNode& node);
        bool Equals(const PathNode& node) const;
        Vector2 GetLUT(float ratio) const { return GetBufferValue(LUT, ratio); }
    };
    struct PathData {
        bool Loop = false;
        bool PingPong = false;    // walkers turn at the last node
        float Resolution = 0.1f;  // points of a table per unit
        std::vector<std::shared_ptr<PathNode>> Nodes;
    };
    std::shared_ptr<PathData> Data = std::make_shared<PathData>();  // may belong to a pattern's record
    std::vector<Ref<SceneObject>> EditorListeners;

    bool Loop() const { return Data->Loop; }
    void SetLoop(bool loop) { Data->Loop = loop; }
    bool PingPong() const { return Data->PingPong; }
    void SetPingPong(bool pingPong) { Data->PingPong = pingPong; }
    float Resolution() const { return Data->Resolution; }
    void SetResolution(float resolution) { Data->Resolution = resolution; }
    std::vector<std::shared_ptr<PathNode>>& Nodes() const { return Data->Nodes; }
    PathNode* First() const { return Nodes().empty() ? nullptr : Nodes().front().get(); }
    PathNode* Last() const { return Nodes().empty() ? nullptr : Nodes().back().get(); }

    void Initialize();  // computes what was not computed yet
    void UpdateData();
    void Refresh() { UpdateData(); }

    // Steps on to the next node, turning or starting anew as the flags say. False, and node -1, at the end.
    bool GetNextNode(int& currentNode, int& direction) const;
    // On the segment that leaves the node in this direction. `forceCalculation` does without the table.
    Vector2 GetPoint(int index, int direction, float ratio, bool forceCalculation = false) const;
    // At a share of the whole length; also tells the segment and the place on it.
    Vector2 GetPoint(float ratio, bool forceCalculation, int& index, int& direction, float& nodeRatio);
    static Vector2 GetBufferValue(const std::vector<Vector2>& buffer, float ratio);
    float CalculateLength() const;
    float GetWorldSize(Vector2 point, float screenUnitSize) const;  // of so many pixels at this place

    void Reverse();
    void FlipHorizontal() { Flip(0); }
    void FlipVertical() { Flip(1); }
    void ValueChange() { _callListeners = true; }  // tells the listeners in the next frame

    void OnWake() override { Initialize(); }
    void OnFrame() override;
    void OnLoaded() override;

private:
    // A stretch of the way from the first node to the end and, where the path says so, back.
    struct Stretch {
        int Index, Direction;
        float LengthBefore, LengthAfter;
    };
    float MeasureSegment(int index) const;
    void AddMissingHandles(int index);
    std::vector<Vector2> MakeTable(int index) const;
    void MeasureWay();
    Vector2 Evaluate(int index, int direction, int next, int nextDirection, float ratio) const;
    void Flip(int axis);
    bool IsNode(int index) const { return index >= 0 && size_t(index) < Nodes().size(); }
    PathNode& At(int index) const { return *Nodes()[size_t(index)]; }

    std::vector<Stretch> _way;
    float _length = 0;
    bool _initialized = false;
    bool _callListeners = false;
};

inline float WPath::GetWorldSize(Vector2 point, float screenUnitSize) const {
    const Camera* camera = Camera::Current();
    if (!camera) return screenUnitSize;
    float share = screenUnitSize / camera->PixelSize().y;
    if (!camera->Perspective) return 2 * camera->Size * share;
    Vector2 way = Node().ToWorld(point) - camera->Node().Position();
    float distance = std::hypot(way.x, way.y, Node().Depth() - camera->Node().Depth());
    return 2 * distance * std::tan(camera->FieldOfView * 0.5f * DegreesToRadians) * share;
}
