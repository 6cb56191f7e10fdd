#pragma once
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Asset.h"

namespace engine {

// A sound of one or two channels: "sounds/NAME.ogg" or "music/NAME.ogg" of the content. Short ones are
// decoded once, long ones while they play.
class AudioClip : public Asset {
public:
    static std::shared_ptr<AudioClip> FromVorbis(std::string file);  // the whole file; throws when it is none
    static std::shared_ptr<AudioClip> FromSamples(std::span<const float> interleaved, int channels, int rate);

    float Length() const { return float(double(_frames) / _rate); }  // seconds
    int64_t Samples() const { return _frames; }                      // of each channel
    int Channels() const { return _channels; }
    int Rate() const { return _rate; }  // samples a second

    // ---- for the mixer ----
    bool IsStreamed() const { return _frames > LongestDecoded * _rate; }
    const std::string& File() const { return _file; }
    // The samples of a short clip; the first call decodes them. Callable from any thread.
    const int16_t* Decoded() const;

private:
    static constexpr int64_t LongestDecoded = 5;  // seconds

    int _channels = 1;
    int _rate = 0;
    int64_t _frames = 0;
    std::string _file;
    mutable std::once_flag _isDecoded;
    mutable std::vector<int16_t> _samples;
};

}  // namespace engine
