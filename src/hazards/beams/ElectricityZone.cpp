/*
 * Fits the sparks and their ends to the zone's length and handles contacts of the ball and its
 * rider. A contact that belongs to a ball is checked for a ragdoll, which is shocked and thrown.
 * Afterwards the picture's object is switched off, and with it the box that relays contacts.
 */
#include "hazards/beams/ElectricityZone.h"

#include "foundation/EngineExtensions.h"
#include "hazards/damage/CollisionHelper.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(ElectricityZone, ResizableObject, (Sprite, OptionalReference), (LeftEnd, OptionalReference),
          (RightEnd, OptionalReference), ElectricRagdollBounceSpeed)

void ElectricityZone::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    if (LeftEnd) SetLocalPosition(*LeftEnd, -Size().x / 2, Axes::X);
    if (RightEnd) SetLocalPosition(*RightEnd, Size().x / 2, Axes::X);
    if (!Sprite) return;
    Sprite->Size = Size();
    // The box takes the length but keeps its own height.
    if (auto* box = Sprite->Get<BoxCollider>()) box->SetSize({Size().x, box->Size().y});
}

void ElectricityZone::CustomOnContactBegan(const Contact& contact, const std::string&) {
    if (contact.Points.empty() || !IsAffectingLayer(contact.OtherObject->Layer())) return;
    Vazi* ball = VaziExtensions::FindVazi(contact, true);
    if (!ball) return;

    LunsaRagdoll* ragdoll = CollisionHelper::FindRagdoll(*ball, *contact.OtherObject);
    if (ragdoll) Shock(*ragdoll, contact);
    // A ragdoll spends the fence even if the ball is invincible. Without a ragdoll, an invincible
    // ball leaves it burning.
    if (Sprite && (ragdoll || !ball->IsInvincible())) Sprite->Node().SetActive(false);
}

void ElectricityZone::Shock(LunsaRagdoll& ragdoll, const Contact& contact) const {
    Vector2 away = CollisionHelper::Jitter(CollisionHelper::WayToOther(contact));
    // The throw is worked out from the torso's velocity before the electrified effect takes it
    // over.
    Vector2 velocity = CollisionHelper::GetVelocity(ragdoll.BodyTorso->Velocity(), away, ElectricRagdollBounceSpeed);
    ragdoll.Vazi->HealthModule->HurtEffect(false);
    ragdoll.StartElectrifiedEffect(velocity);
    SoundManager::Instance()->MaybePlaySound(SoundIDs::Game::Impact_Electricity);
}
