#pragma once
#include "presentation/animation/FrameAnimationBase.h"

// A flipbook in the world. An empty frame hides the renderer.
class SpriteAnimation : public SpriteAnimationBase {
public:
    engine::SpriteRenderer* SpriteRenderer();
    std::shared_ptr<Sprite> CurrentSprite() override;
    int SpriteSortOrder() { return SpriteRenderer() ? _renderer->Order : 0; }
    void SetSpriteSortOrder(int order) {
        if (SpriteRenderer()) _renderer->Order = order;
    }

protected:
    void GetComponents() override;
    void SetFrame(int index) override;

private:
    Ref<engine::SpriteRenderer> _renderer;
};
