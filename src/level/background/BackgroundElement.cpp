/*
 * Places a picture against its element by moving the sprite's node, never the element's own. The
 * offsets come from the drawn size, so the picture has to be chosen before anchoring, and changing
 * it later needs a new anchoring.
 */
#include "level/background/BackgroundElement.h"

ENUMERATION(BackgroundElement::AnchoringX, Left, Middle, Right)
ENUMERATION(BackgroundElement::AnchoringY, Top, Middle, Bottom)
COMPONENT(BackgroundElement, ObjectBase, (SpriteRenderer, OptionalReference), (Anchor, OptionalReference), AnchorX,
          AnchorY, ApplyAnchorSettingsToAnchor)
COMPONENT(BackgroundSpritesElement, BackgroundElement, Sprites)
COMPONENT(Star, ObjectBase)

void BackgroundElement::Initialize() {
    ObjectBase::Initialize();
    if (SpriteRenderer) ApplyAnchorToSprite();
}

Vector2 BackgroundElement::DrawnSize() const {
    if (!SpriteRenderer || !SpriteRenderer->Sprite) return {0, 0};
    // A tiled picture covers the renderer's size, not that of a single tile.
    return SpriteRenderer->Mode == DrawMode::Tiled ? SpriteRenderer->Size : SpriteRenderer->Sprite->Size;
}

float BackgroundElement::AnchorPositionX() {
    SpriteWidth = DrawnSize().x;
    if (AnchorX == AnchoringX::Middle) return 0;
    // A picture 200 wide anchored Left sits at x = 100, so it spans 0 to 200 from the element.
    return AnchorX == AnchoringX::Left ? SpriteWidth / 2 : -SpriteWidth / 2;
}

float BackgroundElement::AnchorPositionY() {
    SpriteHeight = DrawnSize().y;
    if (AnchorY == AnchoringY::Middle) return 0;
    return AnchorY == AnchoringY::Bottom ? SpriteHeight / 2 : -SpriteHeight / 2;
}

void BackgroundElement::ApplyAnchorToSprite() {
    SpriteRenderer->Node().SetLocalPosition(Vector2(AnchorPositionX(), AnchorPositionY()));
}

void BackgroundElement::ApplyAnchorSettingsToAnchor() {
    if (!SpriteRenderer || !Anchor) return;
    Vector2 before = SpriteRenderer->Node().Position();
    ApplyAnchorToSprite();
    // If anchoring shifted the picture by 100, Anchor goes back by 100.
    Anchor->Move(before - SpriteRenderer->Node().Position());
}

void BackgroundSpritesElement::Initialize() {
    if (!SpriteRenderer) return;
    // The choice comes before the base call, which measures this picture to anchor it.
    if (!Sprites.empty()) SpriteRenderer->Sprite = Sprites[size_t(Random::Range(0, int(Sprites.size())))];
    BackgroundElement::Initialize();
}
