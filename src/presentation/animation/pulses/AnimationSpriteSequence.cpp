/*
 * Turns the progress into an index into Sprites and hands that sprite to an image, a sprite
 * renderer or a mesh. The speed is kept only as Duration, so it depends on the number of sprites.
 */
#include "presentation/animation/pulses/AnimationSpriteSequence.h"

COMPONENT(AnimationSpriteSequence, AnimationPulse, TargetType, Sprites, StartingLoopFrame)

void AnimationSpriteSequence::SetFrameInterval(float seconds) {
    // Needs the sprites to be set already: 0.1 seconds for 8 of them gives a duration of 0.8.
    if (seconds != 0) Duration = seconds * float(std::max(1, FrameCount()));
}

void AnimationSpriteSequence::SetFrame(int index) {
    if (Sprites.empty()) return;
    // Progress 1 with 8 sprites asks for index 8, which is held at 7.
    const std::shared_ptr<Sprite>& sprite = Sprites[size_t(std::clamp(index, 0, FrameCount() - 1))];
    switch (TargetType) {
        case TextureTargetTypes::Image:
            if (auto* image = GetTarget<Image>()) image->SetSprite(sprite);
            break;
        case TextureTargetTypes::SpriteRenderer:
            if (auto* renderer = GetTarget<SpriteRenderer>()) renderer->Sprite = sprite;
            break;
        case TextureTargetTypes::MeshRenderer:
            if (auto* mesh = GetTarget<MeshRenderer>())
                mesh->OwnMaterial().SetMainTexture(sprite ? sprite->Texture : nullptr);
    }
}

void AnimationSpriteSequence::UpdateAnimation() {
    // A run that begins with a later frame must not show the one before it, however the time was rounded.
    constexpr float Rounding = 0.0001f;
    // With 8 sprites, 0.374999 would give 2.999992 and so frame 2; the addition lifts it to frame
    // 3.
    SetFrame(int(AnimationProgress() * float(FrameCount()) + Rounding));
}
