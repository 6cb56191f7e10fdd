/*
 * Turns an SVG file into a picture of RGBA pixels with its layout values. Draw first replaces the
 * color names in the text, then reads the data- attributes of the root element, and last has
 * librsvg render the same text through cairo. Attributes that are missing leave the picture's
 * defaults in place, while malformed ones throw. Failures are thrown as exceptions without the
 * file's name, so a caller has to add it.
 */
#include "Drawing.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

#include <librsvg/rsvg.h>
#include <nlohmann/json.hpp>

namespace {

constexpr float UsualPixels = 3, SmallWindowPixels = 1.6f;  // for each unit

std::string ReadWhole(const std::filesystem::path& file) {
    std::ifstream input(file, std::ios::binary);
    if (!input) throw std::runtime_error("cannot be read");
    return {std::istreambuf_iterator<char>(input), {}};
}

// "@ink" becomes the colour's value.
std::string FillInColors(const std::string& svg, const ColorNames& colors) {
    // A name is the longest run of letters and digits after the sign, so "@ink2" looks for "ink2"
    // and never falls back to "ink".
    std::string filled;
    for (size_t i = 0; i < svg.size(); ++i) {
        if (svg[i] != '@') {
            filled += svg[i];
            continue;
        }
        size_t end = i + 1;
        while (end < svg.size() && std::isalnum((unsigned char)svg[end])) ++end;
        std::string name = svg.substr(i + 1, end - i - 1);
        auto color = colors.find(name);
        if (color == colors.end()) throw std::runtime_error("there is no color @" + name);
        filled += color->second;
        // The loop adds one again: for "@ink;" at 0, end is 4, i becomes 3, and the next character
        // read is the semicolon.
        i = end - 1;
    }
    return filled;
}

// An attribute of the root element; empty when it is not there.
std::string RootAttribute(const std::string& svg, const std::string& name) {
    // Plain text search, not a parser: the attribute must follow a space and use double quotes. A
    // hit behind the first '>' belongs to another element; npos is larger than any position, so
    // "not found" takes the same exit.
    size_t root = svg.find("<svg"), end = svg.find('>', root);
    size_t at = svg.find(" " + name + "=\"", root);
    if (at >= end) return {};
    // Skips the name together with the space, the equals sign and the opening quote.
    at += name.size() + 3;
    return svg.substr(at, svg.find('"', at) - at);
}

// Empty text gives an empty list, which callers read as "not set"; otherwise the count must match
// exactly. "0.5 1" gives two numbers, while "0.5,1" fails at the comma.
std::vector<float> Numbers(const std::string& text, const std::string& name, size_t count) {
    std::vector<float> numbers;
    const char* end = text.data() + text.size();
    for (const char* at = text.data(); at < end;) {
        float number;
        auto [next, error] = std::from_chars(at, end, number);
        if (error != std::errc()) throw std::runtime_error(name + " needs numbers with spaces between");
        numbers.push_back(number);
        for (at = next; at < end && *at == ' ';) ++at;
    }
    if (!numbers.empty() && numbers.size() != count)
        throw std::runtime_error(name + " needs " + std::to_string(count) + " numbers");
    return numbers;
}

// Owns the error that a GLib call may leave behind. Throw copies the message into the exception
// before the destructor frees it.
struct GlibError {
    GError* Raised = nullptr;
    ~GlibError() { g_clear_error(&Raised); }
    void Throw() const { throw std::runtime_error(Raised ? Raised->message : "cannot be drawn"); }
};

void Rasterise(const std::string& svg, engine::PictureFile& picture, float perUnit) {
    GlibError error;
    std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error.Raised),
        g_object_unref);
    if (!drawing) error.Throw();
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height) || width <= 0 || height <= 0)
        throw std::runtime_error("the drawing needs a width and a height");
    picture.Size = {float(width), float(height)};
    // The share of the full size that a small window needs: a half from 3 pixels per unit on, 1.6
    // / 2 = 0.8 at 2, and never more than 1.
    picture.SmallShare = perUnit >= UsualPixels ? 0.5f : std::min(SmallWindowPixels / perUnit, 1.f);
    // Sizes round up so that no edge is cut off. The 0.01 absorbs float noise: 10 units at 1.1
    // come to slightly over 11 and must not become 12.
    picture.PixelWidth = int(std::ceil(width * perUnit - 0.01));
    picture.PixelHeight = int(std::ceil(height * perUnit - 0.01));

    std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.PixelWidth, picture.PixelHeight),
        cairo_surface_destroy);
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> context(cairo_create(surface.get()), cairo_destroy);
    RsvgRectangle place{0, 0, double(picture.PixelWidth), double(picture.PixelHeight)};
    if (!rsvg_handle_render_document(drawing.get(), context.get(), &place, &error.Raised)) error.Throw();
    // Cairo may still hold back drawing; it has to be flushed before the pixels are read directly.
    cairo_surface_flush(surface.get());

    const uint8_t* pixels = cairo_image_surface_get_data(surface.get());
    // Rows can be padded, so they are addressed by the stride and not by the width times 4.
    int stride = cairo_image_surface_get_stride(surface.get());
    picture.Pixels.reserve(size_t(picture.PixelWidth) * size_t(picture.PixelHeight) * 4);
    // Cairo stores the top row first, the picture gets the bottom row first.
    for (int y = picture.PixelHeight - 1; y >= 0; --y)
        for (int x = 0; x < picture.PixelWidth; ++x) {
            // ARGB32 is a 32-bit number in the machine's own byte order, so shifting gives the
            // same result everywhere: 0xFF102030 becomes 10 20 30 FF. Colors stay multiplied by
            // alpha, as cairo keeps them.
            uint32_t argb;
            std::copy_n(pixels + y * stride + x * 4, 4, reinterpret_cast<uint8_t*>(&argb));
            for (int shift : {16, 8, 0, 24}) picture.Pixels.push_back(uint8_t(argb >> shift));
        }
}

}  // namespace

ColorNames ReadColorNames(const std::filesystem::path& file) {
    return nlohmann::json::parse(ReadWhole(file), nullptr, true, /*comments*/ true).get<ColorNames>();
}

engine::PictureFile Draw(const std::filesystem::path& file, const ColorNames& colors) {
    // Colors are filled in before anything else reads the text, so an unknown name throws even
    // inside an attribute or a comment.
    std::string svg = FillInColors(ReadWhole(file), colors);
    engine::PictureFile picture;
    if (auto pivot = Numbers(RootAttribute(svg, "data-pivot"), "data-pivot", 2); !pivot.empty())
        picture.Pivot = {pivot[0], pivot[1]};
    if (auto borders = Numbers(RootAttribute(svg, "data-borders"), "data-borders", 4); !borders.empty())
        picture.Borders = {borders[0], borders[1], borders[2], borders[3]};
    std::string repeat = RootAttribute(svg, "data-repeat");
    picture.RepeatsX = repeat.find('x') != repeat.npos;
    picture.RepeatsY = repeat.find('y') != repeat.npos;
    auto perUnit = Numbers(RootAttribute(svg, "data-pixels"), "data-pixels", 1);
    // "data-pixels" replaces the usual 3 pixels per unit for this drawing alone.
    Rasterise(svg, picture, perUnit.empty() ? UsualPixels : perUnit[0]);
    return picture;
}
