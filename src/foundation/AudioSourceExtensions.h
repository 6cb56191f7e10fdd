/*
 * Tells how long a playing source has left and carries settings over from one source to another.
 */
#pragma once
#include "engine/audio/AudioSource.h"
#include "foundation/Engine.h"

// Seconds until the source has played its clip; backwards when the pitch is negative.
inline float RemainingTime(const AudioSource& source) {
    // Also keeps a zero pitch out of the division below.
    if (!source.IsPlaying() || !source.Clip || source.Pitch == 0) return 0;
    // Backwards, what is left is what has been played. At second 4 of a 10-second clip, pitch 2
    // leaves 6 / 2 = 3 seconds and pitch -2 leaves 4 / 2 = 2. Looping is not considered.
    float left = source.Pitch > 0 ? source.Clip->Length() - source.PlayTime() : source.PlayTime();
    return left / std::abs(source.Pitch);
}

// All settings and the place in the clip.
inline void Copy(AudioSource& to, const AudioSource& from) {
    to.SetEnabled(from.IsEnabled());
    to.Clip = from.Clip;
    to.Group = from.Group;
    to.Mute = from.Mute;
    to.BypassEffects = from.BypassEffects;
    to.BypassListenerEffects = from.BypassListenerEffects;
    to.BypassReverb = from.BypassReverb;
    to.PlayOnWake = from.PlayOnWake;
    to.Loop = from.Loop;
    to.Priority = from.Priority;
    to.Volume = from.Volume;
    to.Pitch = from.Pitch;
    to.Doppler = from.Doppler;
    to.RollOff = from.RollOff;
    to.MinDistance = from.MinDistance;
    to.Placed = from.Placed;
    to.Spread = from.Spread;
    to.MaxDistance = from.MaxDistance;
    to.Pan = from.Pan;
    to.IgnoreListenerPause = from.IgnoreListenerPause;
    to.IgnoreListenerVolume = from.IgnoreListenerVolume;
    // Follows the clip, since the position counts samples of that clip.
    to.SetPlaySamples(from.PlaySamples());
}
