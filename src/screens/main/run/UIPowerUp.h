#pragma once
#include "presentation/animation/AnimatedContent.h"
#include "simulation/effects/EffectType.h"

class UIInGame;

struct UIPowerupBackground {
    EffectType Type{};
    std::shared_ptr<Sprite> SpriteBackground, SpriteFilling;
};

// The newest power-up that is running, in a ring that empties with its time.
class UIPowerUp : public AnimatedContent {
public:
    Ref<Image> ImageBackground, ImageFilling;
    Ref<::UIInGame> UIInGame;
    std::vector<UIPowerupBackground> Backgrounds;  // other effects are not shown

    void OnFrame() override;
};
