/*
 * Shows a curve as an outline with handles and lets its nodes be dragged. Init clones one handle
 * per node, and each handle shares its node with the curve, so a drag changes the curve's own
 * data. Every late frame aligns the tool with the curve, updates the handles and then redraws the
 * outline.
 */
#include "devtools/patterns/CurveTool.h"

#include "devtools/patterns/EditorMouse.h"
#include "engine/input/KeyCodes.h"
#include "level/curves/OrbCurve.h"
#include "level/terrain/GameTerrain.h"

COMPONENT(CurveToolHandle, Component, NodeSprite, Collider, DefaultScale, HoveredScale, RoundHandle, SquareHandle,
          IsHovered)
COMPONENT(CurveTool, Component, HandleModel, NodeCreationPreview, ContourLine)

void CurveTool::Init(::CurveObject& curve) {
    CurveObject = &curve;
    for (const auto& node : curve.Curve->Nodes()) {
        CurveToolHandle* handle = Clone(HandleModel, HandleModel->Node().Parent());
        handle->Node().SetActive(true);
        handle->Init(node);
        AddHandle(handle);
    }
}

void CurveTool::OnLateFrame() {
    if (!CurveObject) return;
    // The outline takes the nodes' local positions unchanged, so the tool must stand and turn as
    // the curve does.
    Node().SetPosition(CurveObject->Node().Position());
    Node().SetLocalRotation(CurveObject->Node().LocalRotation());
    for (CurveToolHandle* handle : _handles)
        if (handle) handle->UpdateHandle(*CurveObject);

    ContourLine->Points.clear();
    // Read after the handles, so a node dragged in this frame is already in its new place.
    for (const auto& node : CurveObject->Curve->Nodes()) ContourLine->Points.push_back(node->LocalPosition);
    ContourLine->Closed = CurveObject->Curve->Loop();
}

// ---- a handle ----

void CurveToolHandle::Init(std::shared_ptr<WPath::PathNode> node) {
    _data = std::move(node);
    _dragOffset = {0, 0};
    RefreshPosition();
}

void CurveToolHandle::RefreshPosition() {
    if (_data) Node().SetLocalPosition(_data->LocalPosition);
}

void CurveToolHandle::StartDrag() {
    _inDrag = true;
    // Keeps the distance between node and pointer, so the node does not jump when it is taken.
    _dragOffset = Node().Position() - EditorMouse::MouseWorldPosition();
}

void CurveToolHandle::UpdateHandle(CurveObject& curve) {
    ShowKindOfNode();
    if (!_inDrag) return RefreshPosition();
    DragNode(curve);
    // Tested after the move, so the frame of the release still counts.
    if (Input::IsMouseUp(EditorMouse::Left)) _inDrag = false;
}

void CurveToolHandle::ShowKindOfNode() {
    constexpr Color Hovered{0, 0, 1, 1}, Darker{0.58f, 0.58f, 0.58f, 1};
    bool isMarked = int(GameTerrain::GetNodeSurface(*_data)) != 0 || OrbCurve::GetIsDisabledSection(*_data);
    NodeSprite->Sprite = _data->Curve == WPath::CurveType::Linear ? SquareHandle : RoundHandle;
    // The tints multiply: a marked node under the pointer becomes a blue of 0.58.
    NodeSprite->Tint = (IsHovered ? Hovered : White) * (isMarked ? Darker : White);
}

void CurveToolHandle::DragNode(CurveObject& curve) {
    float grid = Input::IsKeyHeld(KeyCode::LeftControl) ? 16.f : 1.f;
    Vector2 cells = (EditorMouse::MouseWorldPosition() + _dragOffset) / grid;
    // With Ctrl held, 41 is 2.56 cells, rounds to 3 and lands on 48. By default std::nearbyint
    // takes halves to the even side, so 40, at 2.5 cells, lands on 32.
    Node().SetPosition(Vector2(std::nearbyint(cells.x), std::nearbyint(cells.y)) * grid);
    // The snapping is done in world space, but the node stores its place relative to the curve.
    _data->LocalPosition = Node().LocalPosition();
    curve.RefreshCurve(false);
}
