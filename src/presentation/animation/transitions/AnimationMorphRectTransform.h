#pragma once
#include "presentation/animation/AnimationInOut.h"

enum class RectType { RectTransform, DefaultRect };

// One end of a morph: another rectangle, or the target's own at rest.
struct RectInfo {
    RectType Rect = RectType::DefaultRect;
    Ref<Rectangle> TargetRectTransform;
};

struct MorphInfo {
    RectInfo StartRect, EndRect;
};

// All that places a rectangle below its parent.
struct RectTransformValues {
    Vector2 SizeDelta{0, 0}, AnchoredPosition{0, 0}, AnchorMin{0, 0}, AnchorMax{0, 0};

    static RectTransformValues Of(const Rectangle& rectangle);
};

// Gives its target the size and place of one rectangle, then of another; out it goes from the end to the start.
class AnimationMorphRectTransform : public AnimationInOut {
public:
    MorphInfo MorphInInfo;
    bool UseDifferentMorphOutPosition = false;
    MorphInfo MorphOutInfo;

    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultValues = RectTransformValues::Of(Rectangle::Of(TargetObject())); }
    void OnBegin() override;
    void UpdateAnimation() override { Blend(_currentStartValues, _currentEndValues, AnimationProgress()); }

private:
    RectTransformValues ValuesOf(const RectInfo& info) const;
    void Blend(const RectTransformValues& start, const RectTransformValues& end, float progress);

    RectTransformValues _defaultValues, _currentStartValues, _currentEndValues;
};
