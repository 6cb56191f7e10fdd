/*
 * Writes pictures to files and reads them back, whole or some rows at a time. A file is a header,
 * the path of the page, then the picture and its smaller copies, packed with zstd in strips of
 * whole rows. Neither the sizes of the copies nor the rows of a strip are stored: Write and
 * PictureRows both work them out with SizesIn and RowsOfStrip, so changing either function breaks
 * the reading of existing files. PictureRows loads the packed bytes it needs when it is built, and
 * Next then unpacks one strip per call.
 */
#include "engine/render/PictureFile.h"

#include <cstring>
#include <fstream>
#include <memory>
#include <numeric>
#include <stdexcept>
#include <utility>

#include <zstd.h>

namespace engine {

namespace {

constexpr int FastLevel = 6;  // of compression; reading costs the same at every level

// Rows are packed in strips that fit into the processor's cache.
int RowsOfStrip(int width) {
    constexpr int StripBytes = 256 << 10;
    // At least one row, however wide. A width of 1000 takes 4000 bytes a row, so 65 rows make a
    // strip.
    return std::max(StripBytes / (width * 4), 1);
}

// The file's first bytes. Built on the machine that plays, so its byte order is the machine's.
struct Header {
    // ReadHeader compares these bytes with a default header's, so changing them along with the
    // layout makes files of the former layout fail at once.
    char Mark[4] = {'P', 'I', 'C', '3'};
    int32_t PixelWidth, PixelHeight;
    float Size[2], Pivot[2], Borders[4];
    uint8_t RepeatsX, RepeatsY, PageLength, Unused = 0;
    float PageArea[4];
    float SmallShare;
    uint32_t Bytes[4];  // packed, of the picture and its smaller copies; they follow the page's path
};
constexpr int MostSizes = std::size(Header().Bytes);

Header ReadHeader(std::ifstream& input) {
    Header header;
    if (!input.read(reinterpret_cast<char*>(&header), sizeof header) ||
        std::memcmp(header.Mark, Header().Mark, sizeof header.Mark) != 0)
        throw std::runtime_error("no picture of this game");
    return header;
}

glm::ivec2 Shrunk(glm::ivec2 size, float share) {
    return {std::max(int(float(size.x) * share), 1), std::max(int(float(size.y) * share), 1)};
}

// The picture and the smaller copies that its file holds: of a fine one as many as a device takes, of others that for
// small windows.
std::vector<glm::ivec2> SizesIn(glm::ivec2 size, float smallShare) {
    // At a share of 0.5, 1000x600 gives four sizes, down to 125x75; at 0.75 two, the second
    // 750x450; at 1 only itself. A tiny picture stops early at 1x1.
    std::vector<glm::ivec2> sizes{size};
    if (smallShare <= 0.5f)
        while (int(sizes.size()) < MostSizes && sizes.back() != glm::ivec2(1, 1))
            sizes.push_back(Shrunk(sizes.back(), smallShare));
    else if (smallShare < 1)
        sizes.push_back(Shrunk(size, smallShare));
    return sizes;
}

// Each pixel is a mean of the four around its middle.
std::vector<uint8_t> Resized(const std::vector<uint8_t>& pixels, glm::ivec2 from, glm::ivec2 to) {
    struct Between {
        size_t First, Second;
        float Share;  // of the second
    };
    auto between = [](int place, int whole, int wanted) {
        // Middles are matched, not corners. From 4 pixels to 2, place 0 lands at 0.5 and place 1
        // at 2.5: even means of pixels 0 and 1, and of 2 and 3. The limits at 0 and whole - 1 keep
        // both pixels inside the picture.
        float middle = std::max((float(place) + 0.5f) * float(whole) / float(wanted) - 0.5f, 0.f);
        int first = int(middle);
        return Between{size_t(first), size_t(std::min(first + 1, whole - 1)), middle - float(first)};
    };
    std::vector<uint8_t> resized;
    resized.reserve(size_t(to.x) * size_t(to.y) * 4);
    for (int y = 0; y < to.y; ++y) {
        Between rows = between(y, from.y, to.y);
        for (int x = 0; x < to.x; ++x) {
            Between columns = between(x, from.x, to.x);
            for (size_t channel = 0; channel < 4; ++channel) {
                auto inRow = [&](size_t row) {
                    const uint8_t* values = &pixels[row * size_t(from.x) * 4 + channel];
                    return glm::mix(float(values[columns.First * 4]), float(values[columns.Second * 4]), columns.Share);
                };
                // The cast cuts off the fraction, so the added half rounds to the nearest value.
                resized.push_back(uint8_t(glm::mix(inRow(rows.First), inRow(rows.Second), rows.Share) + 0.5f));
            }
        }
    }
    return resized;
}

// Each strip becomes a zstd frame of its own, so that Next can find its end and unpack it without
// the others.
std::vector<char> Packed(std::span<const uint8_t> pixels, int width) {
    std::vector<char> packed;
    const size_t stripBytes = size_t(RowsOfStrip(width) * width) * 4;
    while (!pixels.empty()) {
        std::span<const uint8_t> strip = pixels.first(std::min(stripBytes, pixels.size()));
        size_t start = packed.size();
        packed.resize(start + ZSTD_compressBound(strip.size()));
        packed.resize(start +
                      ZSTD_compress(&packed[start], packed.size() - start, strip.data(), strip.size(), FastLevel));
        pixels = pixels.subspan(strip.size());
    }
    return packed;
}

// One for all strips: its memory costs more time than to unpack one.
ZSTD_DCtx* Unpacker() {
    thread_local const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> unpacker(ZSTD_createDCtx(), ZSTD_freeDCtx);
    return unpacker.get();
}

}  // namespace

PictureFile PictureFile::ReadWithoutPixels(const std::string& file) {
    std::ifstream input(file, std::ios::binary);
    Header h = ReadHeader(input);
    PictureFile picture;
    picture.PixelWidth = h.PixelWidth, picture.PixelHeight = h.PixelHeight;
    picture.Size = {h.Size[0], h.Size[1]};
    picture.Pivot = {h.Pivot[0], h.Pivot[1]};
    picture.Borders = {h.Borders[0], h.Borders[1], h.Borders[2], h.Borders[3]};
    picture.RepeatsX = h.RepeatsX, picture.RepeatsY = h.RepeatsY;
    picture.PageArea = {{h.PageArea[0], h.PageArea[1]}, {h.PageArea[2], h.PageArea[3]}};
    picture.Page.resize(h.PageLength);
    input.read(picture.Page.data(), h.PageLength);
    picture.SmallShare = h.SmallShare;
    return picture;
}

PictureFile PictureFile::ReadAll(const std::string& file) {
    PictureFile picture = ReadWithoutPixels(file);
    PictureRows rows(file, PictureRows::Detail::Full);
    // The smaller copies of a fine picture follow with Step 1 and up; only Step 0 belongs in
    // Pixels.
    for (PictureRows::Strip strip = rows.Next(); strip.Step == 0 && !strip.Pixels.empty(); strip = rows.Next())
        picture.Pixels.insert(picture.Pixels.end(), strip.Pixels.begin(), strip.Pixels.end());
    return picture;
}

void PictureFile::Write(const std::string& file) const {
    Header h{};
    h.PixelWidth = PixelWidth, h.PixelHeight = PixelHeight;
    for (int i : {0, 1})
        h.Size[i] = Size[i], h.Pivot[i] = Pivot[i], h.PageArea[i] = PageArea.Min[i],
        h.PageArea[i + 2] = PageArea.Size[i];
    for (int i : {0, 1, 2, 3}) h.Borders[i] = Borders[i];
    h.RepeatsX = RepeatsX, h.RepeatsY = RepeatsY, h.PageLength = uint8_t(Page.size());
    h.SmallShare = SmallShare;

    const std::vector<glm::ivec2> sizes = SizesIn({PixelWidth, PixelHeight}, SmallShare);
    std::vector<uint8_t> pixels = Pixels;
    std::vector<char> packed;
    for (size_t i = 0; i < sizes.size(); ++i) {
        // Each copy is made from the one before. Going straight to a quarter of the size would
        // leave pixels out, as only four are mixed into one.
        if (i > 0) pixels = Resized(pixels, sizes[i - 1], sizes[i]);
        std::vector<char> some = Packed(pixels, sizes[i].x);
        h.Bytes[i] = uint32_t(some.size());
        packed.insert(packed.end(), some.begin(), some.end());
    }

    std::ofstream output(file, std::ios::binary);
    output.write(reinterpret_cast<const char*>(&h), sizeof h);
    output.write(Page.data(), h.PageLength);
    output.write(packed.data(), std::streamsize(packed.size()));
    // Closing writes out what is still buffered, so that a failure there shows in the test below.
    output.close();
    if (!output) throw std::runtime_error("cannot write " + file);
}

PictureRows::PictureRows(const std::string& file, Detail detail) {
    std::ifstream input(file, std::ios::binary);
    Header h = ReadHeader(input);
    _sizes = SizesIn({h.PixelWidth, h.PixelHeight}, h.SmallShare);
    // The first copy is for small windows. A picture that is not fine has no use for it beside itself.
    constexpr size_t MostSteps = MostSizes - 1;
    // A fine 1000x600 at 0.5 has four sizes and hands out three: Full those 1000, 500 and 250
    // wide, Small those 500, 250 and 125 wide. Other pictures hand out one: themselves or, for
    // Small, their copy if there is one.
    size_t first = detail == Detail::Small && _sizes.size() > 1 ? 1 : 0;
    size_t count = h.SmallShare <= 0.5f ? std::min(_sizes.size() - first, MostSteps) : 1;
    _sizes = {_sizes.begin() + int(first), _sizes.begin() + int(first + count)};

    input.ignore(h.PageLength + std::accumulate(h.Bytes, h.Bytes + first, 0));
    _packed.resize(std::accumulate(h.Bytes + first, h.Bytes + first + count, size_t(0)));
    if (!input.read(_packed.data(), std::streamsize(_packed.size())))
        throw std::runtime_error("the picture is cut off");
}

PictureRows::Strip PictureRows::Next() {
    // A size is left only at the call after its last strip. The empty strip ends the reading:
    // _step then has no entry in _sizes, so callers stop there.
    if (_row == _sizes[size_t(_step)].y) ++_step, _row = 0;
    if (_step == Steps()) return {_step, 0, 0, 0, {}};
    const glm::ivec2 size = _sizes[size_t(_step)];
    const int rows = std::min(RowsOfStrip(size.x), size.y - _row);
    _pixels.resize(size_t(rows * size.x) * 4);
    const char* packed = _packed.data() + _unpacked;
    size_t bytes = ZSTD_findFrameCompressedSize(packed, _packed.size() - _unpacked);
    // A frame must unpack to exactly the rows expected here. An error code of zstd differs from
    // that size too, so one comparison finds both.
    if (ZSTD_isError(bytes) ||
        ZSTD_decompressDCtx(Unpacker(), _pixels.data(), _pixels.size(), packed, bytes) != _pixels.size())
        throw std::runtime_error("the picture is damaged");
    _unpacked += bytes;
    // Pixels points into _pixels, which the next call overwrites. At 1000x600 FirstRow goes 0, 65
    // and so on to 585, where 15 rows remain.
    return {_step, std::exchange(_row, _row + rows), size.x, rows, _pixels};
}

}  // namespace engine
