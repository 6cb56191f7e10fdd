#pragma once
#include "presentation/animation/TextureAnimation.h"
#include "simulation/effects/modifiers/VaziModifierBase.h"

// Plays a flipbook over the ball's skin.
class VaziModifierSkin : public VaziModifierBase {
public:
    Ref<TextureAnimation> Animation;

protected:
    void StartModifier() override;
    void EndModifier() override;
    void StartWithPresentSkin();  // as the first frame
};

class VaziModifierFire : public VaziModifierSkin {
protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::Fire); }
    void StartModifier() override;
};

// Colours the drops that the ball sheds as well.
class VaziModifierToxic : public VaziModifierSkin {
public:
    Color ToxicColor{0, 1, 0, 1};

protected:
    bool MeetsStartCondition() const override { return Vazi->HasEffect(EffectType::Toxic); }
    void StartModifier() override;
    void EndModifier() override;
};
