#pragma once
#include "engine/Engine.h"
#include "level/curves/CurveObject.h"

// Stands on one node of a curve, and drags it. Whoever drives the tool says when it is hovered and taken.
class CurveToolHandle : public Component {
public:
    Ref<SpriteRenderer> NodeSprite;
    Ref<engine::Collider> Collider;
    float DefaultScale = 1, HoveredScale = 1;
    std::shared_ptr<Sprite> RoundHandle, SquareHandle;  // for curved and for straight segments
    bool IsHovered = false;

    void Init(std::shared_ptr<WPath::PathNode> node);
    const std::shared_ptr<WPath::PathNode>& Data() const { return _data; }
    void StartDrag();  // until the left button is released
    void UpdateHandle(CurveObject& curve);
    void RefreshPosition();

    void OnFrame() override { RefreshPosition(); }

private:
    void ShowKindOfNode();
    void DragNode(CurveObject& curve);

    std::shared_ptr<WPath::PathNode> _data;
    bool _inDrag = false;
    Vector2 _dragOffset{0, 0};  // from the mouse
};

// Shows the outline of a curve with a handle on each node.
class CurveTool : public Component {
public:
    Ref<CurveToolHandle> HandleModel;
    Ref<SpriteRenderer> NodeCreationPreview;
    Ref<LineRenderer> ContourLine;
    Ref<::CurveObject> CurveObject;

    void Init(::CurveObject& curve);
    void AddHandle(CurveToolHandle* handle) { _handles.push_back(handle); }
    const std::vector<Ref<CurveToolHandle>>& Handles() const { return _handles; }

    void OnLateFrame() override;

private:
    std::vector<Ref<CurveToolHandle>> _handles;
};
