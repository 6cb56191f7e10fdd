#include "engine/ui/Rectangle.h"

COMPONENT(engine::Rectangle, engine::Component, AnchorMin, SetAnchorMin, AnchorMax, SetAnchorMax, Pivot, SetPivot,
          SizeDelta, SetSizeDelta, AnchoredPosition, SetAnchoredPosition)

namespace engine {

// ---- values ----------------------------------------------------------------------------------------

void Rectangle::SetAnchorMin(Vector2 share) {
    if (_anchorMin == share) return;
    _anchorMin = share;
    PlaceAnew(true);
}
void Rectangle::SetAnchorMax(Vector2 share) {
    if (_anchorMax == share) return;
    _anchorMax = share;
    PlaceAnew(true);
}
void Rectangle::SetPivot(Vector2 share) {
    if (_pivot == share) return;
    _pivot = share;
    PlaceAnew(true);
}
void Rectangle::SetSizeDelta(Vector2 size) {
    if (_sizeDelta == size) return;
    _sizeDelta = size;
    PlaceAnew(true);
}
void Rectangle::SetAnchoredPosition(Vector2 position) {
    if (_anchoredPosition == position) return;
    _anchoredPosition = position;
    PlaceAnew(false);
}

Vector2 Rectangle::OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
Vector2 Rectangle::OffsetMax() const { return _anchoredPosition + _sizeDelta * (Vector2(1, 1) - _pivot); }
void Rectangle::SetOffsetMin(Vector2 offset) {
    Vector2 by = offset - OffsetMin();
    SetSizeDelta(_sizeDelta - by);
    SetAnchoredPosition(_anchoredPosition + by * (Vector2(1, 1) - _pivot));
}
void Rectangle::SetOffsetMax(Vector2 offset) {
    Vector2 by = offset - OffsetMax();
    SetSizeDelta(_sizeDelta + by);
    SetAnchoredPosition(_anchoredPosition + by * _pivot);
}

Vector2 Rectangle::Size() const {
    if (_anchorMin == _anchorMax) return _sizeDelta;
    return _sizeDelta + Parent().Size * (_anchorMax - _anchorMin);
}
void Rectangle::SetSize(Vector2 size) { SetSizeDelta(size - Parent().Size * (_anchorMax - _anchorMin)); }

Rect Rectangle::Local() const {
    Vector2 size = Size();
    return {-_pivot * size, size};
}

std::array<Vector2, 4> Rectangle::WorldCorners() const {
    Rect rect = Local();
    Vector2 max = rect.Max();
    return {Node().ToWorld(rect.Min), Node().ToWorld({rect.Min.x, max.y}), Node().ToWorld(max),
            Node().ToWorld({max.x, rect.Min.y})};
}

bool Rectangle::ContainsWorld(Vector2 worldPoint) const { return Local().Contains(Node().ToLocal(worldPoint)); }

// ---- place of the node --------------------------------------------------------------------------------

Rect Rectangle::Parent() const {
    SceneObject* parent = Node().Parent();
    return parent && parent->Rectangle() ? parent->Rectangle()->Local() : Rect();
}

Vector2 Rectangle::AnchorPoint(const Rect& parent) const {
    return parent.Min + parent.Size * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
}

void Rectangle::Place(const Rect& parent) {
    SceneObject& node = Node();
    Vector3 position(AnchorPoint(parent) + _anchoredPosition, node._position.z);
    if (node._position == position) return;
    node._position = position;
    node.MarkMoved();
}

void Rectangle::PlaceAnew(bool resized) {
    Place(Parent());
    if (!resized) return;
    Rect own = Local();
    for (SceneObject* child : Node().Children()) {
        Rectangle* rectangle = child->Rectangle();
        if (!rectangle) continue;
        rectangle->Place(own);
        if (rectangle->_anchorMin != rectangle->_anchorMax) rectangle->PlaceAnew(true);
    }
}

void Rectangle::PoseWritten() { _anchoredPosition = Node().LocalPosition() - AnchorPoint(Parent()); }
void Rectangle::ParentResized() { PlaceAnew(_anchorMin != _anchorMax); }
void Rectangle::OnLoaded() { PlaceAnew(true); }

}  // namespace engine
