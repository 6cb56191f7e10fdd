/*
 * Finds the image once and shows the sprites on it, frame by frame.
 */
#include "presentation/animation/ImageAnimation.h"

COMPONENT(ImageAnimation, SpriteAnimationBase)

engine::Image* ImageAnimation::Image() {
    GetComponents();
    return _image;
}

std::shared_ptr<Sprite> ImageAnimation::CurrentSprite() { return Image() ? _image->Sprite() : nullptr; }

void ImageAnimation::GetComponents() {
    // Later calls stop here, or asking for the image would jump back to the first sprite.
    if (_image) return;
    _image = Get<engine::Image>();
    if (_image && !Sprites.empty()) _image->SetSprite(Sprites[0]);
}

void ImageAnimation::SetFrame(int index) {
    if (_image && IsFrameValid(index)) _image->SetSprite(Sprites[size_t(index)]);
}
