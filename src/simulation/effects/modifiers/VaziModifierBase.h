#pragma once
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/modifiers/ModifierBase.h"

// A modifier of the ball, on one of its children.
class VaziModifierBase : public ModifierBase {
public:
    Ref<::Vazi> Vazi;  // found by the ball itself

    void OnDisabled() override;

protected:
    void PlayLoop(std::string_view sound);  // until the modifier ends
    void EndAudio() override;

private:
    SoundItem _soundItem;
};
