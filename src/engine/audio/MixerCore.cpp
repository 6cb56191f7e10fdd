/*
 * Mixes the voices in chunks of 128 frames and gives the result out in pieces of whatever size
 * Render is asked for. Commands come through a ring with one writer and one reader and are obeyed
 * at the start of Render; a snapshot goes back at its end through three buffers, so neither side
 * waits for the other. Within a chunk, voices are added to their buses and buses to a sum, which
 * the limiter holds back for one chunk. Gains run in ramps across a chunk, and the next ramp
 * starts where the last one ended.
 */
#include "engine/audio/MixerCore.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioClip.h"
#include "engine/audio/VorbisStream.h"

namespace engine {

namespace {

constexpr float LoudestSample = 0.98f;
constexpr float LimiterRecovery = 1.02f;  // factor for each chunk: 6 dB in a tenth of a second
const float PausedLowShare = 1 - std::exp(-2 * 3.1415927f * 700 / MixerCore::Rate);  // low-pass at 700 Hz
constexpr float PausedGameSounds = 0.25f;                                            // factor on SFXGame while paused

// A smooth curve through b and c; t runs from 0 to 1 between them.
float Between(float a, float b, float c, float d, float t) {
    // The curve meets b at t = 0 and c at t = 1; a and d only set the slopes there, so
    // neighbouring pieces join smoothly. For 0, 1, 0, 0 and t = 0.5 it gives 0.5625.
    float slope = 0.5f * (c - a);
    float bend = a - 2.5f * b + 2 * c - 0.5f * d;
    float twist = 1.5f * (b - c) + 0.5f * (d - a);
    return ((twist * t + bend) * t + slope) * t + b;
}

}  // namespace

// ---- messages ----

bool MixerCore::Send(const Command& command) {
    // Both counters only grow, so their difference is what still waits. The acquire makes sure
    // that the reader is done with a place before it is written again.
    if (_queueNext - _queueStart.load(std::memory_order_acquire) == QueueSize) return false;
    _queue[_queueNext++ % QueueSize] = command;
    return true;
}

const MixerCore::Snapshot& MixerCore::Newest() {
    // The value is an index from 0 to 2 plus the bit 4, so 5 means that snapshot 1 is new. Without
    // the bit the reader keeps the one it has, since a swap could fetch an older one.
    if (_between.load(std::memory_order_relaxed) & IsNew)
        _reading = _between.exchange(_reading, std::memory_order_acq_rel) & ~IsNew;
    return _snapshots[size_t(_reading)];
}

void MixerCore::PublishSnapshot() {
    Snapshot& snapshot = _snapshots[size_t(_writing)];
    snapshot.Clock = _clock;
    snapshot.Commands = _commands;
    for (size_t i = 0; i < _voices.size(); ++i)
        snapshot.Voices[i] = {_voices[i].Frame, !_voices[i].Clip, !_voices[i].IsFresh};
    // The writer takes back whatever lay between, read or not, so the three indexes stay distinct
    // and a slow reader just misses snapshots.
    _writing = _between.exchange(_writing | IsNew, std::memory_order_acq_rel) & ~IsNew;
}

void MixerCore::Obey(const Command& command) {
    Playing& voice = _voices[size_t(command.Target) % VoiceCount];
    switch (command.What) {
        case Command::Start: voice = {command.Clip, command.Stream, command.Frame, 0, command.At, command.How}; break;
        case Command::Stop: voice.IsStopping = true; break;
        case Command::Pause: voice.IsPaused = true; break;
        case Command::Resume: voice.IsPaused = false; break;
        case Command::Move:
            if (voice.IsFresh) voice.At = command.At;  // else it has begun meanwhile, at the right moment
            break;
        case Command::Change: voice.How = command.How; break;
        case Command::BusGain: _buses[size_t(command.Target)].Gain = command.Value; break;
        case Command::Blend:
            // A blend from 0 to 1 in half a second steps by 128 / 24000, about 0.0053 a chunk.
            // With 0 seconds the divisor is one chunk, so a single step gets there.
            _pauseGoal = float(command.Target);
            _pauseStep =
                std::abs(_pauseGoal - _pause) * float(Chunk) / std::max(command.Value * float(Rate), float(Chunk));
            break;
    }
    ++_commands;
}

// ---- mixing ----

void MixerCore::Render(std::span<float> interleaved) {
    size_t end = _queueEnd.load(std::memory_order_acquire), next = _queueStart.load(std::memory_order_relaxed);
    for (; next != end; ++next) Obey(_queue[next % QueueSize]);
    _queueStart.store(next, std::memory_order_release);

    for (size_t done = 0; done < interleaved.size();) {
        if (!_readyLeft) MixChunk();
        size_t count = std::min(interleaved.size() - done, size_t(_readyLeft));
        std::copy_n(_ready.end() - _readyLeft, count, interleaved.begin() + long(done));
        _readyLeft -= int(count);
        done += count;
    }
    PublishSnapshot();
}

void MixerCore::MixChunk() {
    for (Output& bus : _buses) bus.IsUsed = false;
    for (Playing& voice : _voices)
        if (voice.Clip) MixVoice(voice);
    _pause =
        _pause < _pauseGoal ? std::min(_pause + _pauseStep, _pauseGoal) : std::max(_pause - _pauseStep, _pauseGoal);

    float sum[Chunk * 2] = {};
    for (int bus = 0; bus < BusCount; ++bus) MixBus(Bus(bus), sum);
    Limit(sum);
    _clock += Chunk;
}

void MixerCore::MixVoice(Playing& voice) {
    bool isSilenced = voice.IsPaused || voice.IsStopping;
    // A voice that is paused or stopped first fades for one chunk; only at exact silence is it
    // held or freed. One that has not begun has nothing to fade.
    if (isSilenced && (voice.IsFresh || (voice.Left == 0 && voice.Right == 0))) {
        if (voice.IsStopping) voice.Clip = nullptr;
        return;
    }
    // Counted from the start of this chunk: At 1000 on clock 960 begins at frame 40 and fills 88.
    // A time already past begins at 0.
    int start = int(std::clamp<int64_t>(voice.At - _clock, 0, Chunk));
    if (start == Chunk) return;
    int count = Chunk - start;

    Sound how = voice.How;
    if (isSilenced) how.Left = how.Right = 0;
    if (voice.IsFresh) voice.Left = how.Left, voice.Right = how.Right;
    voice.IsFresh = false;

    // Where this round through the clip ends.
    int64_t lapEnd = (voice.Frame / voice.Clip->Samples() + 1) * voice.Clip->Samples();
    // Fixed point with 32 bits of fraction: half speed over 128 frames makes 64 whole frames, and
    // the low half is carried on as Fraction.
    uint64_t distance = voice.Fraction + how.Step * uint64_t(count);

    if (how.Left != 0 || how.Right != 0 || voice.Left != 0 || voice.Right != 0) {
        int channels = voice.Clip->Channels(), second = channels - 1;
        // Between needs one frame before each place and two after it. At speed 16 that makes 2048
        // + 4 frames, just what _fetched holds.
        Fetch(voice, how.Loop ? INT64_MAX : lapEnd, voice.Frame - 1, int(distance >> 32) + 4);

        Output& bus = _buses[how.Output];
        if (!bus.IsUsed) bus.Samples.fill(0);
        bus.IsUsed = true;
        float* output = bus.Samples.data() + start * 2;
        float left = voice.Left, right = voice.Right;
        float leftStep = (how.Left - left) / float(count), rightStep = (how.Right - right) / float(count);
        const float* samples = _fetched.data();
        if (how.Step == uint64_t(1) << 32 && voice.Fraction == 0) {
            samples += channels;
            for (int i = 0; i < count; ++i, samples += channels) {
                *output++ += samples[0] * (left += leftStep);
                *output++ += samples[second] * (right += rightStep);
            }
        } else {
            uint64_t place = voice.Fraction;
            for (int i = 0; i < count; ++i, place += how.Step) {
                const float* s = samples + (place >> 32) * uint64_t(channels);
                float t = float(uint32_t(place)) * 0x1p-32f;
                float l = Between(s[0], s[channels], s[2 * channels], s[3 * channels], t);
                float r = second ? Between(s[1], s[3], s[5], s[7], t) : l;
                *output++ += l * (left += leftStep);
                *output++ += r * (right += rightStep);
            }
        }
    }
    // Set rather than left to the rounding of the ramp, because the test for silence above
    // compares with exactly 0.
    voice.Left = how.Left, voice.Right = how.Right;
    voice.Frame += int64_t(distance >> 32);
    voice.Fraction = uint32_t(distance);
    if (!how.Loop && voice.Frame >= lapEnd) voice.Clip = nullptr;
}

// Frames of the clip as floats, silence before its first and after its last one.
void MixerCore::Fetch(const Playing& voice, int64_t lapEnd, int64_t first, int count) {
    int channels = voice.Clip->Channels();
    float* to = _fetched.data();
    if (first < 0) {
        to = std::fill_n(to, channels, 0.f);
        ++first, --count;
    }
    // With lapEnd 1000, first 950 and count 132, 50 frames sound and 82 are silence. A looping
    // voice passes INT64_MAX and gets no gap.
    int sounding = int(std::clamp<int64_t>(lapEnd - first, 0, count));
    if (voice.Stream) {
        voice.Stream->Read(first, sounding, to);
        to += sounding * channels;
    } else {
        const int16_t* samples = voice.Clip->Decoded();
        for (int left = sounding; left > 0;) {
            int64_t inClip = first % voice.Clip->Samples();
            int piece = int(std::min<int64_t>(left, voice.Clip->Samples() - inClip));
            const int16_t* from = samples + inClip * channels;
            to = std::transform(from, from + piece * channels, to, [](int16_t s) { return float(s) * 0x1p-15f; });
            first += piece, left -= piece;
        }
    }
    std::fill_n(to, (count - sounding) * channels, 0.f);
}

void MixerCore::MixBus(Bus number, float* sum) {
    Output& bus = _buses[number];
    float gain = bus.Gain * (number == SFXGame || number == SFXUI ? _buses[SFX].Gain : 1);
    if (number == SFXGame) gain *= 1 + (PausedGameSounds - 1) * _pause;
    // Updated for an unused bus too, so that its next sound starts near the present gain and not
    // with a ramp from a long outdated one.
    float heard = std::exchange(bus.Heard, gain), step = (gain - heard) / Chunk;
    if (!bus.IsUsed) {
        std::fill(std::begin(bus.Low), std::end(bus.Low), 0.f);
        return;
    }
    // While paused, the game and its music sound as if from behind a door.
    if (_pause > 0 && (number == Music || number == SFXGame)) {
        // Even samples are left and odd ones right; Low keeps two filter stages for each side.
        for (size_t i = 0; i < bus.Samples.size(); ++i) {
            float& once = bus.Low[i & 1];
            float& twice = bus.Low[2 + (i & 1)];
            once += (bus.Samples[i] - once) * PausedLowShare;
            twice += (once - twice) * PausedLowShare;
            bus.Samples[i] += (twice - bus.Samples[i]) * _pause;
        }
    }
    for (size_t i = 0; i < bus.Samples.size(); i += 2) {
        heard += step;
        sum[i] += bus.Samples[i] * heard;
        sum[i + 1] += bus.Samples[i + 1] * heard;
    }
}

// Gives out the chunk that waited and keeps the new one. The gain runs straight from one chunk's edge to
// the next, and at each edge both neighbours fit below the loudest sample.
void MixerCore::Limit(float* samples) {
    float peak = 0;
    for (int i = 0; i < Chunk * 2; ++i) peak = std::max(peak, std::abs(samples[i]));
    float limit = peak > LoudestSample ? LoudestSample / peak : 1;
    // This is the gain at the edge between the waiting chunk and the new one. If the new one peaks
    // at 1.96, its limit is 0.5 and the waiting chunk already falls to 0.5 ahead of it; afterwards
    // the gain rises by at most 2 percent a chunk.
    float goal = std::min({_waitingLimit, limit, _limit * LimiterRecovery});
    float gain = _limit, step = (goal - _limit) / Chunk;
    for (int i = 0; i < Chunk * 2; i += 2) {
        gain += step;
        _ready[size_t(i)] = std::clamp(_waiting[size_t(i)] * gain, -1.f, 1.f);
        _ready[size_t(i) + 1] = std::clamp(_waiting[size_t(i) + 1] * gain, -1.f, 1.f);
    }
    _limit = goal;
    _waitingLimit = limit;
    std::copy_n(samples, Chunk * 2, _waiting.begin());
    _readyLeft = Chunk * 2;
}

}  // namespace engine
