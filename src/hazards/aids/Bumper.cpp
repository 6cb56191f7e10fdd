/*
 * Bounces the ball away from the point of contact and answers with a pulse in the size of its
 * sprite. A contact sets the pulse to 1, the frames after it let the pulse fall and scale the
 * sprite by it, and its end switches the hit animation on. The idle animation is shown whenever
 * the hit animation is off.
 */
#include "hazards/aids/Bumper.h"

#include "hazards/damage/CollisionHelper.h"
#include "level/patterns/PatternObjectData.h"
#include "presentation/animation/SpriteAnimation.h"
#include "presentation/animation/pulses/AnimationPulsePosition.h"
#include "presentation/audio/SoundManager.h"

COMPONENT(Bumper, LevelObject, ScaleOnHit, ScaleChangeSpeed, BounceSpeed, SweatBlockTime, SpriteTransform, AnimIdle,
          AnimHit, Theme, (AnimationPulsePosition, OptionalReference))

void Bumper::OnWake() {
    _restScale = SpriteTransform->LocalScale();
    // Neighbours do not bob in step.
    if (AnimationPulsePosition)
        AnimationPulsePosition->StartDelay = Random::Range(0.f, AnimationPulsePosition->Duration);
}

void Bumper::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    AnimIdle->Node().SetActive(true);
    AnimHit->Node().SetActive(false);
    // A speed in the record replaces the component's own, and a record without one leaves it as it
    // is.
    if (PatternObjectData) BounceSpeed = PatternObjectData->AdditionalData.Number("BounceSpeed").value_or(BounceSpeed);
}

void Bumper::Save() {
    LevelObject::Save();
    PatternObjectData->AdditionalData.Set("BounceSpeed", BounceSpeed);
}

void Bumper::OnContactBegan(const Contact& contact) {
    if (contact.Points.empty() || !IsAffectingLayer(contact.OtherObject->Layer())) return;
    Vector2 away = CollisionHelper::Jitter(CollisionHelper::WayToOther(contact));
    Vazi* ball = CollisionHelper::TryBounceVazi(contact, away, BounceSpeed);
    if (!ball) return;
    if (_pulse < 1) PlaySound();  // once for all parts of the ball that arrive in one step
    _pulse = 1;
    CollisionHelper::BlockThrust(*ball, SweatBlockTime);
}

void Bumper::OnFrame() {
    if (_pulse <= 0) return;
    // The pulse falls by the share of its duration that has passed: at 0.1 seconds, a frame of
    // 0.02 takes off 0.2. A duration of 0 ends it at once, without a division by zero.
    _pulse = ScaleChangeSpeed > 0 ? std::max(0.f, _pulse - Time::Delta() / ScaleChangeSpeed) : 0;
    // Built from the resting scale, not from the current one, so a hit during a pulse cannot add
    // to the size.
    SpriteTransform->SetLocalScale(_restScale * (_pulse * ScaleOnHit + 1));
    // Reached once per pulse, since the next frame returns at the top.
    if (_pulse == 0) AnimHit->Node().SetActive(true);
}

void Bumper::OnLateFrame() { AnimIdle->Node().SetActive(!AnimHit->Node().IsActiveSelf()); }

void Bumper::PlaySound() const {
    using enum ThemeManager::ThemeType;
    SoundManager& sounds = *SoundManager::Instance();
    switch (Theme) {
        case Vape: return sounds.PlaySound(SoundIDs::Game::Bumper_Vape);
        case Zoo: return sounds.PlaySound(SoundIDs::Game::Bumper_Zoo);
        case Beach: return sounds.PlaySound(SoundIDs::Game::Bumper_Beach);
        default: return;
    }
}
