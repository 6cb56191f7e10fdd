/*
 * Reuses the going out of Fire, but is initialized each time it is enabled, lights itself when it
 * has no pattern data, and smokes from the point where water met it.
 */
#include "hazards/fire/Fireball.h"

COMPONENT(Fireball, Fire)

void Fireball::OnEnabled() {
    bool wasLit = IsActivated;  // by its pattern, which does not do that a second time
    Initialize();
    // Initialize may have reset the flag; this only ever adds the lit state and never takes it
    // away.
    IsActivated |= wasLit;
}

void Fireball::InitializeSync(bool inPlayMode) {
    Fire::InitializeSync(inPlayMode);
    // Keeps the flames upright if the ball of fire itself has been turned.
    BurningFireContainer->SetUp({0, 1});
    // With pattern data, lighting is left to the pattern.
    if (PatternObjectData) return;
    IsActivated = true;
    Collider->SetEnabled(true);
    SetVisual();
}

void Fireball::CustomOnTriggerEntered(engine::Collider& other, const std::string& parameter) {
    // Without this, a second touch of water would move the impact point while the fire is going
    // out.
    if (_hitWithWater) return;
    Fire::CustomOnTriggerEntered(other, parameter);
    // The base may have refused the touch, so the point is stored only if the flag is now set.
    if (_hitWithWater) _impactPoint = other.Node().Position() - Node().Position();
}

Vector2 Fireball::GetSmokePosition() const {
    constexpr float Step = 5;
    // Moves 5 units towards the middle on each axis: an impact at (-12, 8) smokes from (-7, 3).
    Vector2 inwards(_impactPoint.x < 0 ? Step : -Step, _impactPoint.y < 0 ? Step : -Step);
    return Node().Position() + _impactPoint + inwards;
}
