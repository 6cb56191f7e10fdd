/*
 * Slides a scroll view's content in a straight line until a target stands in the middle of the
 * viewport. ScrollTo notes the start and the room there is to scroll, and OnFrame blends from that
 * start to the destination, worked out anew while the target exists.
 */
#include "presentation/widgets/UIAutoScrollRect.h"

COMPONENT(UIAutoScrollRect, Component, ScrollDuration, Vertical, Horizontal, DestinationOffset)

Rectangle& UIAutoScrollRect::Viewport() const {
    return ScrollRect().Viewport ? *ScrollRect().Viewport : Rectangle::Of(Node());
}

void UIAutoScrollRect::ScrollTo(SceneObject* target, Vector2 offset) {
    if (!target) return;
    Canvas::SettleLayouts();  // a list that was filled in this frame has no size yet
    _targetTransform = target;
    _offset = offset;
    _scrollOrigin = Content().AnchoredPosition();
    _maxScroll = Content().Size() - Viewport().Size();
    _scrollDestination = Destination();
    _elapsedTime = 0;
    _isScrolling = (Vertical && _maxScroll.y > 0) || (Horizontal && _maxScroll.x > 0);
}

void UIAutoScrollRect::OnFrame() {
    if (!_isScrolling) return;
    // Tested before time is added, so a duration of 0 jumps to the end here and never reaches the
    // division below.
    if (_elapsedTime >= ScrollDuration) {
        _isScrolling = false;
        return Content().SetAnchoredPosition(_scrollDestination);
    }
    if (_targetTransform) _scrollDestination = Destination();  // the list may be rebuilt meanwhile
    _elapsedTime += Time::Delta();
    const float share = std::min(_elapsedTime / ScrollDuration, 1.f);
    Content().SetAnchoredPosition(glm::mix(_scrollOrigin, _scrollDestination, share));
}

Vector2 UIAutoScrollRect::Destination() const {
    // A child at y = -700 in a viewport 400 high, without an offset, gives 700 - 200 = 500. The
    // clamp then keeps it between 0 and the room to scroll.
    const Vector2 centered = _offset - _targetTransform->LocalPosition() - Viewport().Size() / 2.f;
    Vector2 destination = _scrollOrigin;
    if (Horizontal && _maxScroll.x > 0) destination.x = std::clamp(centered.x, 0.f, _maxScroll.x);
    if (Vertical && _maxScroll.y > 0) destination.y = std::clamp(centered.y, 0.f, _maxScroll.y);
    // Added after the clamp, and so not held to its limits.
    return destination + DestinationOffset;
}
