#pragma once
#include <string>
#include <vector>

namespace engine {

class PictureRows;
class Texture;

// Which pictures have their pixels in memory. Any can be loaded and measured, but its pixels are read only when it is
// first drawn or its folder is kept, and only as fine as the window shows them.
class ArtMemory {
public:
    // Reads the pixels of these folders now, so that no frame waits for them, and frees all others.
    // "pages/ui" means only the small pictures of "ui".
    static void KeepOnly(std::vector<std::string> folders);
    static bool HasPixels(const Texture& texture);
    // For the graphics device, which takes the pixels over. Throws when they cannot be read.
    static PictureRows Open(const Texture& texture);
};

}  // namespace engine
