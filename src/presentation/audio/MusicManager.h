#pragma once
#include "engine/Engine.h"
#include "engine/data/OrderedMap.h"
#include "foundation/Singleton.h"
#include "presentation/audio/Ramp.h"
#include "presentation/audio/VolumeChannels.h"

// Plays one piece of music at a time and fades from one to the next. Each is an AudioSource below the
// manager, called by its object's name. "NAME_Intro" leads into NAME without a gap. A source without a
// clip gets the file of its name for as long as it is heard.
class MusicManager : public Singleton<MusicManager> {
public:
    float Volume = 1;
    float FadeTime = 0.2f;                           // seconds
    AudioChannels ChannelId = AudioChannels::Music;  // muting it makes the music pause
    bool DeviceMusicPlaying = false;                 // another program's, which makes ours pause
    bool ManualMusicMuteOverride = false;            // ours goes on all the same

    // Never none: outside of a scene with music there is a silent one.
    static MusicManager* Instance();

    // What plays already goes on.
    void PlayMusic(std::string_view name) { PlayMusic(name, FadeTime); }
    void PlayMusic(std::string_view name, float fadeTime);
    void PlayMusics(std::string_view intro, std::string_view loop, float fadeTime);
    void PlayMusics(std::string_view intro, std::string_view loop) { PlayMusics(intro, loop, FadeTime); }
    void UpdateMusic();  // pauses it or lets it go on, as the switches say
    void PauseMusic();
    void ResumeMusic();
    void StopMusic(bool instant);
    void RampVolume(float endVolume, float time);

    // ---- the mixer's parameters: led away from their usual values; several ramps of one multiply ----
    struct RampValueSource {
        float Value = 1;  // factor
        Steps<> Routine;
        void Stop() { Routine = {}; }
    };
    float GetMixerValue(std::string_view parameter) const;
    void SetMixerValue(std::string_view parameter, float value);
    std::shared_ptr<RampValueSource> RampMixerValue(const std::string& parameter, const Ramp& ramp);
    void ResetMixerValue(const std::string& parameter);
    void ResetMixerValues();

    AudioSource* PlayingMusic() const { return _playing.Source; }
    AudioSource* QueuedMusic() const { return _queued.Source; }  // waits for the end of its intro
    bool Paused() const { return _paused; }
    bool IsDeviceMusicPlaying() const { return false; }  // a PC does not tell
    bool Muted() const { return VolumeChannels::GetIsMuted(ChannelId); }
    void SetMuted(bool isMuted);

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;
    void OnAppPaused(bool isPaused) override;

private:
    struct Track {
        Ref<AudioSource> Source;
        float Volume = 0;  // as the scene has it
    };
    struct MixerRoutine {
        float InitialValue = 0;
        std::vector<std::shared_ptr<RampValueSource>> Routines;
    };
    void Load(AudioSource& source);
    void UnloadSilent();
    float Target(const Track& track) const { return track.Volume * Volume; }
    void StepFades();
    void StepQueue();
    void StepMixer();
    void ScheduleQueued();

    OrderedMap<std::string, Track> _tracks;
    Track _playing, _queued;
    std::vector<Ref<AudioSource>> _fadingOut;
    std::vector<Ref<AudioSource>> _loaded;  // those whose clip came from Load
    float _currentFadeTime = 0;
    bool _paused = false;
    Steps<> _volumeRoutine;
    OrderedMap<std::string, MixerRoutine> _mixerRoutines;
};
