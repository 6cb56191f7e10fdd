#include "simulation/effects/modifiers/VaziModifierBase.h"

#include "simulation/run/RunUi.h"

COMPONENT(VaziModifierBase, ModifierBase)

// Time stands still behind the results: the effect would never end there, nor would its loop fade out.
void VaziModifierBase::OnFrame() {
    ModifierBase::OnFrame();
    if (RunUi::Current().AreResultsVisible()) SoundManager::Instance()->StopSound(_soundItem, true);
}

void VaziModifierBase::OnDisabled() {
    if (Vazi)
        ModifierBase::OnDisabled();
    else
        EndAudio();  // it goes together with the ball
}

void VaziModifierBase::PlayLoop(std::string_view sound) {
    _soundItem = SoundManager::Instance()->PlaySound({.Name = sound, .Loop = true, .FadeIn = 0.25f, .FadeOut = 0.25f});
}

void VaziModifierBase::EndAudio() { SoundManager::Instance()->StopSound(_soundItem); }
