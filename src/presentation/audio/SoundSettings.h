#pragma once
#include <string_view>

// How SoundManager::PlaySound plays a sound of its own:
//   {.Name = SoundIDs::Game::FlyingEnemy, .Loop = true, .FadeIn = 0.25f, .FadeOut = 0.25f}
struct SoundSettings {
    std::string_view Name;  // its path; not copied, so the text must last as long as these settings
    bool Loop = false;
    float VolumeScale = 1, PitchScale = 1;
    float FadeIn = 0, FadeOut = 0;  // seconds
    float Time = 0;                 // where in the clip it begins
    int MaxInstances = 0;           // of the same sound at once; 0: any number
};
