#pragma once
#include "engine/Engine.h"
#include "level/objects/ResizableObject.h"

// Sits on a corner or an edge of an object, and stretches it about its middle.
class ResizeToolHandle : public Component {
public:
    Ref<engine::Collider> Collider;
    Vector2 PositionRelativeToSize{0, 0};
    Vector2 ScaleRelativeToSize{0, 0};  // 0 leaves that axis alone
    std::shared_ptr<Texture> CursorIcon;

    void StartDrag();  // until the left button is released
    void UpdateHandle(ResizableObject& object);

private:
    void Stretch(ResizableObject& object);
    void SitOn(const ResizableObject& object);

    bool _inDrag = false;
    Vector2 _lastMousePosition{0, 0};  // in the world
};

// Keeps the handles below it on a resizable object.
class ResizeTool : public Component {
public:
    Ref<::ResizableObject> ResizableObject;

    void Init(::ResizableObject& object);
    ResizeToolHandle* HoveredHandle(Vector2 mouseWorldPosition) const;

    void OnLateFrame() override;

private:
    std::vector<Ref<ResizeToolHandle>> _handles;
};
