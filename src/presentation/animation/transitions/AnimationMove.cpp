/*
 * Moves the target between two places, in world or local positions, with an optional arc. Init
 * notes the rest in both frames, OnBegin fixes the ends and the arc for the run, and
 * UpdateAnimation mixes them.
 */
#include "presentation/animation/transitions/AnimationMove.h"

ENUMERATION(PositionType, Transform, CustomPosition, DefaultPosition)
RECORD(PositionInfo, void, Position, (TransformPosition, OptionalReference), CustomPosition)
RECORD(MoveInfo, void, StartPosition, EndPosition, LobeHeight)
COMPONENT(AnimationMove, AnimationInOut, MoveByWorldPosition, MoveInInfo, UseDifferentMoveOutPosition, MoveOutInfo)

bool AnimationMove::IsAtDefaultPosition() const {
    // Before Init nothing has been moved by this animation, so it counts as at rest.
    return !HasInitiated || Same(TargetObject().LocalPosition(), _defaultLocalPosition);
}

void AnimationMove::ResetToDefaultState() {
    if (!HasInitiated) return;
    TargetObject().SetLocalPosition(_defaultLocalPosition);
    // The parent may have moved since, so the world position is read again once the local one is
    // back.
    _defaultPosition = TargetObject().Position();
}

void AnimationMove::Init() {
    _defaultLocalPosition = TargetObject().LocalPosition();
    _defaultPosition = TargetObject().Position();
}

void AnimationMove::OnBegin() {
    const MoveInfo& way = !IsIn && UseDifferentMoveOutPosition ? MoveOutInfo : MoveInInfo;
    _currentStartPosition = PlaceOf(way.StartPosition);
    _currentEndPosition = PlaceOf(way.EndPosition);
    _currentLobeHeight = std::max(way.LobeHeight, 0.f);
}

void AnimationMove::UpdateAnimation() {
    const float progress = AnimationProgress();
    Vector2 position = glm::mix(_currentStartPosition, _currentEndPosition, progress);
    // A parabola that is 0 at both ends and highest halfway: a height of 2 adds 1.5 at progress
    // 0.25 and 2 at 0.5.
    position.y += _currentLobeHeight * 4 * progress * (1 - progress);
    if (MoveByWorldPosition)
        TargetObject().SetPosition(position);
    else
        TargetObject().SetLocalPosition(position);
}

Vector2 AnimationMove::PlaceOf(const PositionInfo& info) const {
    if (info.Position == PositionType::CustomPosition) return info.CustomPosition;
    // A Transform without an object falls through to the rest position.
    if (info.Position == PositionType::Transform && info.TransformPosition)
        return MoveByWorldPosition ? info.TransformPosition->Position() : info.TransformPosition->LocalPosition();
    return MoveByWorldPosition ? _defaultPosition : _defaultLocalPosition;
}
