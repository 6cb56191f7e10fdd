#pragma once
#include "engine/ui/Pointer.h"
#include "engine/ui/Rectangle.h"

namespace engine {

// Moves its content behind a viewport. Code may move the content at any time, also during a drag.
class ScrollView : public Component, public PointerHandler {
public:
    enum class Movement { Free, Elastic, Clamped };
    Ref<Rectangle> Content;
    Ref<Rectangle> Viewport;  // none: the own rectangle
    bool Horizontal = true, Vertical = true;
    Movement Moves = Movement::Elastic;
    float WheelStep = 30;
    Vector2 Velocity{0, 0};  // canvas units per second

    Vector2 Share() const;  // per axis: 0 shows the left or lower end, 1 the right or upper one
    void SetShare(Vector2 share);
    void StopMovement() { Velocity = {0, 0}; }

    bool Handles(PointerEvent::Kind kind) const override;
    void OnDragPossible(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScrollWheel(const PointerEvent& event) override;
    void OnEnabled() override;
    void OnDisabled() override;
    virtual void Settle();  // after the tasks, before the late frame

private:
    const Rectangle& View() const;
    Rect ContentArea() const;  // in the viewport's frame
    Vector2 Gap(Vector2 moved) const;
    void MoveContent(Vector2 position);
    void Glide(float delta);

    bool _dragging = false;
    int _pointer = 0;
    Vector2 _dragStart{0, 0}, _contentStart{0, 0};
    Vector2 _lastPosition{0, 0};  // after the last drag event
    Vector2 _dragged{0, 0};       // in this frame, by the finger alone
};

}  // namespace engine
