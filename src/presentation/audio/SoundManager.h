#pragma once
#include "engine/data/OrderedMap.h"
#include "foundation/Singleton.h"
#include "presentation/audio/AudioContainer.h"
#include "presentation/audio/SoundIDs.h"
#include "presentation/audio/SoundItem.h"
#include "presentation/audio/VolumeChannels.h"

// Plays all sound effects and spoken lines. Each is an AudioContainer below the manager and is called by
// the names on the way down to it: "SFX/UI/Button_Play".
class SoundManager : public Singleton<SoundManager> {
public:
    AudioChannels ChannelId = AudioChannels::SFX;  // the one that Muted switches

    SoundManager();
    ~SoundManager() override;

    // Never none: outside of a scene with sounds it is the silent one.
    static SoundManager* Instance();
    static SoundManager& Silent();  // for what must not be heard

    bool Muted() const { return VolumeChannels::GetIsMuted(ChannelId); }
    void SetMuted(bool isMuted) { VolumeChannels::SetIsMuted(ChannelId, isMuted); }

    AudioContainer* GetSound(std::string_view path);  // none, logged, when there is no such sound
    bool HasSound(std::string_view path) const { return _sounds.contains(path); }
    bool IsPlaying(std::string_view path) const;

    // ---- flat sounds, by path; an empty path is silent ----
    // A stackable one sounds beside those that still play, another one starts anew in their place.
    void PlaySound(std::string_view path, float volumeScale = 1, bool stackable = true);
    void MaybePlaySound(std::string_view path, float odds = 1);  // only when it is not playing
    void PlaySoundWithDelay(std::string_view path, int frameCount, float volumeScale = 1, bool stackable = true);
    void StopSound(std::string_view path);

    // A loop that several may want at once: it ends when the last of them stops it.
    void PlaySoundLoop(std::string_view path);
    void StopSoundLoop(std::string_view path);
    void StopAllSoundLoops();  // at once, also those that are stopped one by one

    // ---- sounds that fade, have a place in the world, or are stopped one by one ----
    // Beyond MaxInstances the one farthest from `reference` ends, without it the oldest.
    SoundItem PlaySound(const SoundSettings& settings, SceneObject* reference = nullptr);  // flat
    SoundItem PlaySound(Vector2 position, const SoundSettings& settings, SceneObject* reference = nullptr);
    SoundItem PlaySound(SceneObject& parent, const SoundSettings& settings,
                        SceneObject* reference = nullptr);  // follows it
    void StopSound(SoundItem item, bool immediate = false);
    bool IsPlaying(SoundItem item) const { return item.IsPlaying(); }

    void StopAllSounds();

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

private:
    friend class SoundItem;
    using Playing = SoundItem::Playing;
    struct Sound {
        Ref<AudioContainer> Container;
        int LoopCount = 0;
        std::vector<Ref<AudioContainer>> Spare;  // copies that played once
    };

    SoundItem Start(const SoundSettings& settings, bool isPlaced, Vector2 position, SceneObject* parent,
                    SceneObject* reference);
    AudioContainer* GetContainer(std::string_view path);  // a copy of it
    void TrimInstances(const Sound* kind, int mostInstances);
    void RecycleSound(size_t index);
    Task PlayLater(std::string path, int frameCount, float volumeScale, bool stackable);

    OrderedMap<std::string, Sound> _sounds;
    std::vector<Playing> _playing;  // in the order of their start
    int64_t _lastNumber = 0;
};
