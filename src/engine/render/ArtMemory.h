#pragma once
#include <string>
#include <vector>

#include "engine/core/Steps.h"
#include "engine/render/PictureFile.h"

namespace engine {

class Texture;

// Which pictures have their pixels in memory. Any can be loaded and measured, but its pixels are read only when it is
// first drawn or its folder is kept, and only as fine as the window shows them.
class ArtMemory {
public:
    // Frees the pixels of all others, and reads those of these folders, one picture in each step, so that no later
    // frame waits for them. "pages/ui" means only the small pictures of "ui".
    static Steps<> KeepOnly(std::vector<std::string> folders);
    static bool HasPixels(const Texture& texture);
    // Reads the pixels of one that is about to be seen. False when this frame has no time left for that, or after it;
    // ask again in the next.
    static bool ReadAhead(const Texture& texture);
    static bool IsReading();  // some of those that are kept, beside the frames
    // For the graphics device, which takes the pixels over.
    static PictureRows::Detail Detail();
};

}  // namespace engine
