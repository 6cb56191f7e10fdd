#pragma once
#include <array>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/audio/MixerCore.h"

namespace engine {

// The game's half of the mixer: which source sounds through which voice. Each frame it compares the
// sources' fields with what was sent last.
class AudioVoices {
public:
    static AudioVoices& Current();
    explicit AudioVoices(MixerCore& core) : _core(core) {}

    // Numbers of voices are never used twice. 0: all voices are busy with more important sounds.
    int Start(AudioSource& source, std::shared_ptr<AudioClip> clip, int64_t firstFrame, int64_t at);
    int StartOneShot(AudioSource& source, std::shared_ptr<AudioClip> clip, float scale);
    void Stop(int number);
    void StopAll(const AudioSource& source);
    void SetPaused(const AudioSource& source, bool isPaused);
    void MoveStart(int number, int64_t at);

    bool IsPlaying(const AudioSource& source) const;  // not paused
    struct State {
        int64_t Frame;  // of the clip
        int64_t At;     // when it starts or started
        bool HasBegun, IsPaused;
    };
    std::optional<State> StateOf(int number) const;  // none once it has ended

    int64_t Clock() const { return _clock; }
    void Send(const MixerCore::Command& command);
    void Publish();  // sends what changed since the last time
    void Refresh();  // takes over what the device's side tells

    // Decode for the voices, and clips that may soon be played; false when there is nothing to do. From
    // one other thread, or from the game's when there is none.
    bool FillStreams();
    void DecodeSoon(std::shared_ptr<AudioClip> clip);
    bool DecodeNext();

private:
    struct Voice {
        int Number = 0;  // 0: unused
        Ref<AudioSource> Source;
        std::shared_ptr<AudioClip> Clip;
        std::shared_ptr<VorbisStream> Stream;
        MixerCore::Sound Sent;
        float Scale = 1;
        std::optional<float> Pitch;  // of a one-shot, as it began
        int Priority = 0;
        bool IsPaused = false, IsStopping = false, HasBegun = false;
        int64_t Frame = 0, At = 0;
        uint64_t Since = 0;  // the device's side knows of this voice once it has carried out so many commands
    };
    int Begin(Voice&& voice);
    float ShareBesideItsLike(const Voice& voice) const;
    Voice* Find(int number);
    Voice* FreeVoice(int priority);
    void Tell(MixerCore::Command::Kind what, const Voice& voice);
    void Release(Voice& voice);
    static MixerCore::Sound SoundOf(const Voice& voice);

    MixerCore& _core;
    std::array<Voice, MixerCore::VoiceCount> _voices;
    int _lastNumber = 0;
    std::vector<MixerCore::Command> _unsent;
    uint64_t _commands = 0;
    int64_t _clock = 0;

    // What replaced voices held, until the device's side has let go of it.
    struct Retired {
        uint64_t Since;
        std::shared_ptr<AudioClip> Clip;
        std::shared_ptr<VorbisStream> Stream;
    };
    std::vector<Retired> _retired;

    std::mutex _decoding;  // guards the lists below
    std::vector<std::shared_ptr<VorbisStream>> _streams;
    std::vector<std::shared_ptr<AudioClip>> _undecoded;
};

}  // namespace engine
