/*
 * Lets a modifier of the ball loop one sound and shut down properly.
 */
#include "simulation/effects/modifiers/VaziModifierBase.h"

COMPONENT(VaziModifierBase, ModifierBase)

void VaziModifierBase::OnDisabled() {
    // The full end may reach into the ball, so without one only the sound is stopped.
    if (Vazi)
        ModifierBase::OnDisabled();
    else
        EndAudio();  // it goes together with the ball
}

void VaziModifierBase::PlayLoop(std::string_view sound) {
    _soundItem = Vazi->Sounds().PlaySound({.Name = sound, .Loop = true, .FadeIn = 0.25f, .FadeOut = 0.25f});
}

void VaziModifierBase::EndAudio() { SoundManager::Instance()->StopSound(_soundItem); }
