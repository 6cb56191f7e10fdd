/*
 * Blends size, position and anchors of the target between two sets of values. Init reads the
 * target's own, OnBegin settles both ends for the run, and each update mixes them by the progress.
 */
#include "presentation/animation/transitions/AnimationMorphRectTransform.h"

ENUMERATION(RectType, RectTransform, DefaultRect)
RECORD(RectInfo, void, Rect, (TargetRectTransform, OptionalReference))
RECORD(MorphInfo, void, StartRect, EndRect)
COMPONENT(AnimationMorphRectTransform, AnimationInOut, MorphInInfo, UseDifferentMorphOutPosition, MorphOutInfo)

RectTransformValues RectTransformValues::Of(const Rectangle& rectangle) {
    return {rectangle.SizeDelta(), rectangle.AnchoredPosition(), rectangle.AnchorMin(), rectangle.AnchorMax()};
}

void AnimationMorphRectTransform::ResetToDefaultState() {
    // Both ends are the same, so the progress does not matter here.
    if (HasInitiated) Blend(_defaultValues, _defaultValues, 0);
}

void AnimationMorphRectTransform::OnBegin() {
    const MorphInfo& morph = !IsIn && UseDifferentMorphOutPosition ? MorphOutInfo : MorphInInfo;
    // Taken once per run: a rectangle that moves afterwards is not followed.
    _currentStartValues = ValuesOf(morph.StartRect);
    _currentEndValues = ValuesOf(morph.EndRect);
}

RectTransformValues AnimationMorphRectTransform::ValuesOf(const RectInfo& info) const {
    const bool isAnother = info.Rect == RectType::RectTransform && info.TargetRectTransform;
    // Falls back to the target's own values if no other rectangle is set. The values are relative
    // to a parent, so under a different one the target may not land on the other rectangle.
    return isAnother ? RectTransformValues::Of(*info.TargetRectTransform) : _defaultValues;
}

void AnimationMorphRectTransform::Blend(const RectTransformValues& start, const RectTransformValues& end,
                                        float progress) {
    Rectangle& target = Rectangle::Of(TargetObject());
    target.SetSizeDelta(glm::mix(start.SizeDelta, end.SizeDelta, progress));
    target.SetAnchoredPosition(glm::mix(start.AnchoredPosition, end.AnchoredPosition, progress));
    target.SetAnchorMin(glm::mix(start.AnchorMin, end.AnchorMin, progress));
    target.SetAnchorMax(glm::mix(start.AnchorMax, end.AnchorMax, progress));
}
