#include "engine/render/PictureFile.h"

#include <cstring>
#include <fstream>
#include <stdexcept>

#include <zstd.h>

namespace engine {

namespace {

constexpr int FastLevel = 6;  // of compression; reading costs the same at every level

// The file's first bytes. Built on the machine that plays, so its byte order is the machine's.
struct Header {
    char Mark[4] = {'P', 'I', 'C', '1'};
    int32_t PixelWidth, PixelHeight;
    float Size[2], Pivot[2], Borders[4];
    uint8_t RepeatsX, RepeatsY, PageLength, Unused = 0;
    float PageArea[4];
};

}  // namespace

PictureFile PictureFile::Read(const std::string& file, bool withPixels) {
    std::ifstream input(file, std::ios::binary);
    Header h;
    if (!input.read(reinterpret_cast<char*>(&h), sizeof h) || std::memcmp(h.Mark, Header().Mark, 4) != 0)
        throw std::runtime_error("no picture of this game");
    PictureFile picture;
    picture.PixelWidth = h.PixelWidth, picture.PixelHeight = h.PixelHeight;
    picture.Size = {h.Size[0], h.Size[1]};
    picture.Pivot = {h.Pivot[0], h.Pivot[1]};
    picture.Borders = {h.Borders[0], h.Borders[1], h.Borders[2], h.Borders[3]};
    picture.RepeatsX = h.RepeatsX, picture.RepeatsY = h.RepeatsY;
    picture.PageArea = {{h.PageArea[0], h.PageArea[1]}, {h.PageArea[2], h.PageArea[3]}};
    picture.Page.resize(h.PageLength);
    input.read(picture.Page.data(), h.PageLength);
    if (!withPixels) return picture;

    std::vector<char> packed{std::istreambuf_iterator<char>(input), {}};
    picture.Pixels.resize(size_t(h.PixelWidth) * size_t(h.PixelHeight) * 4);
    if (ZSTD_decompress(picture.Pixels.data(), picture.Pixels.size(), packed.data(), packed.size()) !=
        picture.Pixels.size())
        throw std::runtime_error("the picture is damaged");
    return picture;
}

void PictureFile::Write(const std::string& file) const {
    Header h;
    h.PixelWidth = PixelWidth, h.PixelHeight = PixelHeight;
    for (int i : {0, 1})
        h.Size[i] = Size[i], h.Pivot[i] = Pivot[i], h.PageArea[i] = PageArea.Min[i],
        h.PageArea[i + 2] = PageArea.Size[i];
    for (int i : {0, 1, 2, 3}) h.Borders[i] = Borders[i];
    h.RepeatsX = RepeatsX, h.RepeatsY = RepeatsY, h.PageLength = uint8_t(Page.size());
    std::vector<char> packed(ZSTD_compressBound(Pixels.size()));
    size_t size = ZSTD_compress(packed.data(), packed.size(), Pixels.data(), Pixels.size(), FastLevel);

    std::ofstream output(file, std::ios::binary);
    output.write(reinterpret_cast<const char*>(&h), sizeof h);
    output.write(Page.data(), h.PageLength);
    output.write(packed.data(), std::streamsize(size));
    output.close();
    if (!output) throw std::runtime_error("cannot write " + file);
}

}  // namespace engine
