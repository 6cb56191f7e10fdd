/*
 * Bounces the ball along the spring's up and shows the bounce flipbook in place of the idle
 * picture while it plays. The direction does not depend on where the contact lies, so no contact
 * points are asked for.
 */
#include "hazards/aids/Spring.h"

#include "hazards/damage/CollisionHelper.h"
#include "presentation/animation/SpriteAnimation.h"
#include "presentation/audio/SoundManager.h"

COMPONENT(Spring, LevelObject, AnimationIdle, AnimationBounce, BounceSpeed, SweatBlockTime, Theme)

void Spring::OnWake() { _bounce = AnimationBounce->Get<SpriteAnimation>(); }

void Spring::OnContactBegan(const Contact& contact) {
    if (!IsAffectingLayer(contact.OtherObject->Layer())) return;
    Vazi* ball = CollisionHelper::TryBounceVazi(contact, Node().Up(), BounceSpeed);
    if (!ball) return;
    // Asked before the animation is reset, so a bounce during the flipbook restarts it without a
    // second sound.
    if (!_bounce->Playing) PlaySound();
    _bounce->ResetAnimation(false);
    StartTask(UpdateAnimation());
    CollisionHelper::BlockThrust(*ball, SweatBlockTime);
}

Task Spring::UpdateAnimation() {
    SwapSprites();
    while (_bounce->Playing) co_await NextFrame();
    SwapSprites();
}

// Both pictures follow from Playing alone, so tasks of two quick bounces that overlap cannot leave
// them in disagreement.
void Spring::SwapSprites() {
    AnimationIdle->SetActive(!_bounce->Playing);
    AnimationBounce->SetActive(_bounce->Playing);
}

// Themes without a sound of their own share the beach bumper's.
void Spring::PlaySound() const {
    using enum ThemeManager::ThemeType;
    SoundManager& sounds = *SoundManager::Instance();
    switch (Theme) {
        case NightMountain: return sounds.PlaySound(SoundIDs::Game::Trampoline_NightMountain);
        case Beach: return sounds.PlaySound(SoundIDs::Game::Trampoline_Beach);
        case Moltrane: return sounds.PlaySound(SoundIDs::Game::Trampoline_Moltrane);
        default: return sounds.PlaySound(SoundIDs::Game::Bumper_Beach);
    }
}
