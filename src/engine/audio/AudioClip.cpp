#include "engine/audio/AudioClip.h"

#include <stdexcept>

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include "engine/audio/VorbisStream.h"

namespace engine {

namespace {

std::unique_ptr<stb_vorbis, decltype(&stb_vorbis_close)> Open(const std::string& file) {
    int error = 0;
    stb_vorbis* decoder =
        stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(file.data()), int(file.size()), &error, nullptr);
    if (!decoder) throw std::runtime_error("no Ogg Vorbis sound, error " + std::to_string(error));
    return {decoder, stb_vorbis_close};
}

// The decoder plays a file that is cut off without a word. A whole one ends with a page marked as the last.
bool IsWhole(std::string_view file) {
    constexpr size_t Flags = 5, SegmentCount = 26, Header = 27;
    constexpr int LastPage = 4;
    while (file.size() >= Header) {
        size_t segments = uint8_t(file[SegmentCount]), length = Header + segments;
        for (char segment : file.substr(Header, segments)) length += uint8_t(segment);
        if (length > file.size()) return false;
        if (file[Flags] & LastPage) return true;
        file.remove_prefix(length);
    }
    return false;
}

}  // namespace

std::shared_ptr<AudioClip> AudioClip::FromVorbis(std::string file) {
    auto clip = std::make_shared<AudioClip>();
    clip->_file = std::move(file);
    if (!IsWhole(clip->_file)) throw std::runtime_error("the sound is cut off, or no Ogg file");
    auto decoder = Open(clip->_file);
    stb_vorbis_info info = stb_vorbis_get_info(decoder.get());
    clip->_channels = info.channels;
    clip->_rate = int(info.sample_rate);
    clip->_frames = stb_vorbis_stream_length_in_samples(decoder.get());
    if (info.channels > 2 || clip->_frames == 0)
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
        auto decoder = Open(_file);
        stb_vorbis_get_samples_short_interleaved(decoder.get(), _channels, _samples.data(), int(_samples.size()));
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
