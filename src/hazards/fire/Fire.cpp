/*
 * Runs a fire through burning, going out and being out. Water sets _hitWithWater; physics steps
 * then lower _flames from 1 to 0 and call Activate, while OnFrame turns _flames into scale, smoke
 * and finally orbs. InitializeSync undoes all of this, so the object can be used again.
 */
#include "hazards/fire/Fire.h"

#include "foundation/EngineExtensions.h"
#include "hazards/fire/Smoke.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/run/GameManager.h"

COMPONENT(Fire, LevelObject, Collider, Smoke, BurningFireContainer, ExtinguishMask, ExtinguishTime,
          (FlamingBase, OptionalReference), (ExtinguishedBase, OptionalReference), GiveOrbs)

void Fire::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    _extinguishTime = 0;
    _flames = 1;
    _hitWithWater = false;
    GiveOrbs.Init();
    // The last use may have left the collider and the flames shrunk to 0.
    SetLocalScale(Collider->Node(), 1, Axes::Y);
    SetLocalScale(*BurningFireContainer, 1, Axes::XY);
}

void Fire::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    LevelObject::PostInitObjectLinking(inPlayMode, objects);
    SetVisual();
}

void Fire::SetVisual() {
    BurningFireContainer->SetActive(IsActivated);
    if (FlamingBase) FlamingBase->SetActive(IsActivated);
    if (ExtinguishedBase) ExtinguishedBase->SetActive(!IsActivated);
}

// ---- going out ----

void Fire::CustomOnTriggerEntered(engine::Collider& other, const std::string& parameter) {
    int layer = other.Node().Layer();
    // Only the first touch of water counts, only while the fire burns, and only through the
    // collider that relays with the parameter "fire".
    if (_hitWithWater || !IsActivated || parameter != "fire" || !ExtinguishMask.Contains(layer)) return;
    _hitWithWater = true;
    // The ball is right behind its nova, and is not to be burnt.
    if (layer == Layers::Find("SweatNova")) SetLocalScale(Collider->Node(), 0, Axes::Y);
    SoundManager::Instance()->PlaySound(SoundIDs::Game::Extinguish_BBQ);
}

void Fire::OnPhysicsStep() {
    if (!_hitWithWater) return;
    _extinguishTime += Time::Step();
    if (_extinguishTime < ExtinguishTime) {
        // The flames shrink evenly: with an ExtinguishTime of 1, they are at 0.75 after 0.25 s.
        _flames = 1 - _extinguishTime / ExtinguishTime;
        return;
    }
    _flames = 0;
    // Cleared so that later steps return early and Activate is called once for each extinguishing.
    _hitWithWater = false;
    Activate();  // which switches it off
}

void Fire::OnActivated() {
    SetVisual();
    Collider->SetEnabled(false);
}

void Fire::OnFrame() {
    // Exactly 1 means untouched by water. Once out, _flames stays at 0, so the code below goes on
    // running and can keep offering the orbs.
    if (_flames == 1) return;
    // No smoke while time stands still, or puffs would pile up; none either once the fire is
    // switched off.
    if (IsActivated && Time::Delta() > 0) PuffSmoke();
    SetLocalScale(*BurningFireContainer, _flames, Axes::XY);
    // A height of 0 is left alone: it was set for the nova, and flames at 0.9 would raise the
    // collider again in front of the ball.
    if (Collider->Node().LocalScale().y != 0) SetLocalScale(Collider->Node(), _flames, Axes::Y);
    // Offered until a living ball takes them.
    if (_flames <= 0) GiveOrbs.Give(BurningFireContainer->Position(), GameManager::Instance()->Vazi(), 1);
}

void Fire::PuffSmoke() const {
    ::Smoke* puff = PoolManager::Instance()->Create(Smoke, GetSmokePosition());
    // Each puff gets its own speed and a slant, always upwards, so that they spread out.
    puff->Speed = Random::Range(1.f, 2.f);
    puff->Direction = {Random::Range(-0.5f, 0.5f), Random::Range(1.f, 2.f)};
}

Vector2 Fire::GetSmokePosition() const { return BurningFireContainer->Position() + Vector2(0, 20); }
