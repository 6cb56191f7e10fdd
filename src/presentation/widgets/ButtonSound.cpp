#include "presentation/widgets/ButtonSound.h"

#include "presentation/audio/SoundManager.h"

ENUMERATION(ButtonType, Neutral, Close, Cancel, Confirm, Purchase, Upgrade, Play, Equip)
COMPONENT(ButtonSound, Component, ButtonType, PlayButtonSound)

// It listens for good: a button that its own click switches off is still to be heard.
void ButtonSound::OnWake() {
    Button* button = Get<Button>();
    if (!button) return;
    button->Clicked.Add(this, [this] {
        if (IsEnabled()) PlayButtonSound();
    });
}

void ButtonSound::PlayButtonSound() {
    constexpr std::string_view Paths[] = {
        "SFX/UI/Button_Neutral",  "SFX/UI/Button_Close",   "SFX/UI/Button_Cancel", "SFX/UI/Button_Confirm",
        "SFX/UI/Button_Purchase", "SFX/UI/Button_Upgrade", "SFX/UI/Button_Play",   "SFX/UI/Button_Equip",
    };
    if (size_t(ButtonType) < std::size(Paths)) SoundManager::Instance()->PlaySound(Paths[size_t(ButtonType)]);
}
