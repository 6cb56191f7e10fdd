#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/data/Resources.h"

// With a sound device a thread of its own does this; without, the frame that first plays each sound would.
inline void DecodeAllSounds() {
    using namespace engine;
    for (const std::string& path : Resources::List(typeid(AudioClip), "sounds"))
        Resources::Load<AudioClip>(path)->Decoded();
}
