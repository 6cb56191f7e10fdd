/*
 * Shortens a beam to the nearest collider in its detector and restores the full length when there
 * is none. Triggers keep the list of obstacles, and each frame picks the nearest and resizes
 * picture, hurting box and end piece together.
 */
#include "hazards/beams/LaserRed.h"

#include "foundation/EngineExtensions.h"

COMPONENT(LaserRed, ResizableObject, LaserSprite, DetectorCollider, HurtCollider, LaserStart,
          (LaserEnd, OptionalReference))

void LaserRed::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    ChangeColliderSize(Size());
    _touchingColliders.Clear();
}

void LaserRed::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    // The detector keeps the full length while the beam is short, so obstacles further back are
    // already known when the nearest one leaves.
    DetectorCollider->SetSize({Size().x, 1});
    // The start must be moved before the beam is resized, which measures from it.
    SetLocalPosition(*LaserStart, -Size().x / 2, Axes::X);
    ChangeColliderSize(Size());
}

void LaserRed::ChangeColliderSize(Vector2 newSize) {
    constexpr float DrawnWidth = 15, HurtingWidth = 5;
    float length = newSize.x, start = LaserStart->LocalPosition().x;
    LaserSprite->Size = {DrawnWidth, length};
    HurtCollider->SetSize({HurtingWidth, length});
    // The picture is centred between the ends: from a start at -50, a length of 40 puts its middle
    // at -30 and the end at -10.
    SetLocalPosition(LaserSprite->Node(), start + length / 2, Axes::X);
    if (LaserEnd) SetLocalPosition(*LaserEnd, start + length, Axes::X);
}

void LaserRed::OnTriggerEntered(Collider& other) {
    // The beam's own colliders lie in the detector too and would otherwise count as obstacles.
    bool isOwn = other.Node().IsBelow(&Node());
    if (!isOwn && IsAffectingLayer(other.Node().Layer())) _touchingColliders.Add(other);
}

void LaserRed::OnTriggerExited(Collider& other) { _touchingColliders.Remove(other); }

void LaserRed::OnFrame() {
    if (_touchingColliders.IsEmpty()) return ChangeColliderSize(Size());

    Vector2 start = LaserStart->Position();
    auto distance = [&](const Ref<Collider>& collider) { return GetDistance(collider->Node().Position(), start); };
    // Needs at least one living collider, hence the return above. Squared distances give the same
    // order as true ones.
    const Collider& nearest = **std::ranges::min_element(_touchingColliders.Living(), {}, distance);
    ChangeColliderSize({LengthUpTo(nearest), Size().y});
}

// About to its near edge.
float LaserRed::LengthUpTo(const Collider& obstacle) const {
    Vector2 start = LaserStart->Position(), middle = obstacle.Node().Position();
    float distance = glm::distance(start, middle);
    Vector2 end = start + Node().Right() * distance;
    float besideMiddle = end.x - middle.x;
    float halfWidth = obstacle.Bounds().Width() / 2;
    // The beam gets neither a negative length nor one beyond the zone.
    return std::clamp(distance - (halfWidth - besideMiddle), 0.f, Size().x);
}
