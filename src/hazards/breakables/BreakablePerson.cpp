/*
 * Swaps a standing picture for a falling one when the crowd is hit. _isFalling decides which of
 * the two is active, whether the collider is on and whether the body spins. A task then waits, may
 * flicker the picture, and switches the whole object off until the next Initialize.
 */
#include "hazards/breakables/BreakablePerson.h"

COMPONENT(BreakablePerson, ObjectBase, IdleSprite, FallingSprite, Collider, Body)

void BreakablePerson::OnWake() {
    _startPosition = FallingSprite->Node().LocalPosition();
    _startRotation = FallingSprite->Node().LocalRotation();
}

void BreakablePerson::Initialize() {
    ObjectBase::Initialize();
    StopTasks();
    Node().SetActive(true);
    _isFalling = false;
    Body->SetVelocity({0, 0});
    FallingSprite->Node().SetLocalPosition(_startPosition);
    FallingSprite->Node().SetLocalRotation(_startRotation);
    FallingSprite->Tint.A = 1;
    SwapStates();
}

void BreakablePerson::SwapStates() {
    IdleSprite->Node().SetActive(!_isFalling);
    FallingSprite->Node().SetActive(_isFalling);
    Collider->SetEnabled(_isFalling);
}

void BreakablePerson::TriggerFall(const Breakable::Impact& impact, float impulseForce) {
    _isFalling = true;
    // The swap precedes the fling, so that the impulse meets a body whose object is active.
    SwapStates();
    StartTask(FadeRoutine());
    _rotationDirection = impact.SpinDirection;
    impact.Fling(*Body, impulseForce);
}

void BreakablePerson::OnPhysicsStep() {
    if (_isFalling) Body->SetRotation(Body->Rotation() + _rotationDirection * RotationSpeed);
}

Task BreakablePerson::FadeRoutine() {
    bool flickers = BeginFlickerAfterSeconds >= 0;
    // With a flicker from 2 and an end at 3, it waits two seconds and flickers for at most one.
    // Without a flicker it waits all three and skips the loop.
    co_await Seconds(flickers ? BeginFlickerAfterSeconds : DisappearAfterSeconds);

    // It ends early in a frame in which nothing of it shows.
    float left = flickers ? DisappearAfterSeconds - BeginFlickerAfterSeconds : 0;
    while (left > 0 && FallingSprite->Tint.A > 0.01f) {
        FallingSprite->Tint.A = Breakable::Flicker(FadeSpeed);
        left -= Time::Delta();
        co_await NextFrame();
    }
    Node().SetActive(false);
}
