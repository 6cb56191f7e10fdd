#pragma once
#include "presentation/animation/TextureAnimation.h"

class Vazi;

// Dresses the ball, and lays other flipbooks over its skin for a while.
class VaziSkin : public Component {
public:
    Ref<TextureAnimation> VaziTextureAnimation;  // the skin's own
    std::string CurrentSkin;

    void SetSkin(const std::string& skin, Vazi* vazi) { CurrentSkin = skin; }
    void AddNewAnimation(TextureAnimation* animation) {}
    void RemoveAnimation(TextureAnimation* animation) {}
    void SetTintFactor(float tint) {}
    void ResetTintFactor() {}
    void SetFrozenFactor() {}
    void ResetFrozenFactor() {}
};
