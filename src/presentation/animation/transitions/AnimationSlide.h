#pragma once
#include "presentation/animation/AnimationInOut.h"

enum class SlideType { Custom, Left, Right, Top, Bottom };

struct SlideInfo {
    SlideType SlideDirection = SlideType::Custom;  // just beyond this edge of the canvas, or by the offset
    Vector2 Offset{0, 0};
    bool Invert = false;  // in, it leaves its place; out, it comes back
};

// Slides its target into its place, and out of it. It works in anchored positions and measures the way anew for
// each run, so that it still fits after the window was resized.
class AnimationSlide : public AnimationInOut {
public:
    SlideInfo SlideInInfo;
    bool UseDifferentSlideOutPosition = false;
    SlideInfo SlideOutInfo;

    void SetDefaultPosition(Vector2 position);  // puts the target at this local position, which is its place from now
    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultPosition = Place(); }
    void OnBegin() override;
    void UpdateAnimation() override;

private:
    Vector2 Place() const;
    void SetPlace(Vector2 place);
    Vector2 WayOut(const SlideInfo& info) const;

    Vector2 _defaultPosition{0, 0};
    Vector2 _wayOut{0, 0};  // of this run
};
