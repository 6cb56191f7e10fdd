/*
 * Turns the gravity of bodies that enter while it is activated and rights it when they leave. The
 * colliders inside are remembered so that a zone that is terminated can right them itself.
 */
#include "hazards/aids/GravityZone.h"

#include "presentation/animation/SpriteAnimation.h"
#include "simulation/ball/Vazi.h"

COMPONENT(GravityZone, ResizableObject, Sprite, AnimationUp, AnimationDown, Trigger)

void GravityZone::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    ResizableObject::PostInitObjectLinking(inPlayMode, objects);
    SetVisual();  // it may be asleep
}

// A zone that goes is told of no exits.
void GravityZone::Terminate() {
    ResizableObject::Terminate();
    for (Collider* collider : _inside.Living()) SetGravityInversed(*collider, false);
    _inside.Clear();
}

void GravityZone::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    Trigger->SetSize(Size());
    // Width and height change places: a zone of 4 by 10 gives the sprite 10 by 4.
    Sprite->Size = {Size().y, Size().x};
}

void GravityZone::OnTriggerEntered(Collider& other) {
    _inside.Add(other);
    SetGravityInversed(other, IsActivated);
}

void GravityZone::OnTriggerExited(Collider& other) {
    _inside.Remove(other);
    SetGravityInversed(other, false);
}

void GravityZone::SetGravityInversed(const Collider& collider, bool inversed) {
    Rigidbody* body = FindRigidbody(collider.Node());
    if (!body) return;
    // A ball with anti-gravity keeps rising outside the zone too, so leaving must not pull it
    // down.
    bool risesAnyway = Vazi::HasAntiGravity() && VaziExtensions::FindVazi(collider, true);
    // The sign is set afresh from the bare strength, so several colliders of one body cannot flip
    // it back: -2 stays -2 on a second entry.
    float strength = std::abs(body->GravityScale());
    body->SetGravityScale(inversed || risesAnyway ? -strength : strength);
}

void GravityZone::SetVisual() {
    AnimationUp->SetEnabled(IsActivated);
    AnimationDown->SetEnabled(!IsActivated);
}
