#pragma once
#include <string>

// How SoundManager::PlaySound plays a sound of its own:
//   {.Name = "SFX/Game/FlyingEnemy", .Loop = true, .FadeIn = 0.25f, .FadeOut = 0.25f}
struct SoundSettings {
    std::string Name;  // its path
    bool Loop = false;
    float VolumeScale = 1, PitchScale = 1;
    float FadeIn = 0, FadeOut = 0;  // seconds
    float Time = 0;                 // where in the clip it begins
    int MaxInstances = 0;           // of the same sound at once; 0: any number
};
