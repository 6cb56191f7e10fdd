/*
 * Ties a path component to the path data in a pattern's record. Initialization takes the stored
 * path or makes a default one, then computes the curve; Save puts the same shared data back. The
 * editing helpers change only the node list, so the tables between nodes are stale until a
 * refresh.
 */
#include "level/curves/CurveObject.h"

#include "level/patterns/PatternObjectData.h"

COMPONENT(CurveObject, LevelObject, Curve)

std::shared_ptr<WPath::PathData> CurveObject::FromPatternObjectData(::PatternObjectData& data) {
    // The stored object itself is returned, so edits to the curve reach the record directly.
    if (auto stored = data.AdditionalData.Shared<WPath::PathData>(CurveDataString)) return stored;
    auto path = std::make_shared<WPath::PathData>();
    for (Vector2 position : {Vector2(0, 0), Vector2(-110, -115), Vector2(-220, 85)}) {
        WPath::PathNode node{.LocalPosition = position, .SpeedToNext = 0};
        path->Nodes.push_back(std::make_shared<WPath::PathNode>(node));
    }
    // This new path is not in the record yet; Save puts it there.
    return path;
}

Steps<> CurveObject::InitializeAsync(bool inPlayMode) {
    co_yield LevelObject::InitializeAsync(inPlayMode);
    // The data has to be in place before the refresh below computes from it.
    if (PatternObjectData) Curve->Data = FromPatternObjectData(*PatternObjectData);
    co_yield RefreshCurveRoutine(inPlayMode);
}

Steps<> CurveObject::RefreshCurveRoutine(bool inPlayMode) {
    Curve->Refresh();
    co_return;
}

void CurveObject::Save() {
    LevelObject::Save();
    PatternObjectData->AdditionalData.Share(CurveDataString, Curve->Data);
}

WPath::PathNode* CurveObject::ExtendLine(const WPath::PathNode* dataToExtend) {
    if (dataToExtend == Curve->First()) return IntersectLine(0);
    // The index equal to the node count inserts behind the last node.
    if (dataToExtend == Curve->Last()) return IntersectLine(int(Curve->Nodes().size()));
    return nullptr;
}

WPath::PathNode* CurveObject::IntersectLine(int index) {
    auto& nodes = Curve->Nodes();
    // An index out of range is pulled to the nearest end: with 3 nodes, 7 appends and -2 inserts
    // in front.
    auto place = nodes.begin() + std::clamp(index, 0, int(nodes.size()));
    return nodes.insert(place, std::make_shared<WPath::PathNode>())->get();
}

float CurveObject::CenterPoint(int axis) const {
    float smallest = std::numeric_limits<float>::max();
    float largest = std::numeric_limits<float>::lowest();
    for (const auto& node : Curve->Nodes()) {
        smallest = std::min(smallest, node->LocalPosition[axis]);
        largest = std::max(largest, node->LocalPosition[axis]);
    }
    // The middle of the extremes, not the average of the nodes: 0, 10 and 100 give 50.
    return largest - (largest - smallest) / 2;
}

std::vector<Vector2> SamplePath(const WPath& path) {
    std::vector<Vector2> points;
    for (const auto& node : path.Nodes()) {
        points.push_back(node->LocalPosition);
        // A table begins on its node and ends on the next one.
        if (node->LUT.size() > 2) points.insert(points.end(), node->LUT.begin() + 1, node->LUT.end() - 1);
    }
    return points;
}
