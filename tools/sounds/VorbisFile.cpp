/*
 * Encodes samples as Ogg Vorbis. WriteVorbis feeds an Encoder piece by piece; its constructor
 * writes the headers, Write passes on the pages that are ready, and an empty Write marks the end
 * and must come last. The file gets its real name once all is written.
 */
#include "VorbisFile.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include <vorbis/vorbisenc.h>

namespace {

constexpr float Quality = 0.5f;  // -0.1 to 1

class Encoder {
public:
    Encoder(std::ostream& file, int channels) : _file(file) {
        vorbis_info_init(&_info);
        if (vorbis_encode_init_vbr(&_info, channels, Rate, Quality))
            throw std::runtime_error("cannot encode this sound");
        vorbis_analysis_init(&_state, &_info);
        vorbis_block_init(&_state, &_block);
        ogg_stream_init(&_stream, 1);

        vorbis_comment comment;
        vorbis_comment_init(&comment);
        ogg_packet headers[3];
        vorbis_analysis_headerout(&_state, &comment, &headers[0], &headers[1], &headers[2]);
        for (ogg_packet& header : headers) ogg_stream_packetin(&_stream, &header);
        vorbis_comment_clear(&comment);
        // Flushing puts the headers on pages of their own, since the sound must begin on a new
        // page.
        WritePages(ogg_stream_flush);
    }
    ~Encoder() {
        // In reverse order of the setup, as the block leans on the state and the state on the
        // info.
        ogg_stream_clear(&_stream);
        vorbis_block_clear(&_block);
        vorbis_dsp_clear(&_state);
        vorbis_info_clear(&_info);
    }
    Encoder(const Encoder&) = delete;

    // None: the end.
    void Write(const std::vector<Samples>& channels, size_t first, size_t count) {
        float** buffer = vorbis_analysis_buffer(&_state, int(count));
        for (size_t i = 0; i < channels.size(); ++i) std::copy_n(channels[i].begin() + long(first), count, buffer[i]);
        // A count of 0 tells the library that the sound is over, so that the loop below drains
        // what it still holds.
        vorbis_analysis_wrote(&_state, int(count));
        while (vorbis_analysis_blockout(&_state, &_block) == 1) {
            vorbis_analysis(&_block, nullptr);
            vorbis_bitrate_addblock(&_block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&_state, &packet);)
                ogg_stream_packetin(&_stream, &packet);
            WritePages(ogg_stream_pageout);
        }
    }

private:
    void WritePages(int (*take)(ogg_stream_state*, ogg_page*)) {
        for (ogg_page page; take(&_stream, &page);) {
            _file.write(reinterpret_cast<char*>(page.header), page.header_len);
            _file.write(reinterpret_cast<char*>(page.body), page.body_len);
        }
    }

    std::ostream& _file;
    vorbis_info _info;
    vorbis_dsp_state _state;
    vorbis_block _block;
    ogg_stream_state _stream;
};

}  // namespace

void WriteVorbis(const std::filesystem::path& file, const std::vector<Samples>& channels) {
    // Whole or not at all: a build may be stopped.
    std::filesystem::path unfinished = file.string() + ".part";
    {
        std::ofstream output(unfinished, std::ios::binary);
        Encoder encoder(output, int(channels.size()));
        constexpr size_t piece = 4096;
        // The first channel sets the length, so the others must have as many samples.
        size_t count = channels[0].size();
        for (size_t first = 0; first < count; first += piece)
            encoder.Write(channels, first, std::min(piece, count - first));
        encoder.Write(channels, count, 0);
        // A failed write is remembered by the stream and found here, before the rename can replace
        // the old file. The inner block closes the file first.
        if (!output.flush()) throw std::runtime_error("cannot write the file");
    }
    std::filesystem::rename(unfinished, file);
}
