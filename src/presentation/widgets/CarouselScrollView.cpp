#include "presentation/widgets/CarouselScrollView.h"

COMPONENT(CarouselScrollView, Component, (ButtonLeft, OptionalReference), (ButtonRight, OptionalReference),
          RectFocusZone, MoveSpeed, StickToClosestItem, AlwaysStickToCenterOfItem, ItemCount, CurrentItemIndex,
          MoveCarouselByIncrement, StickToClosest)

namespace {
constexpr float SnapBelowSpeed = 75;   // units per second
constexpr float ArrivedWithin = 5;     // units
constexpr float BrakingWay = 50;       // units
constexpr float SlowestGlide = 0.15f;  // share of the full speed
constexpr float LongestTap = 10;       // pixels between press and release
}  // namespace

void CarouselScrollView::OnFrame() {
    CollectItems();
    EndDrag();
    MoveToTarget();
    ShowArrows();
}

// ---- items -----------------------------------------------------------------------------------------

void CarouselScrollView::CollectItems() {
    const SceneObject& content = ScrollRect().Content->Node();
    // While the carousel is hidden, no item is active.
    if (content.ChildCount() == _lastItemCount || !content.IsActive()) return;
    _lastItemCount = content.ChildCount();
    const std::vector<CarouselScrollViewItem*> items = content.GetAllInChildren<CarouselScrollViewItem>();
    _items.assign(items.begin(), items.end());
    if (!_currentItem && !_items.empty()) _currentItem = _items.front();
    Canvas::SettleLayouts();  // new items must stand in their places before a way to them is measured
}

int CarouselScrollView::GetIndexOfItem(const CarouselScrollViewItem* item) const {
    for (int i = 0; item && i < ItemCount(); ++i)
        if (_items[size_t(i)].Get() == item) return i;
    return -1;
}

CarouselScrollViewItem* CarouselScrollView::GetFocusedItem() const {
    CarouselScrollViewItem* focused = nullptr;
    float nearest = 0;
    for (CarouselScrollViewItem* item : _items) {
        if (!item) continue;
        const float distance = item->DistanceFromCenter();
        if (focused && distance >= nearest) continue;
        focused = item;
        nearest = distance;
    }
    return focused;
}

CarouselScrollViewItem* CarouselScrollView::CurrentItem() const {
    return CurrentItemIndex() >= 0 ? _currentItem.Get() : nullptr;
}

void CarouselScrollView::ShowArrows() {
    if (!ButtonLeft && !ButtonRight) return;
    const int focused = GetIndexOfItem(GetFocusedItem());
    if (ButtonLeft) ButtonLeft->SetActive(focused > 0);
    if (ButtonRight) ButtonRight->SetActive(focused >= 0 && focused < ItemCount() - 1);
}

// ---- moves -----------------------------------------------------------------------------------------

void CarouselScrollView::MoveCarouselToIndex(int index, std::function<void()> onMoved, float speedRatio) {
    if (_items.empty()) return;
    _currentItem = _moveToTarget = _items[size_t(std::clamp(index, 0, ItemCount() - 1))];
    _onMovedAction = std::move(onMoved);
    _moveSpeedRatio = speedRatio;
    _isScrolling = !_heldBy.empty();  // the end of an earlier drag or tap must not snap this move back
}

void CarouselScrollView::MoveCarouselToItem(const CarouselScrollViewItem* item, std::function<void()> onMoved,
                                            float speedRatio) {
    CollectItems();
    const int index = GetIndexOfItem(item);
    if (index >= 0) MoveCarouselToIndex(index, std::move(onMoved), speedRatio);
}

void CarouselScrollView::MoveCarouselByIncrement(int increment) {
    if (CurrentItem()) MoveCarouselToIndex(GetIndexOfItem(GetFocusedItem()) + increment);
}

void CarouselScrollView::StickToClosest() {
    _currentItem = _moveToTarget = GetFocusedItem();
    _moveSpeedRatio = 1;  // it glides, also when the last move was a jump
}

void CarouselScrollView::MoveToTarget() {
    if (!_moveToTarget) return;
    ScrollRect().StopMovement();
    const float way = FocusPositionX() - _moveToTarget->Node().Position().x;
    if (!AlwaysStickToCenterOfItem) {
        const bool coversLeftEdge = way < 0 && _moveToTarget->LeftPositionX() < LeftFocusPositionX();
        const bool coversRightEdge = way > 0 && _moveToTarget->RightPositionX() > RightFocusPositionX();
        if (coversLeftEdge || coversRightEdge) return EndMove(0);
    }
    const float distance = std::abs(way);
    if (distance < ArrivedWithin || _moveSpeedRatio <= 0) return EndMove(way);

    const float brake = std::clamp(distance / BrakingWay, SlowestGlide, 1.f);
    const float step = std::min(_moveSpeedRatio * MoveSpeed * Time::Delta() * brake, distance);
    ScrollRect().Content->Node().MoveInWorld({std::copysign(step, way), 0});
}

void CarouselScrollView::EndMove(float correction) {
    ScrollRect().Content->Node().MoveInWorld({correction, 0});
    _moveToTarget = nullptr;
    // Last, since it may start the next move.
    if (const std::function<void()> onMoved = std::exchange(_onMovedAction, nullptr)) onMoved();
}

// ---- the pointer -----------------------------------------------------------------------------------

bool CarouselScrollView::Handles(PointerEvent::Kind kind) const {
    using enum PointerEvent::Kind;
    return kind == Down || kind == Up || kind == BeginDrag || kind == PointerEvent::Kind::EndDrag || kind == Scroll;
}

void CarouselScrollView::Grab(const PointerEvent& event) {
    _moveToTarget = nullptr;
    _isScrolling = true;
    _heldBy.insert(event.Pointer);
}

void CarouselScrollView::OnPointerDown(const PointerEvent& event) { Grab(event); }

// A drag may also begin on a button of an item, which has taken the press.
void CarouselScrollView::OnBeginDrag(const PointerEvent& event) { Grab(event); }

void CarouselScrollView::OnPointerUp(const PointerEvent& event) {
    _heldBy.erase(event.Pointer);
    if (!_heldBy.empty() || glm::distance(event.Position, event.PressPosition) > LongestTap) return;
    const CarouselScrollViewItem* focused = GetFocusedItem();
    // A copy: the action may replace itself.
    if (const std::function<void()> clicked = focused ? focused->ClickedAction : nullptr) clicked();
}

void CarouselScrollView::EndDrag() {
    if (!StickToClosestItem || !_isScrolling || !_heldBy.empty()) return;
    if (glm::length(ScrollRect().Velocity) >= SnapBelowSpeed) return;
    _isScrolling = false;
    StickToClosest();
}

// A touchpad or a fine wheel reports small parts of a notch. They move the strip a little, and it glides back.
void CarouselScrollView::OnScrollWheel(const PointerEvent& event) {
    if (event.Delta.y * _turnedWheel < 0) _turnedWheel = 0;
    _turnedWheel += event.Delta.y;
    const int notches = int(_turnedWheel);
    _turnedWheel -= float(notches);
    const int from = GetIndexOfItem(_moveToTarget ? _moveToTarget.Get() : GetFocusedItem());
    MoveCarouselToIndex(from - notches);
}
