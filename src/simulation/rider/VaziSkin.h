#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class TextureAnimation;
class Vazi;
class VaziModifierGhostPowerup;

// Paints the ball: one picture or a flipbook, below others that modifiers lay over it for a while.
class VaziSkin : public Component {
public:
    using TextureList = std::vector<std::shared_ptr<Texture>>;

    // Of the materials' shader.
    static constexpr const char *TintVariable = "_Tint", *TintColorVariable = "_TintColor",
                                *BrightLumCutoffVariable = "_BrightLumCutoff";

    Ref<TextureAnimation> VaziTextureAnimation;  // the skin's own
    Ref<VaziModifierGhostPowerup> GhostPowerupModifier;
    std::string CurrentSkin;

    void SetSkin(const std::string& skin, Vazi* ball);  // one that the game does not have changes nothing
    static TextureList GetVaziTextures(const std::string& skin);
    static std::shared_ptr<Texture> GetVaziTexture(const std::string& skin);  // the first one, or none

    void SetTintFactor(float factor);
    void ResetTintFactor();
    void SetFrozenFactor();
    void ResetFrozenFactor();

    void AddNewAnimation(TextureAnimation* animation);
    void RemoveAnimation(TextureAnimation* animation);

    void OnFrame() override;

private:
    void Play(TextureAnimation& animation);

    Ref<Vazi> _vazi;
    std::shared_ptr<Material> _material;  // whose defaults are known
    float _defaultVaziTintFactor = 0, _defaultLunsaTintFactor = 0;
    std::vector<Ref<TextureAnimation>> _animations;  // laid over the skin, the newest last
};
