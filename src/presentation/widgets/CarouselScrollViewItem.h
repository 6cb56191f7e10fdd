#pragma once
#include <functional>

#include "engine/Engine.h"
#include "foundation/Engine.h"

class CarouselScrollView;

// One item of a carousel. It fades and shrinks with its distance from the middle, in world units.
class CarouselScrollViewItem : public Component {
public:
    Ref<Rectangle> Content;  // its extent, and what is scaled
    Ref<CanvasGroup> TargetCanvasGroup;

    bool AnimateFade = false;
    float FadeStartDistance = 0, FadeEndDistance = 0;
    float UnfocusedAlpha = 0, FocusedAlpha = 1;

    bool AnimateScale = false;
    float ScaleStartDistance = 0, ScaleEndDistance = 0;
    float ScaleFocused = 1, ScaleUnfocused = 1;
    std::shared_ptr<Curve> CurveScaleEasing;  // none: linear

    std::function<void()> ClickedAction;  // on a tap anywhere on the strip, while this one is focused

    CarouselScrollView& Carousel() const;
    int Index() const;  // -1 until the carousel has collected it
    bool IsFocused() const;
    bool IsCurrent() const;

    float LeftPositionX() const { return Content->WorldCorners()[0].x; }
    float RightPositionX() const { return Content->WorldCorners()[2].x; }
    float CenterPositionX() const { return Content->Node().ToWorld(Content->Local().Center()).x; }
    float OffsetFromCenter() const;
    float DistanceFromCenter() const { return std::abs(OffsetFromCenter()); }

    void OnFrame() override;

private:
    mutable Ref<CarouselScrollView> _carousel;
};
