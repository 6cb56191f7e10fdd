/*
 * Turns a letter's coverage into distances, packs them on the newest page and gives back their
 * place both at the pen and on the page. Pixels first gather in memory; fetching a page sends the
 * rows changed since the last fetch. Letters must therefore be added before their page is fetched
 * for drawing.
 */
#include "engine/ui/text/GlyphAtlas.h"

#include "engine/ui/text/DistanceField.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

namespace engine {

namespace {

constexpr int PageSize = 1024;
constexpr int Border = 1;  // coordinates stay between 0 and 1; the painter of texts adds whole numbers

class AtlasPage {
public:
    AtlasPage() : _pixels(size_t(PageSize) * PageSize) {
        stbrp_init_target(&_packing, PageSize - 2 * Border, PageSize - 2 * Border, _nodes.data(), PageSize);
    }

    bool Place(stbrp_rect& room) {
        if (!stbrp_pack_rects(&_packing, &room, 1)) return false;
        // The packer knows only the area inside the border, so its 0, 0 is pixel 1, 1 of the page.
        room.x += Border, room.y += Border;
        return true;
    }
    void Write(const stbrp_rect& room, const uint8_t* pixels) {
        for (int y = 0; y < room.h; ++y)
            std::copy_n(pixels + y * room.w, room.w, &_pixels[size_t(room.y + y) * PageSize + size_t(room.x)]);
        _firstNew = std::min(_firstNew, room.y);
        _lastNew = std::max(_lastNew, room.y + room.h);
    }
    // New letters go to the device together: many small writes would take far longer.
    const std::shared_ptr<Texture>& Picture() {
        if (_firstNew < _lastNew)
            _picture->WriteBytes(0, _firstNew, PageSize, _lastNew - _firstNew, &_pixels[size_t(_firstNew) * PageSize]);
        // An empty range, so that the next letter's minimum and maximum set it afresh.
        _firstNew = PageSize, _lastNew = 0;
        return _picture;
    }

private:
    std::shared_ptr<Texture> _picture = Texture::CreateBytes(PageSize, PageSize);
    std::vector<uint8_t> _pixels;
    int _firstNew = PageSize, _lastNew = 0;  // rows
    stbrp_context _packing;
    std::vector<stbrp_node> _nodes{size_t(PageSize)};
};
// Held by pointer: a packing points into itself and its nodes, so a page must not move when the
// list grows.
std::vector<std::unique_ptr<AtlasPage>> Pages;

}  // namespace

GlyphAtlas::Picture GlyphAtlas::Add(int width, int height, int stride, const uint8_t* coverage, int left, int top) {
    if (width <= 0 || height <= 0) return {};
    static DistanceField field;
    field.Compute(width, height, stride, coverage);

    stbrp_rect room{0, field.Width, field.Height, 0, 0, 0};
    // Only the newest page is tried; gaps on older ones stay empty.
    if (Pages.empty() || !Pages.back()->Place(room)) {
        Pages.push_back(std::make_unique<AtlasPage>());
        if (!Pages.back()->Place(room)) return {};
    }
    Pages.back()->Write(room, field.Pixels.data());

    constexpr float Reach = DistanceField::Reach;
    Vector2 size(field.Width, field.Height);
    // A letter of 24 by 34 pixels with left 2 and top 34 has a field of 40 by 50. Its place starts
    // at x = (2 - 8) / 48 and y = (34 + 8 - 50) / 48, which is 8 pixels below the line.
    return {
        int(Pages.size()) - 1,
        {Vector2(float(left) - Reach, float(top) + Reach - size.y) / float(LetterPixels), size / float(LetterPixels)},
        {Vector2(float(room.x), float(PageSize - room.y) - size.y) / float(PageSize), size / float(PageSize)}};
}

const std::shared_ptr<Texture>& GlyphAtlas::Page(int index) { return Pages.at(size_t(index))->Picture(); }
int GlyphAtlas::PageCount() { return int(Pages.size()); }

}  // namespace engine
