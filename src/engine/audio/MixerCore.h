#pragma once
#include <array>
#include <atomic>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

class AudioClip;
class VorbisStream;

// The half of the mixer that runs on the device's thread. The game's half sends it commands and reads
// back a snapshot; here nothing waits, allocates or touches files.
class MixerCore {
public:
    static constexpr int Rate = 48000;
    static constexpr int VoiceCount = 128;
    static constexpr int Delay = 128;     // frames that the limiter looks ahead
    static constexpr int MostSpeed = 16;  // the highest pitch

    enum Bus : uint8_t { Music, SFX, SFXGame, SFXUI, Voice, BusCount };

    // How a voice sounds; the game sends it again when something changed.
    struct Sound {
        float Left = 0, Right = 0;
        uint64_t Step = 0;  // frames of the clip for each frame of the output, times 2^32
        Bus Output = SFXGame;
        bool Loop = false;
        bool operator==(const Sound&) const = default;
    };

    struct Command {
        enum Kind : uint8_t { Start, Stop, Pause, Resume, Move, Change, BusGain, Blend } What;
        int Target = 0;  // voice, bus or snapshot
        const AudioClip* Clip = nullptr;
        VorbisStream* Stream = nullptr;  // for long clips
        int64_t Frame = 0;               // Start: the clip's first frame
        int64_t At = 0;                  // Start, Move: when, on the clock
        Sound How;                       // Start, Change
        float Value = 0;                 // BusGain: factor; Blend: seconds
    };

    // What the game knows of the device's side.
    struct Snapshot {
        int64_t Clock = 0;      // frames mixed
        uint64_t Commands = 0;  // how many have been carried out
        struct VoiceState {
            int64_t Frame = 0;  // of the clip, counted on when it loops
            bool IsFree = true;
            bool HasBegun = false;
        };
        std::array<VoiceState, VoiceCount> Voices;
    };

    // ---- from the game's thread ----
    // The commands up to the next Publish take effect together. False when the queue is full.
    bool Send(const Command& command);
    void Publish() { _queueEnd.store(_queueNext, std::memory_order_release); }
    const Snapshot& Newest();

    // ---- from the device's thread ----
    void Render(std::span<float> interleaved);

private:
    static constexpr int Chunk = Delay;
    static constexpr size_t QueueSize = 4096;

    struct Playing {
        const AudioClip* Clip = nullptr;  // none: free
        VorbisStream* Stream = nullptr;
        int64_t Frame = 0;
        uint32_t Fraction = 0;
        int64_t At = 0;
        Sound How;
        float Left = 0, Right = 0;  // as last heard; moves to How within a chunk, so that nothing clicks
        bool IsFresh = true;        // the first sample sounds at full gain
        bool IsPaused = false, IsStopping = false;
    };
    struct Output {
        std::array<float, Chunk * 2> Samples;
        bool IsUsed = false;
        float Gain = 1, Heard = 1;
        float Low[4] = {};  // state of the low-pass
    };

    void Obey(const Command& command);
    void MixChunk();
    void MixVoice(Playing& voice);
    void Fetch(const Playing& voice, int64_t lapEnd, int64_t first, int count);
    void MixBus(Bus bus, float* sum);
    void Limit(float* samples);
    void PublishSnapshot();

    std::array<Playing, VoiceCount> _voices;
    std::array<Output, BusCount> _buses;
    int64_t _clock = 0;
    uint64_t _commands = 0;
    float _pause = 0, _pauseGoal = 0, _pauseStep = 0;  // how much of the pause snapshot is heard

    std::array<float, Chunk * 2> _waiting{};  // mixed, not limited yet
    std::array<float, Chunk * 2> _ready{};
    int _readyLeft = 0;
    float _waitingLimit = 1, _limit = 1;
    std::vector<float> _fetched = std::vector<float>(size_t(Chunk * MostSpeed + 4) * 2);

    std::array<Command, QueueSize> _queue;
    size_t _queueNext = 0;  // the sender's
    std::atomic<size_t> _queueEnd{0}, _queueStart{0};

    // Three snapshots: one is written, one is read, one lies between; the bit tells that it is new.
    static constexpr int IsNew = 4;
    std::array<Snapshot, 3> _snapshots;
    std::atomic<int> _between{1};
    int _writing = 0, _reading = 2;
};

}  // namespace engine
