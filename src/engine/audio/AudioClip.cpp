#include "engine/audio/AudioClip.h"

#include <cstring>
#include <stdexcept>

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include "engine/audio/VorbisStream.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

std::unique_ptr<stb_vorbis, decltype(&stb_vorbis_close)> Open(const std::string& file) {
    int error = 0;
    stb_vorbis* decoder =
        stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(file.data()), int(file.size()), &error, nullptr);
    if (!decoder) throw std::runtime_error("no Ogg Vorbis sound, error " + std::to_string(error));
    return {decoder, stb_vorbis_close};
}

struct VorbisFacts {
    uint8_t Channels = 0;
    uint32_t Rate = 0;
    int64_t Frames = 0;
};

template <class T>
T ReadAt(std::string_view file, size_t place) {
    T value;
    std::memcpy(&value, &file[place], sizeof value);
    return value;
}

// Read from the pages' own heads: setting up a decoder takes a millisecond, and most sounds are loaded long before they
// are heard. It would also play a file that is cut off without a word, where a whole one ends with a page marked as the
// last.
VorbisFacts FactsOf(std::string_view file) {
    constexpr size_t Flags = 5, FramesSoFar = 6, SegmentCount = 26, Header = 27;
    constexpr size_t Codec = 1, Channels = 11, Rate = 12, CodecHeader = 30;
    constexpr int LastPage = 4;
    VorbisFacts facts;
    while (file.size() >= Header) {
        size_t segments = uint8_t(file[SegmentCount]), length = Header + segments;
        std::string_view content = file.substr(std::min(length, file.size()));
        for (char segment : file.substr(Header, segments)) length += uint8_t(segment);
        if (length > file.size()) break;
        if (!facts.Rate) {
            if (content.size() < CodecHeader || !content.substr(Codec).starts_with("vorbis")) break;
            facts.Channels = ReadAt<uint8_t>(content, Channels);
            facts.Rate = ReadAt<uint32_t>(content, Rate);
        }
        facts.Frames = ReadAt<int64_t>(file, FramesSoFar);
        if (file[Flags] & LastPage) return facts;
        file.remove_prefix(length);
    }
    throw std::runtime_error("the sound is cut off, or no Ogg Vorbis file");
}

}  // namespace

std::shared_ptr<AudioClip> AudioClip::FromVorbis(std::string file) {
    auto clip = std::make_shared<AudioClip>();
    clip->_file = std::move(file);
    const VorbisFacts facts = FactsOf(clip->_file);
    clip->_channels = facts.Channels;
    clip->_rate = int(facts.Rate);
    clip->_frames = facts.Frames;
    if (clip->_channels < 1 || clip->_channels > 2 || clip->_rate <= 0 || clip->_frames <= 0)
        throw std::runtime_error("a sound needs one or two channels and some length");
    return clip;
}

std::shared_ptr<AudioClip> AudioClip::FromSamples(std::span<const float> interleaved, int channels, int rate) {
    auto clip = std::make_shared<AudioClip>();
    clip->_channels = channels;
    clip->_rate = rate;
    clip->_frames = int64_t(interleaved.size()) / channels;
    std::call_once(clip->_isDecoded, [&] {
        for (float sample : interleaved)
            clip->_samples.push_back(int16_t(std::lrint(std::clamp(sample * 32768, -32768.f, 32767.f))));
    });
    return clip;
}

const int16_t* AudioClip::Decoded() const {
    std::call_once(_isDecoded, [this] {
        _samples.resize(size_t(_frames * _channels));
        try {
            auto decoder = Open(_file);
            stb_vorbis_get_samples_short_interleaved(decoder.get(), _channels, _samples.data(), int(_samples.size()));
        } catch (const std::exception& error) {
            Log::Error("The sound {} stays silent: {}", Name(), error.what());
        }
    });
    return _samples.data();
}

// ---- streams ----

VorbisStream::VorbisStream(std::shared_ptr<const AudioClip> clip, int64_t firstFrame)
    : _clip(std::move(clip)),
      _decoder(Open(_clip->File()).release()),
      _channels(_clip->Channels()),
      _ring(size_t(Capacity * _channels)),
      _written(firstFrame),
      _read(firstFrame) {
    if (firstFrame) stb_vorbis_seek(_decoder, unsigned(firstFrame % _clip->Samples()));
}
VorbisStream::~VorbisStream() { stb_vorbis_close(_decoder); }

bool VorbisStream::Fill(int mostFrames) {
    int64_t written = _written.load(std::memory_order_relaxed), read = _read.load(std::memory_order_acquire);
    if (read > written) {  // it played on silently, or we came too late
        written = read;
        stb_vorbis_seek(_decoder, unsigned(written % _clip->Samples()));
    }
    int64_t end = std::min(written + mostFrames, read + Capacity);
    if (written == end) return false;
    while (written < end) {
        // One piece reaches neither over the ring's end nor over the clip's.
        int64_t inClip = written % _clip->Samples();
        int64_t count = std::min({end - written, Capacity - written % Capacity, _clip->Samples() - inClip});
        int decoded =
            stb_vorbis_get_samples_float_interleaved(_decoder, _channels, Slot(written), int(count) * _channels);
        if (decoded < count) std::fill(Slot(written) + decoded * _channels, Slot(written) + count * _channels, 0.f);
        if (inClip + count == _clip->Samples()) stb_vorbis_seek_start(_decoder);
        written += count;
    }
    _written.store(written, std::memory_order_release);
    return true;
}

void VorbisStream::Read(int64_t first, int count, float* interleaved) {
    _read.store(first, std::memory_order_release);
    int64_t ready = std::clamp<int64_t>(_written.load(std::memory_order_acquire) - first, 0, count);
    for (int64_t frame = first; frame < first + ready; ++frame)
        for (int channel = 0; channel < _channels; ++channel) *interleaved++ = Slot(frame)[channel];
    std::fill_n(interleaved, (count - ready) * _channels, 0.f);
}

}  // namespace engine
