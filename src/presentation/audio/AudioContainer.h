#pragma once
#include "engine/Engine.h"
#include "engine/data/OrderedMap.h"
#include "foundation/Engine.h"

// A sound effect or spoken line of the SoundManager: what the source beside it plays.
class AudioContainer : public Component {
public:
    using Clips = std::vector<std::shared_ptr<AudioClip>>;

    Clips Choices;                                    // one of them is heard; none: silence
    OrderedMap<std::string, Clips> LocalizedChoices;  // in place of them by language: "fra", "deu"
    float MinPitch = 1, MaxPitch = 1;                 // drawn anew for each play where they differ

    AudioSource& Source() const { return *Get<AudioSource>(); }
    // Draws the clip that is played next and puts it into the source, where its length can be read.
    void SetAudioClip();

    void Play();                              // from the start
    void PlayOneShot(float volumeScale = 1);  // over whatever of it still sounds
    void Stop() { Source().Stop(); }
    bool IsPlaying() const { return Source().IsPlaying(); }

private:
    void VaryPitch();
};
