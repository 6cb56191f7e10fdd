/*
 * Burns down a fuse over a timed run: Init picks up the mode, OnFrame turns the time left into the
 * cord's length and the spark's place, and the clock explodes at zero. Glow, pulse and looping
 * tick go on and off together through SetTicking.
 */
#include "screens/main/run/UIClockTime.h"

#include "presentation/animation/pulses/AnimationPulseScale.h"
#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "presentation/audio/SoundManager.h"
#include "screens/Share.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(UIClockTime, ObjectBase, StartCordAnimationTime, RectTransform, CordRectTransform, Spark, CordAnimation,
          ClockAnimation, EndClockAnimation, PulseClock, ClockFade)

void UIClockTime::Init() {
    // The cast gives null when the run's mode is not a DistanceMode; the node is then hidden and
    // OnFrame returns at once.
    _mode = dynamic_cast<DistanceMode*>(GameModeManager::ModeOfRun());
    Node().SetActive(bool(_mode));
    SetTicking(false);
    ClockFade->Stop();
    EndClockAnimation->Node().SetActive(false);
    if (_mode) ClockAnimation->Play();
}

void UIClockTime::OnFrame() {
    if (!_mode) return;
    float timeLeft = _mode->TimeRemaining();
    float length = SafeShare(timeLeft, _mode->RaceTotalDuration) * RectTransform->Width();
    Spark->SetAnchoredPosition({length, 0});
    CordRectTransform->SetSize({length, CordRectTransform->Height()});
    Spark->Node().SetActive(timeLeft > 0);

    SetTicking(timeLeft > 0 && timeLeft <= StartCordAnimationTime);
    // Explode stops ClockAnimation, which only Init starts, so the bang comes at most once per run
    // and not on each frame after zero.
    if (timeLeft <= 0 && ClockAnimation->IsPlaying()) Explode();
    if (!EndClockAnimation->IsPlaying()) EndClockAnimation->Node().SetActive(false);
}

void UIClockTime::Explode() {
    ClockAnimation->Stop();
    ClockFade->Play();
    EndClockAnimation->Node().SetActive(true);
    EndClockAnimation->Play();
    SoundManager::Instance()->PlaySound(SoundIDs::Game::TimedEvent_ClockExplosion);
}

void UIClockTime::SetTicking(bool isTicking) {
    constexpr std::string_view Ticking = SoundIDs::Game::TimedEvent_ClockTicking;
    // OnFrame calls this over and over; without the early return the loop and the animations would
    // be started anew on each frame.
    if (std::exchange(_isTicking, isTicking) == isTicking) return;
    if (isTicking) {
        CordAnimation->Play();
        PulseClock->Play();
        SoundManager::Instance()->PlaySoundLoop(Ticking);
    } else {
        CordAnimation->Stop();
        PulseClock->Stop();
        SoundManager::Instance()->StopSoundLoop(Ticking);
    }
}
