// The kinds of sound players. Those with a theme are silent in a theme that has no such sound.
#pragma once
#include "hazards/sounds/SoundPlayer.h"
#include "level/patterns/ThemeManager.h"
#include "presentation/audio/SoundManager.h"

// The crash of a barrier.
class BreakableBarrierSoundPlayer : public SoundPlayer {
public:
    ThemeManager::ThemeType Theme = ThemeManager::ThemeType::Vape;

    void PlaySound() override;
};

// A launch, heard from where it happens.
class ProjectileSoundPlayer : public SoundPlayer {
public:
    ThemeManager::ThemeType Theme = ThemeManager::ThemeType::Vape;

    void PlaySound() override;
    void OnWake() override;

private:
    SoundSettings _sound;
};

// A buzz that follows its object.
class FlyingEnemySoundPlayer : public SoundPlayer {
public:
    void PlaySound() override;
    void StopSound() override;

private:
    SoundItem _soundItem;
};

// Splashes when the ball or its rider passes the trigger beside it.
class WaterPoolSoundPlayer : public SoundPlayer {
public:
    void PlaySound() override;
    void OnTriggerEntered(Collider& other) override { Splash(other); }
    void OnTriggerExited(Collider& other) override { Splash(other); }

private:
    void Splash(const Collider& other);
};

// Blows for as long as it is on.
class WindZoneSoundPlayer : public SoundPlayer {
public:
    ThemeManager::ThemeType Theme = ThemeManager::ThemeType::Vape;

    void PlaySound() override;
    void StopSound() override;
    void OnWake() override;
    void OnEnabled() override { PlaySound(); }
    void OnDisabled() override { StopSound(); }

private:
    SoundItem _soundItem;
    std::string_view _soundId;
};
