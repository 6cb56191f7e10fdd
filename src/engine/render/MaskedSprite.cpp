/*
 * Draws a sprite cut off below the height of the Mask node, shrinking its place and its picture
 * area by the same share.
 */
#include "engine/render/MaskedSprite.h"

#include "engine/core/SceneObject.h"
#include "engine/render/DrawList.h"

COMPONENT(engine::MaskedSprite, engine::SpriteRenderer, Mask)

namespace engine {

void MaskedSprite::Draw(DrawList& list) {
    if (!Sprite || !Mask) return SpriteRenderer::Draw(list);
    engine::Sprite shown = *Sprite;
    Vector2 corner = -shown.Size * shown.Pivot;
    if (FlipX) corner.x = -shown.Size.x - corner.x;
    // With a height of 2 and corner.y at -1, a mask at -0.5 hides 0.25, leaving 1.5 from -0.5
    // upwards.
    const float hidden = std::clamp((Node().ToLocal(Mask->Position()).y - corner.y) / shown.Size.y, 0.f, 1.f);

    Rect place{corner, shown.Size};
    for (Rect* part : {&place, &shown.Area}) {
        part->Min.y += part->Size.y * hidden;
        part->Size.y *= 1 - hidden;
    }
    list.SetFrame(Node().DrawnMatrix());
    list.SetMaterial(Material);
    list.AddSprite(shown, place, Tint, DrawMode::Simple, FlipX);
}

}  // namespace engine
