#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Beside a scroll view: brings an element to its middle. The content's pivot is at its top, or its right edge.
class UIAutoScrollRect : public Component {
public:
    float ScrollDuration = 0.1f;  // seconds of game time
    bool Vertical = true;
    bool Horizontal = false;
    Vector2 DestinationOffset{0, 0};

    ScrollView& ScrollRect() const { return *Ref(Get<ScrollView>()); }
    Rectangle& Content() const { return *ScrollRect().Content; }
    Rectangle& Viewport() const;

    void ScrollTo(SceneObject* target, Vector2 offset = {0, 0});  // a child of the content

    void OnFrame() override;

private:
    Vector2 Destination() const;

    bool _isScrolling = false;
    float _elapsedTime = 0;
    Ref<SceneObject> _targetTransform;
    Vector2 _offset{0, 0};
    Vector2 _scrollOrigin{0, 0}, _scrollDestination{0, 0};  // of the content
    Vector2 _maxScroll{0, 0};
};
