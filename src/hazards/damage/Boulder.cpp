/*
 * Holds a boulder kinematic until a waking touch, then makes it dynamic and kicks it once. The
 * body type doubles as the state, so touches after the start are ignored.
 */
#include "hazards/damage/Boulder.h"

#include "level/objects/AwakeTrigger.h"
#include "level/patterns/PatternObjectData.h"
#include "presentation/audio/SoundManager.h"

COMPONENT(Boulder, HurtableObject, Rigidbody)

void Boulder::InitializeSync(bool inPlayMode) {
    HurtableObject::InitializeSync(inPlayMode);
    Rigidbody->SetType(BodyType::Kinematic);
    Rigidbody->SetVelocity({0, 0});
    Rigidbody->SetAngularVelocity(0);

    if (!PatternObjectData) return;
    std::optional<float> x = PatternObjectData->AdditionalData.Number("ImpulseX");
    std::optional<float> y = PatternObjectData->AdditionalData.Number("ImpulseY");
    // Unless both numbers are present the impulse stays as it was, at first zero.
    if (x && y) _impulse = {*x, *y};
}

void Boulder::CustomOnTriggerEntered(Collider& other, const std::string& parameter) {
    if (Rigidbody->Type() == BodyType::Kinematic && IsWokenBy(other, parameter)) Activate();
}

void Boulder::OnActivated() {
    HurtableObject::OnActivated();
    Rigidbody->SetType(BodyType::Dynamic);
    if (AwakeTrigger && AwakeTrigger->Collision) AwakeTrigger->Collision->Target = nullptr;
    // An impulse changes speed by its size over the mass, hence the factor: 5 with a mass of 40
    // gives 200, which adds a speed of 5.
    Rigidbody->AddImpulse(_impulse * Rigidbody->Mass());
    SoundManager::Instance()->PlaySound(Node().Position(), {.Name = SoundIDs::Game::Boulder});
}
