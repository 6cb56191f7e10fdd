/*
 * Turns the horizontal distance between the item's centre and the carousel's focus zone into a
 * nearness from 0 to 1, and blends alpha and scale by it in each frame. Questions of index and
 * focus are passed on to the carousel, which is looked up among the parents on first use.
 */
#include "presentation/widgets/CarouselScrollViewItem.h"

#include "presentation/animation/AnimationEasing.h"
#include "presentation/widgets/CarouselScrollView.h"

COMPONENT(CarouselScrollViewItem, Component, Content, (TargetCanvasGroup, OptionalReference), AnimateFade,
          FadeStartDistance, FadeEndDistance, UnfocusedAlpha, FocusedAlpha, AnimateScale, ScaleStartDistance,
          ScaleEndDistance, ScaleFocused, ScaleUnfocused, CurveScaleEasing)

namespace {
// 1 up to the start, 0 from the end on.
float Nearness(float distance, float start, float end) {
    // Both limits are tested before the division, so equal ones make a plain step and no division
    // by zero. With a start of 100 and an end of 300, a distance of 150 gives 0.75.
    if (distance <= start) return 1;
    if (distance >= end) return 0;
    return 1 - (distance - start) / (end - start);
}
}  // namespace

CarouselScrollView& CarouselScrollViewItem::Carousel() const {
    if (!_carousel) _carousel = Node().GetInParents<CarouselScrollView>();
    return *_carousel;
}

int CarouselScrollViewItem::Index() const { return Carousel().GetIndexOfItem(this); }
bool CarouselScrollViewItem::IsFocused() const { return Carousel().GetFocusedItem() == this; }
bool CarouselScrollViewItem::IsCurrent() const { return Carousel().CurrentItemIndex() == Index(); }
float CarouselScrollViewItem::OffsetFromCenter() const { return CenterPositionX() - Carousel().FocusPositionX(); }

void CarouselScrollViewItem::OnFrame() {
    if (!AnimateFade && !AnimateScale) return;
    const float distance = DistanceFromCenter();
    if (AnimateFade && TargetCanvasGroup) {
        const float nearness = Nearness(distance, FadeStartDistance, FadeEndDistance);
        TargetCanvasGroup->Alpha = std::lerp(UnfocusedAlpha, FocusedAlpha, nearness);
    }
    if (AnimateScale) {
        float nearness = Nearness(distance, ScaleStartDistance, ScaleEndDistance);
        // The curve shapes only the way between. At both ends the scale is exactly the focused or
        // the unfocused one, whatever the curve gives there.
        if (nearness > 0 && nearness < 1) nearness = AnimationEasing::CalculateCurve(CurveScaleEasing, nearness);
        const float scale = std::lerp(ScaleUnfocused, ScaleFocused, nearness);
        Content->Node().SetLocalScale(Vector3(scale, scale, 1));
    }
}
