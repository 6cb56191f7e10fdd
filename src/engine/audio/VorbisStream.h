#pragma once
#include <atomic>
#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"

struct stb_vorbis;

namespace engine {

// A long clip on its way to one voice: one thread decodes ahead, the mixer's reads, without locks.
// Frames are counted on over the clip's end, where it begins again.
class VorbisStream {
public:
    VorbisStream(std::shared_ptr<const AudioClip> clip, int64_t firstFrame);
    ~VorbisStream();
    VorbisStream(const VorbisStream&) = delete;

    // Decodes ahead of the reader, at most so many frames. False when there was nothing to do.
    bool Fill(int mostFrames);
    // The reader's next frames, which never go back. What has not been decoded yet is silence.
    void Read(int64_t first, int count, float* interleaved);

private:
    static constexpr int64_t Capacity = 1 << 15;  // frames, two thirds of a second
    float* Slot(int64_t frame) { return &_ring[size_t(frame % Capacity * _channels)]; }

    std::shared_ptr<const AudioClip> _clip;
    stb_vorbis* _decoder;
    int _channels;
    std::vector<float> _ring;
    std::atomic<int64_t> _written;  // frames before this one are in the ring, unless read already
    std::atomic<int64_t> _read;     // the reader needs none before this one
};

}  // namespace engine
