/*
 * Cues that act when their time has come: Play only starts the run, and its end or loop calls
 * ExecuteEvent, which each kind fills with its own action.
 */
#include "presentation/animation/events/AnimationEvent.h"

#include "presentation/audio/SoundManager.h"

ENUMERATION(AnimationEventSetActive::SetActiveAction, Active, Deactivate, Toggle)
COMPONENT(AnimationEvent, AnimationAbstract, StartDelay)
COMPONENT(AnimationEventSetActive, AnimationEvent, ActionSetActive)
COMPONENT(AnimationEventSound, AnimationEvent, (SoundID, SoundPath))
COMPONENT(AnimationEventTrigger, AnimationEvent, Event)

void AnimationEvent::Play(bool isIn) {
    if (isIn) StartAnimation();
}

void AnimationEventSetActive::ExecuteEvent() {
    SceneObject& target = TargetObject();
    switch (ActionSetActive) {
        case SetActiveAction::Active: return target.SetActive(true);
        case SetActiveAction::Deactivate: return target.SetActive(false);
        // Reads the state when the cue fires, not at Play, so a target switched in between flips
        // from its newer state.
        case SetActiveAction::Toggle: return target.SetActive(!target.IsActive());
    }
}

void AnimationEventSound::ExecuteEvent() { SoundManager::Instance()->PlaySound(SoundID); }
