/*
 * Breaks when a ball enters the trigger marked "Break": the whole object is hidden, the hitter
 * slowed, the camera shaken and a sound played. Initializing shows it again. The helpers at the
 * end serve the pieces, with their order by distance, their flicker and their push away from the
 * hit.
 */
#include "hazards/breakables/Breakable.h"

#include "hazards/effects/FXBase.h"
#include "hazards/sounds/SoundPlayer.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameCamera.h"

COMPONENT(Breakable, LevelObject, FXImpact, Collider, SlowPercentage, ImpulseForce, (SoundPlayer, OptionalReference))

void Breakable::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    Collider->Node().SetActive(true);
}

void Breakable::CustomOnTriggerEntered(engine::Collider& other, const std::string& parameter) {
    // Cleared first, so a refused trigger leaves no ball from an earlier one behind.
    _vazi = nullptr;
    int layer = other.Node().Layer();
    if (parameter != "Break" || !IsAffectingLayer(layer) || !Collider->Node().IsActive()) return;
    _vazi = VaziExtensions::FindVazi(other, true);
    if (!_vazi) return;

    // Hidden before anything else happens, so another part of the ball that arrives later fails
    // the check above and cannot break it twice.
    Collider->Node().SetActive(false);
    Break(other);
    // The nova's place is the ball's, far from here.
    if (layer != Layers::Find("SweatNova")) PoolManager::Instance()->Create(FXImpact, other.Node().Position());
}

void Breakable::Break(engine::Collider& hitter) {
    SlowDown(hitter);
    if (GameCamera* camera = GameCamera::Instance()) camera->Shake(5, 0.5f);
    PlaySound();
}

// Needs the ball that the trigger found. SlowPercentage is a share from 0 to 1: 0.25 turns a speed
// of 20 into 15. The ball is slowed through its soft body, a ragdoll from the velocity of its
// torso.
void Breakable::SlowDown(const engine::Collider& hitter) const {
    float kept = 1 - SlowPercentage;
    if (VaziExtensions::FindVazi(hitter, false))
        _vazi->SoftBody->SetVelocity(_vazi->SoftBody->Velocity() * kept);
    else if (auto* ragdoll = hitter.Node().GetInParents<LunsaRagdoll>())
        ragdoll->SetVelocity(ragdoll->BodyTorso->Velocity() * kept);
}

void Breakable::PlaySound() {
    if (SoundPlayer) SoundPlayer->PlaySound();
}

// ---- for the pieces ----

int Breakable::SortByImpactDistance(Vector2 position1, Vector2 position2, Vector2 impactPosition) {
    Vector2 way1 = position1 - impactPosition, way2 = position2 - impactPosition;
    float distance1 = glm::dot(way1, way1), distance2 = glm::dot(way2, way2);
    return (distance1 > distance2) - (distance1 < distance2);
}

// Swings evenly between 1 and 0. With 2 seconds, it is 1 at time 0, 0.5 at 1, 0 at 2 and 1 again
// at 4. A time of 0 or less gives 0 and avoids the division.
float Breakable::Flicker(float fadeSeconds) {
    if (fadeSeconds <= 0) return 0;
    return std::abs(1 - float(std::fmod(Time::Now() / fadeSeconds, 2)));
}

// A hitter that has no body, stands still or moves left gives a spin of -1.
Breakable::Impact::Impact(const engine::Collider& hitter)
    : Position(hitter.Node().Position()), SpinDirection(hitter.Body() && hitter.Body()->Velocity().x > 0 ? 1 : -1) {}

void Breakable::Impact::Fling(Rigidbody& piece, float impulse) const {
    piece.AddLocalImpulse(Normalized(piece.Node().Position() - Position) * impulse);
}
