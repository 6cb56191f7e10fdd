/*
 * Slides the target between its place and a point off the canvas or at a given offset. OnBegin
 * puts it back in its place and has WayOut measure the distance, then UpdateAnimation adds a share
 * of that distance to the place. Place and SetPlace hide whether the target has a rectangle, so
 * both must use the same kind of position.
 */
#include "presentation/animation/transitions/AnimationSlide.h"

ENUMERATION(SlideType, Custom, Left, Right, Top, Bottom)
RECORD(SlideInfo, void, SlideDirection, Offset, Invert)
COMPONENT(AnimationSlide, AnimationInOut, SlideInInfo, UseDifferentSlideOutPosition, SlideOutInfo)

namespace {
// What a rectangle covers, in the frame of another object.
Rect AreaSeenFrom(const SceneObject& frame, const Rectangle& rectangle) {
    const std::array<Vector2, 4> corners = rectangle.WorldCorners();
    const Vector2 one = frame.ToLocal(corners[0]), other = frame.ToLocal(corners[2]);
    // The smaller corner and the absolute size keep the area valid even if the frame mirrors the
    // corners.
    return {glm::min(one, other), glm::abs(other - one)};
}
}  // namespace

void AnimationSlide::SetDefaultPosition(Vector2 position) {
    TargetObject().SetLocalPosition(position);
    // Read back through Place, because the anchored position can differ from the local one just
    // set.
    _defaultPosition = Place();
}

void AnimationSlide::ResetToDefaultState() {
    if (HasInitiated) SetPlace(_defaultPosition);
}

void AnimationSlide::OnBegin() {
    SetPlace(_defaultPosition);  // the way is measured from here
    _wayOut = WayOut(!IsIn && UseDifferentSlideOutPosition ? SlideOutInfo : SlideInInfo);
}

void AnimationSlide::UpdateAnimation() {
    const bool isInverted = (IsIn ? SlideInInfo : SlideOutInfo).Invert;
    const float progress = AnimationProgress();
    // At progress 0 the target is the whole way out and at 1 in its place; inverted, the other way
    // round.
    SetPlace(_defaultPosition + _wayOut * (isInverted ? progress : 1 - progress));
}

Vector2 AnimationSlide::Place() const {
    const SceneObject& target = TargetObject();
    return target.Rectangle() ? target.Rectangle()->AnchoredPosition() : target.LocalPosition();
}

void AnimationSlide::SetPlace(Vector2 place) {
    SceneObject& target = TargetObject();
    if (target.Rectangle())
        target.Rectangle()->SetAnchoredPosition(place);
    else
        target.SetLocalPosition(place);
}

Vector2 AnimationSlide::WayOut(const SlideInfo& info) const {
    const SceneObject& target = TargetObject();
    const Canvas* canvas = target.Parent() ? target.Parent()->GetInParents<Canvas>() : nullptr;
    // Without a canvas above it or a rectangle of its own there is no edge to measure to, so the
    // offset serves for every direction.
    if (info.SlideDirection == SlideType::Custom || !canvas || !target.Rectangle()) return info.Offset;

    // In the canvas's units: a parent that is just growing from nothing has no units to measure in.
    const Rect screen = canvas->Rectangle()->Local();
    const Rect own = AreaSeenFrom(canvas->Node(), *target.Rectangle());
    switch (info.SlideDirection) {
        // On a canvas from -500 to 500, a target from -50 to 50 moves by -550, which brings its
        // right edge to -500, just out of view.
        case SlideType::Left: return {screen.Min.x - own.Max().x, 0};
        case SlideType::Right: return {screen.Max().x - own.Min.x, 0};
        case SlideType::Top: return {0, screen.Max().y - own.Min.y};
        default: return {0, screen.Min.y - own.Max().y};
    }
}
