#pragma once
#include <memory>

#include "engine/core/Math.h"
#include "engine/render/Assets.h"

namespace engine {

// Pictures of letters as distances from their edges, on pages that all texts share. A letter enters
// when it is first drawn and stays.
class GlyphAtlas {
public:
    static constexpr int LetterPixels = 48;  // a letter size of 1 on the pages

    struct Picture {
        int Page = -1;  // none: nothing to draw
        Rect Place;     // relative to the pen, in letter sizes, with room for an outline
        Rect Area;      // on the page, as shares; y upwards
    };
    // The picture's first pixel lies `left` pixels right of the pen and `top` above it.
    static Picture Add(int width, int height, int stride, const uint8_t* coverage, int left, int top);

    static const std::shared_ptr<Texture>& Page(int index);
    static int PageCount();
};

}  // namespace engine
