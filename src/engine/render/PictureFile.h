#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// A picture as the build makes it from a drawing: what the game wants to know about it, then its
// pixels, ready for the graphics device.
struct PictureFile {
    static constexpr const char* Extension = ".picture";

    int PixelWidth = 0, PixelHeight = 0;
    Vector2 Size{0, 0};           // in units
    Vector2 Pivot{0.5f, 0.5f};    // as shares, y upwards
    Vector4 Borders{0, 0, 0, 0};  // in units: left, bottom, right, top
    bool RepeatsX = false, RepeatsY = false;
    // Small pictures also lie on a page with others, so that they can be drawn together.
    std::string Page;  // its path; empty: none
    Rect PageArea;     // as shares of the page

    std::vector<uint8_t> Pixels;  // four bytes each, colours multiplied by alpha, lowest row first
    // The file also holds it at this share of its size, for small windows; 1: it is no finer than they are.
    float SmallShare = 1;
    // Large, quiet pictures have fewer pixels than the others, as many as their one size on the screen needs.
    bool IsFine() const { return SmallShare <= 0.5f; }

    // All three throw std::runtime_error.
    static PictureFile ReadAll(const std::string& file);
    static PictureFile ReadWithoutPixels(const std::string& file);
    void Write(const std::string& file) const;
};

// The pixels of such a file, some rows at a time: a large picture needs little memory on its way to the device.
class PictureRows {
public:
    enum class Detail { Small, Full };
    PictureRows(const std::string& file, Detail detail);

    int Width() const { return _sizes[0].x; }
    int Height() const { return _sizes[0].y; }
    // A fine picture comes with copies of half and a quarter of its size, for small drawings.
    int Steps() const { return int(_sizes.size()); }

    struct Strip {
        int Step, FirstRow, Width, Rows;
        std::span<const uint8_t> Pixels;  // none at the end
    };
    Strip Next();  // from the lowest row on, then the smaller copies

private:
    std::vector<glm::ivec2> _sizes;
    int _step = 0, _row = 0;
    std::vector<char> _packed;
    size_t _unpacked = 0;  // bytes of them
    std::vector<uint8_t> _pixels;
};

}  // namespace engine
