#pragma once
#include "presentation/audio/SoundManager.h"

// What the SoundManager keeps of a sound while an item names it.
struct SoundItem::Playing {
    int64_t Number;
    SoundManager::Sound* Of;
    SoundSettings Settings;
    Ref<AudioContainer> Copy;
    Ref<SceneObject> Parent, Reference;
    Steps<> VolumeRoutine, PitchRoutine;
    bool IsStopping = false;

    float Distance() const;
    bool Advance();  // by a frame; false when it has ended
    void FadeIn();
    void FadeOut();
    void StartRampVolumeRoutine(float start, float end, float duration);
    void StartRampPitchRoutine(float start, float end, float duration);
};
