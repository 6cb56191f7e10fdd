#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "presentation/audio/SoundSettings.h"

class AudioContainer;

// Names one playing sound; none for a sound that does not exist. It may be kept: once the sound has ended, it
// answers with nothing and what is done to it has no effect.
class SoundItem {
public:
    bool IsPlaying() const { return Find(); }
    bool IsDone() const { return !Find(); }
    SoundSettings Settings() const;
    AudioContainer* Container() const;  // the copy that plays it
    SceneObject* Parent() const;        // what it follows
    SceneObject* Reference() const;
    bool IsStatic() const { return !Parent(); }
    Vector2 Position() const;
    float Distance() const;  // from the reference
    float Length() const;    // seconds, at its pitch

    // From the present value, in scaled time. A sound that fades out goes on doing so.
    void RampVolume(float targetVolume, float duration) const;
    void RampPitch(float targetPitch, float duration) const;
    void Stop() const;  // with its fade
    void StopImmediate() const;

private:
    friend class SoundManager;
    struct Playing;
    Playing* Find() const;

    int64_t _number = 0;
};
