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
    char Mark[4] = {'P', 'I', 'C', '2'};
    int32_t PixelWidth, PixelHeight;
    float Size[2], Pivot[2], Borders[4];
    uint8_t RepeatsX, RepeatsY, PageLength, Unused = 0;
    float PageArea[4];
    uint32_t HalfBytes, FullBytes;  // packed; they follow the page's path in this order
};

int Half(int pixels) { return (pixels + 1) / 2; }

// Each pixel is the mean of the four around its middle.
std::vector<uint8_t> Halved(const PictureFile& picture) {
    struct Between {
        size_t First, Second;
        float Share;  // of the second
    };
    auto between = [](int place, int whole) {
        float middle = (float(place) + 0.5f) * float(whole) / float(Half(whole)) - 0.5f;
        int first = int(middle);
        return Between{size_t(first), size_t(std::min(first + 1, whole - 1)), middle - float(first)};
    };
    size_t rowBytes = size_t(picture.PixelWidth) * 4;
    std::vector<uint8_t> half;
    half.reserve(size_t(Half(picture.PixelWidth)) * size_t(Half(picture.PixelHeight)) * 4);
    for (int y = 0; y < Half(picture.PixelHeight); ++y) {
        Between rows = between(y, picture.PixelHeight);
        for (int x = 0; x < Half(picture.PixelWidth); ++x) {
            Between columns = between(x, picture.PixelWidth);
            for (size_t channel = 0; channel < 4; ++channel) {
                auto inRow = [&](size_t row) {
                    const uint8_t* values = &picture.Pixels[row * rowBytes + channel];
                    return glm::mix(float(values[columns.First * 4]), float(values[columns.Second * 4]), columns.Share);
                };
                half.push_back(uint8_t(glm::mix(inRow(rows.First), inRow(rows.Second), rows.Share) + 0.5f));
            }
        }
    }
    return half;
}

std::vector<char> Packed(const std::vector<uint8_t>& pixels) {
    std::vector<char> packed(ZSTD_compressBound(pixels.size()));
    packed.resize(ZSTD_compress(packed.data(), packed.size(), pixels.data(), pixels.size(), FastLevel));
    return packed;
}

}  // namespace

PictureFile PictureFile::Read(const std::string& file, Detail detail) {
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
    picture.HasHalf = h.HalfBytes > 0;
    if (detail == Detail::None) return picture;

    bool isHalf = detail == Detail::Half && picture.HasHalf;
    if (isHalf)
        picture.PixelWidth = Half(h.PixelWidth), picture.PixelHeight = Half(h.PixelHeight);
    else
        input.ignore(h.HalfBytes);
    std::vector<char> packed(isHalf ? h.HalfBytes : h.FullBytes);
    input.read(packed.data(), std::streamsize(packed.size()));
    picture.Pixels.resize(size_t(picture.PixelWidth) * size_t(picture.PixelHeight) * 4);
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
    std::vector<char> half = HasHalf ? Packed(Halved(*this)) : std::vector<char>(), full = Packed(Pixels);
    h.HalfBytes = uint32_t(half.size()), h.FullBytes = uint32_t(full.size());

    std::ofstream output(file, std::ios::binary);
    output.write(reinterpret_cast<const char*>(&h), sizeof h);
    output.write(Page.data(), h.PageLength);
    for (const std::vector<char>* packed : {&half, &full})
        output.write(packed->data(), std::streamsize(packed->size()));
    output.close();
    if (!output) throw std::runtime_error("cannot write " + file);
}

}  // namespace engine
