/*
 * Shows sprites on a renderer that is looked up once and then given the first sprite.
 */
#include "presentation/animation/SpriteAnimation.h"

COMPONENT(SpriteAnimation, SpriteAnimationBase)

engine::SpriteRenderer* SpriteAnimation::SpriteRenderer() {
    GetComponents();
    return _renderer;
}

std::shared_ptr<Sprite> SpriteAnimation::CurrentSprite() { return SpriteRenderer() ? _renderer->Sprite : nullptr; }

void SpriteAnimation::GetComponents() {
    if (_renderer) return;
    _renderer = Get<engine::SpriteRenderer>();
    if (_renderer && !Sprites.empty()) _renderer->Sprite = Sprites[0];
}

void SpriteAnimation::SetFrame(int index) {
    if (!_renderer || !IsFrameValid(index)) return;
    const auto& sprite = Sprites[size_t(index)];
    // An empty frame switches the renderer off but leaves its old sprite; the next filled frame
    // switches it on again.
    _renderer->SetEnabled(sprite != nullptr);
    if (sprite) _renderer->Sprite = sprite;
}
