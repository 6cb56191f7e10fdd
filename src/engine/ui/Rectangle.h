#pragma once
#include <array>

#include "engine/core/Component.h"

namespace engine {

class Canvas;
class CanvasGroup;
class CanvasPicture;
class Graphic;
class LayoutElement;
class LayoutGroup;
class RectangleMask;
class SizeFitter;

// The place of an element below a canvas, relative to its parent's rectangle. It owns the object's
// local x and y; writing those recomputes the anchored position.
class Rectangle : public Component {
public:
    Vector2 AnchorMin() const { return _anchorMin; }  // shares of the parent's rectangle
    Vector2 AnchorMax() const { return _anchorMax; }
    void SetAnchorMin(Vector2);  // keeps anchored position and size delta: the rectangle moves
    void SetAnchorMax(Vector2);
    Vector2 SizeDelta() const { return _sizeDelta; }  // beyond what the anchors span
    void SetSizeDelta(Vector2);
    Vector2 AnchoredPosition() const { return _anchoredPosition; }  // pivot, from the anchors
    void SetAnchoredPosition(Vector2);
    Vector2 Pivot() const { return _pivot; }  // shares of the own size
    void SetPivot(Vector2);
    Vector2 OffsetMin() const;  // lower left corner from the lower anchor
    Vector2 OffsetMax() const;
    void SetOffsetMin(Vector2);
    void SetOffsetMax(Vector2);

    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    Vector2 Size() const;
    void SetSize(Vector2);                          // whatever the anchors are
    Rect Local() const;                             // in the own frame, pivot at zero
    std::array<Vector2, 4> WorldCorners() const;    // bottom left, top left, top right, bottom right
    engine::Canvas* Canvas() const;                 // the nearest one above
    Vector2 FromScreen(Vector2 screenPoint) const;  // into the own frame

    // The object's own. When it has none, one is made at its place, and for all between it and its canvas.
    static Rectangle& Of(SceneObject& object);

    void OnLoaded() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    REFLECTS(Rectangle);
    friend class SceneObject;
    friend struct SceneObjectAccess;
    friend class Canvas;
    friend class CanvasGroup;
    friend class CanvasPicture;
    friend class Graphic;
    friend class LayoutPass;
    friend class LayoutPart;
    friend class RectangleMask;
    friend class Selectable;

    void PoseWritten();    // the node was placed by its position
    void ParentResized();  // it has got a new one
    void Turned();         // or scaled
    void Reordered();      // among its siblings
    // The canvas above must look at its tree anew: something came or went.
    void TellCanvas();
    // At this branch only: it was moved, turned or sized.
    void TellCanvasOfMove();
    CanvasPicture* Picture() const;  // that it is part of
    // Layouts above must settle anew: a child or its size changed.
    void TellLayout();

    void Update(bool resized);
    void PlaceAnew(const Rect& parent, bool resized);
    Rect Parent() const;  // in the parent's own frame; without size where there is none
    Rect LocalIn(const Rect& parent) const;
    Vector2 AnchorPoint(const Rect& parent) const;

    // What is on this object and switched on, kept here because every pass asks for it.
    struct {
        engine::Canvas* Canvas = nullptr;
        CanvasGroup* Group = nullptr;
        RectangleMask* Mask = nullptr;
        engine::Graphic* Graphic = nullptr;
        LayoutGroup* Layout = nullptr;
        SizeFitter* Fitter = nullptr;
        LayoutElement* Element = nullptr;
    } _parts;
    // Where its branch of the tree begins in the canvas's picture.
    struct Entry {
        uint32_t Element = 0, Branch = 0;
        int BranchAbove = 0;
    } _entry;

    Vector2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f};
    Vector2 _pivot{0.5f, 0.5f};
    Vector2 _sizeDelta{100, 100};
    Vector2 _anchoredPosition{0, 0};
};

}  // namespace engine
