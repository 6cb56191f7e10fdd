#pragma once
#include "presentation/animation/AnimationAbstract.h"

// A cue among other animations: does one thing when its delay has passed, at the earliest a frame after Play.
class AnimationEvent : public AnimationAbstract {
public:
    float StartDelay = 0;

    void Play(bool isIn = true) override;  // nothing happens when it is asked to play out
    bool CanStop() const override { return false; }
    float Delay() const override { return StartDelay; }
    bool CanEase() const override { return false; }
    bool HasDuration() const override { return false; }

protected:
    virtual void ExecuteEvent() = 0;

    void OnEnd() override { ExecuteEvent(); }
    void OnLoop() override { ExecuteEvent(); }
    void UpdateAnimation() override {}
};

// Switches its target on or off.
class AnimationEventSetActive : public AnimationEvent {
public:
    enum class SetActiveAction { Active, Deactivate, Toggle };
    SetActiveAction ActionSetActive = SetActiveAction::Active;

protected:
    void ExecuteEvent() override;
};

// Plays a sound effect.
class AnimationEventSound : public AnimationEvent {
public:
    std::string SoundID;

protected:
    void ExecuteEvent() override;
};

// Makes the calls that its file names.
class AnimationEventTrigger : public AnimationEvent {
public:
    Binding Event;

protected:
    void ExecuteEvent() override { Event.Run(); }
};
