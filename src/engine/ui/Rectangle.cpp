/*
 * Derives an element's local x and y from its anchors, pivot, size delta and anchored position,
 * and carries changes of size down to the rectangles below it. Setters store a value and call
 * Update, which places the node and its children through PlaceAnew and then, on an active node,
 * informs the canvas picture and the layouts. PoseWritten goes the other way and turns a position
 * written to the node back into an anchored position.
 */
#include "engine/ui/Rectangle.h"

#include "engine/ui/CanvasPicture.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutPass.h"

COMPONENT(engine::Rectangle, engine::Component, AnchorMin, SetAnchorMin, AnchorMax, SetAnchorMax, Pivot, SetPivot,
          SizeDelta, SetSizeDelta, AnchoredPosition, SetAnchoredPosition)

namespace engine {

// ---- values ----------------------------------------------------------------------------------------

void Rectangle::SetAnchorMin(Vector2 share) {
    if (_anchorMin == share) return;
    _anchorMin = share;
    Update(true);
}
void Rectangle::SetAnchorMax(Vector2 share) {
    if (_anchorMax == share) return;
    _anchorMax = share;
    Update(true);
}
void Rectangle::SetPivot(Vector2 share) {
    if (_pivot == share) return;
    _pivot = share;
    Update(true);
}
void Rectangle::SetSizeDelta(Vector2 size) {
    if (_sizeDelta == size) return;
    _sizeDelta = size;
    Update(true);
}
void Rectangle::SetAnchoredPosition(Vector2 position) {
    if (_anchoredPosition == position) return;
    _anchoredPosition = position;
    // A mere move passes false: children are placed relative to this rectangle, so they stay as
    // they are and no layout is marked.
    Update(false);
}

// With anchored position (10, 0), size delta (100, 40) and a central pivot, the offsets are (-40,
// -20) and (60, 20).
Vector2 Rectangle::OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
Vector2 Rectangle::OffsetMax() const { return _anchoredPosition + _sizeDelta * (Vector2(1, 1) - _pivot); }
void Rectangle::SetOffsetMin(Vector2 offset) {
    // The other corner must stay, so what the size loses is made up by shifting the pivot. In the
    // example above, a new lower offset of (-30, -20) gives size delta 90 and position 15, and the
    // upper offset is still 15 + 45 = 60.
    Vector2 by = offset - OffsetMin();
    SetSizeDelta(_sizeDelta - by);
    SetAnchoredPosition(_anchoredPosition + by * (Vector2(1, 1) - _pivot));
}
void Rectangle::SetOffsetMax(Vector2 offset) {
    Vector2 by = offset - OffsetMax();
    SetSizeDelta(_sizeDelta + by);
    SetAnchoredPosition(_anchoredPosition + by * _pivot);
}

Vector2 Rectangle::Size() const { return Local().Size; }
// Solves LocalIn for the size delta: 380 units in a parent 400 wide, with anchors 0 and 1, need
// -20.
void Rectangle::SetSize(Vector2 size) { SetSizeDelta(size - Parent().Size * (_anchorMax - _anchorMin)); }

// Equal anchors multiply the parent's size by zero, so the walk up through the parents can be
// spared.
Rect Rectangle::Local() const { return LocalIn(_anchorMin == _anchorMax ? Rect() : Parent()); }
Rect Rectangle::LocalIn(const Rect& parent) const {
    Vector2 size = _sizeDelta + parent.Size * (_anchorMax - _anchorMin);
    return {-_pivot * size, size};
}

std::array<Vector2, 4> Rectangle::WorldCorners() const {
    Rect rect = Local();
    Vector2 max = rect.Max();
    return {Node().ToWorld(rect.Min), Node().ToWorld({rect.Min.x, max.y}), Node().ToWorld(max),
            Node().ToWorld({max.x, rect.Min.y})};
}

// ---- place of the node --------------------------------------------------------------------------------

Rect Rectangle::Parent() const {
    SceneObject* parent = Node().Parent();
    return parent && parent->Rectangle() ? parent->Rectangle()->Local() : Rect();
}

Vector2 Rectangle::AnchorPoint(const Rect& parent) const {
    // The pivot picks a point between the two anchors. In a parent from -200 to 200, anchors 0.25
    // and 0.75 with pivot 0 give -100, with pivot 0.5 they give 0.
    return parent.Min + parent.Size * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
}

void Rectangle::Update(bool resized) {
    // Inactive nodes are placed too, so their position is right when they appear; OnEnabled then
    // informs canvas and layouts.
    PlaceAnew(Parent(), resized);
    if (!Node().IsActive()) return;
    TellCanvasOfMove();
    if (resized) TellLayout();
}

void Rectangle::PlaceAnew(const Rect& parent, bool resized) {
    SceneObject& node = Node();
    Vector3 position(AnchorPoint(parent) + _anchoredPosition, node._position.z);
    if (node._position != position) {
        node._position = position;
        node.MarkMoved();
    }
    if (!resized) return;
    if (_parts.Graphic) _parts.Graphic->_changed = true;
    if (_parts.Layout) LayoutPass::Mark(*this);
    if (_parts.Canvas) TellCanvas();
    Rect own = LocalIn(parent);
    // The own rectangle is worked out once and handed down, so no child has to ask upwards. A
    // child with equal anchors keeps its size, and the descent ends there once it is placed.
    for (SceneObject* child : node.Children())
        if (Rectangle* rectangle = child->Rectangle())
            rectangle->PlaceAnew(own, rectangle->_anchorMin != rectangle->_anchorMax);
}

void Rectangle::PoseWritten() {
    // Without this the next Update would put the node back to its old place.
    _anchoredPosition = Node().LocalPosition() - AnchorPoint(Parent());
    Turned();
}
void Rectangle::Turned() {
    if (Node().IsActive()) TellCanvasOfMove();
}
void Rectangle::Reordered() {
    TellCanvas();
    TellLayout();
}
void Rectangle::ParentResized() {
    Update(true);
    TellCanvas();
}
void Rectangle::OnLoaded() { Update(true); }
void Rectangle::OnEnabled() { Reordered(); }
void Rectangle::OnDisabled() { Reordered(); }

Rectangle& Rectangle::Of(SceneObject& object) {
    if (object.Rectangle()) return *object.Rectangle();
    // Parents come first, so the new rectangle already has one to relate to.
    if (SceneObject* parent = object.Parent(); parent && parent->GetInParents<engine::Canvas>()) Of(*parent);
    // With the default anchors the anchor point is zero below a parent with a central pivot, so
    // the local position can serve as the anchored one.
    return *object.Add<Rectangle>([](Rectangle& made) { made._anchoredPosition = made.Node().LocalPosition(); });
}

// ---- what lies above ------------------------------------------------------------------------------------

Canvas* Rectangle::Canvas() const { return Node().GetInParents<engine::Canvas>(); }

Vector2 Rectangle::FromScreen(Vector2 screenPoint) const {
    const engine::Canvas* canvas = Canvas();
    const Camera* camera = canvas ? canvas->ViewingCamera() : Camera::Main();
    return camera ? Node().ToLocal(camera->ToWorld(screenPoint)) : Vector2(0, 0);
}

CanvasPicture* Rectangle::Picture() const {
    // Starts at the object itself, so a canvas finds its own picture. A canvas that is switched
    // off is not in _parts and is passed over.
    for (const SceneObject* object = &Node(); object; object = object->Parent())
        if (object->Rectangle() && object->Rectangle()->_parts.Canvas)
            return object->Rectangle()->_parts.Canvas->_picture.get();
    return nullptr;
}

void Rectangle::TellCanvas() {
    if (CanvasPicture* picture = Picture()) picture->TreeChanged();
}

void Rectangle::TellCanvasOfMove() {
    if (_parts.Canvas) return;  // a canvas may go where it likes
    if (CanvasPicture* picture = Picture()) picture->Moved(*this);
}

void Rectangle::TellLayout() { LayoutPass::Mark(*this); }

}  // namespace engine
