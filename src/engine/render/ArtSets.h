#pragma once
#include <string>
#include <string_view>

namespace engine {

class Texture;

// Each folder in `art/worlds` is a set of pictures, of which one at a time is needed. Their textures can be
// loaded and measured like all others, but have pixels only while their set is kept, or once they are drawn.
class ArtSets {
public:
    static std::string SetOf(std::string_view picturePath);  // empty: it belongs to none
    // Reads this set's pixels now, so that no drawing waits for them, and frees those of all others.
    static void KeepOnly(const std::string& set);
    static bool HasPixels(const Texture& texture);
    static void Fetch(const Texture& texture);  // for the graphics device
};

}  // namespace engine
