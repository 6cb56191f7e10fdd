#pragma once
#include <cstdint>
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
    bool HasHalf = false;         // it is so fine that the file also holds it at half the size, for small windows

    enum class Detail { None, Half, Full };  // without a half, Half reads all

    // Both throw std::runtime_error.
    static PictureFile Read(const std::string& file, Detail detail = Detail::Full);
    void Write(const std::string& file) const;
};

}  // namespace engine
