#include "devtools/patterns/ResizeTool.h"

#include "devtools/patterns/EditorMouse.h"

COMPONENT(ResizeToolHandle, Component, Collider, PositionRelativeToSize, ScaleRelativeToSize, CursorIcon)
COMPONENT(ResizeTool, Component)

void ResizeTool::Init(::ResizableObject& object) {
    ResizableObject = &object;
    std::vector<ResizeToolHandle*> handles = Node().GetAllInChildren<ResizeToolHandle>();
    _handles.assign(handles.begin(), handles.end());
}

ResizeToolHandle* ResizeTool::HoveredHandle(Vector2 mouseWorldPosition) const {
    for (ResizeToolHandle* handle : _handles)
        if (handle && handle->Collider->Contains(mouseWorldPosition)) return handle;
    return nullptr;
}

void ResizeTool::OnLateFrame() {
    if (!ResizableObject) return;
    Node().SetPosition(ResizableObject->Node().Position());
    Node().SetLocalRotation(ResizableObject->Node().LocalRotation());
    for (ResizeToolHandle* handle : _handles)
        if (handle) handle->UpdateHandle(*ResizableObject);
}

// ---- a handle ----

void ResizeToolHandle::StartDrag() {
    _inDrag = true;
    _lastMousePosition = EditorMouse::MouseWorldPosition();
}

void ResizeToolHandle::UpdateHandle(ResizableObject& object) {
    if (_inDrag) Stretch(object);
    SitOn(object);
    if (!Input::IsMouseUp(EditorMouse::Left)) return;
    object.ValidateSize();
    _inDrag = false;
}

void ResizeToolHandle::Stretch(ResizableObject& object) {
    Vector2 mouse = EditorMouse::MouseWorldPosition();
    Node().MoveInWorld(mouse - std::exchange(_lastMousePosition, mouse));

    Vector2 offset = Node().Position() - object.Node().Position();
    Vector2 size = 2.f * glm::abs(Rotated(offset, -object.Node().Rotation()));
    for (int axis = 0; axis < 2; ++axis)
        if (size[axis] < object.MinSize[axis] || size[axis] > object.MaxSize[axis]) size[axis] = object.Size()[axis];
    object.SetSize(size);
}

void ResizeToolHandle::SitOn(const ResizableObject& object) {
    constexpr float InFront = 50;
    const SceneObject& node = object.Node();
    Vector2 offset = Rotated(object.Size() * PositionRelativeToSize, node.Rotation());
    Node().SetPosition(Vector3(node.Position() + offset, node.Depth() - InFront));

    Vector3 scale(Vector2(Node().LocalScale()), 0);
    for (int axis = 0; axis < 2; ++axis)
        if (ScaleRelativeToSize[axis] != 0) scale[axis] = ScaleRelativeToSize[axis] * object.Size()[axis];
    Node().SetLocalScale(scale);
}
