#pragma once
#include <functional>
#include <set>

#include "presentation/widgets/CarouselScrollViewItem.h"

// Beside a horizontal scroll view: makes it come to rest with one item in the middle of a focus zone.
class CarouselScrollView : public Component, public PointerHandler {
public:
    Ref<SceneObject> ButtonLeft, ButtonRight;  // shown while there is more on their side; or none
    Ref<Rectangle> RectFocusZone;
    float MoveSpeed = 500;  // world units per second
    bool StickToClosestItem = true;
    bool AlwaysStickToCenterOfItem = true;  // else a wide item is reached as soon as it covers the zone's near edge

    ScrollView& ScrollRect() const { return *Ref(Get<ScrollView>()); }
    float FocusPositionX() const { return RectFocusZone->Node().Position().x; }
    float LeftFocusPositionX() const { return RectFocusZone->WorldCorners()[0].x; }
    float RightFocusPositionX() const { return RectFocusZone->WorldCorners()[2].x; }

    int ItemCount() const { return int(_items.size()); }
    int GetIndexOfItem(const CarouselScrollViewItem* item) const;  // -1 when it is none of these
    CarouselScrollViewItem* GetFocusedItem() const;                // the nearest to the middle, as things stand
    CarouselScrollViewItem* CurrentItem() const;                   // the one that it rests on or moves to
    int CurrentItemIndex() const { return GetIndexOfItem(_currentItem); }
    CarouselScrollViewItem* CurrentMoveToTarget() const { return _moveToTarget; }

    // A speed ratio of 0 jumps, in the next frame. An earlier `onMoved` that has not run yet is dropped.
    void MoveCarouselToIndex(int index, std::function<void()> onMoved = nullptr, float speedRatio = 1);
    void MoveCarouselToItem(const CarouselScrollViewItem* item, std::function<void()> onMoved = nullptr,
                            float speedRatio = 1);
    void MoveCarouselByIncrement(int increment);
    void StickToClosest();

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override { _heldBy.erase(event.Pointer); }
    void OnScrollWheel(const PointerEvent& event) override;
    void OnDisabled() override { _heldBy.clear(); }
    void OnFrame() override;

private:
    void CollectItems();
    void EndDrag();
    void MoveToTarget();
    void EndMove(float correction);
    void ShowArrows();
    void Grab(const PointerEvent& event);

    std::vector<Ref<CarouselScrollViewItem>> _items;
    int _lastItemCount = -1;  // children of the content when the items were collected
    Ref<CarouselScrollViewItem> _currentItem, _moveToTarget;
    float _moveSpeedRatio = 1;
    std::function<void()> _onMovedAction;
    bool _isScrolling = false;  // from a press until its momentum has died down
    std::set<int> _heldBy;      // pointers
    float _turnedWheel = 0;     // since its last whole notch
};
