/*
 * Compares the shown node with a private copy each frame and refreshes the curve on a difference.
 * Show must supply the node.
 */
#include "level/curves/CurveNodeDataInspector.h"

COMPONENT(CurveNodeDataInspector, Component, (CurveObject, OptionalReference), (PathNode, ShowNested))

void CurveNodeDataInspector::Show(::CurveObject& curve, std::shared_ptr<WPath::PathNode> node) {
    CurveObject = &curve;
    PathNode = std::move(node);
    SetEnabled(true);
    Node().SetLocalPosition(PathNode->LocalPosition);
}

void CurveNodeDataInspector::OnStart() {
    // Without this first copy, an untouched node could count as changed.
    if (PathNode) _oldNode.CopyFrom(*PathNode);
}

void CurveNodeDataInspector::OnFrame() {
    if (!PathNode || PathNode->Equals(_oldNode)) return;
    _oldNode.CopyFrom(*PathNode);
    if (CurveObject) CurveObject->RefreshCurve(false);
}
