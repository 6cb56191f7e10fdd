/*
 * Looks up its image on demand and hands it the sprites at the pace of the base class.
 */
#pragma once
#include "presentation/animation/FrameAnimationBase.h"

// A flipbook on a canvas.
class ImageAnimation : public SpriteAnimationBase {
public:
    engine::Image* Image();
    std::shared_ptr<Sprite> CurrentSprite() override;

protected:
    void GetComponents() override;
    void SetFrame(int index) override;

private:
    Ref<engine::Image> _image;
};
