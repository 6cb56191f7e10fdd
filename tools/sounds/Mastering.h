// What happens to a sound after its notes: space around it, and the loudness that all share.
#pragma once
#include "Synth.h"

struct Stereo {
    Samples Left, Right;

    size_t Count() const { return Left.size(); }
    void Resize(size_t count) { Left.resize(count), Right.resize(count); }
    // From this sample on. What reaches beyond a loop's end goes on at its beginning.
    void Add(const Samples& sound, size_t at, float left, float right, bool isLoop);
    void Add(const Stereo& other);
};

// Only what comes back from the walls; `seconds` is the way there and back.
Stereo Room(const Stereo& sound, bool isLoop);
Stereo Echo(const Stereo& sound, float seconds, bool isLoop);

// The factor that brings the loudest part of this length to this loudness (LUFS), as heard from both
// speakers. Single peaks may go only a little beyond what fits.
float GainFor(const Stereo& sound, float loudness, size_t length);
// Rounds off what is too loud, without a memory: loops stay whole.
void Limit(Samples& samples);
void CutSilentEnd(Samples& samples);
