/*
 * Plays the sound for a button's type when the button or toggle on the same object is clicked.
 * Waking hooks up the clicks, and whether the component is enabled is asked at each click.
 */
#include "presentation/widgets/ButtonSound.h"

#include "presentation/audio/SoundManager.h"

ENUMERATION(ButtonType, Neutral, Close, Cancel, Confirm, Purchase, Upgrade, Play, Equip)
COMPONENT(ButtonSound, Component, ButtonType, PlayButtonSound)

// It listens for good: a button that its own click switches off is still to be heard.
void ButtonSound::OnWake() {
    auto play = [this] {
        if (IsEnabled()) PlayButtonSound();
    };
    if (Button* button = Get<Button>()) button->Clicked.Add(this, play);
    if (Toggle* toggle = Get<Toggle>()) toggle->Clicked.Add(this, play);
}

void ButtonSound::PlayButtonSound() {
    // In the order of the enum, whose value is the index: Close is 1 and takes the second path. A
    // value beyond the table plays nothing.
    constexpr std::string_view Paths[] = {
        SoundIDs::UI::Button_Neutral, SoundIDs::UI::Button_Close,    SoundIDs::UI::Button_Cancel,
        SoundIDs::UI::Button_Confirm, SoundIDs::UI::Button_Purchase, SoundIDs::UI::Button_Upgrade,
        SoundIDs::UI::Button_Play,    SoundIDs::UI::Button_Equip,
    };
    if (size_t(ButtonType) < std::size(Paths)) SoundManager::Instance()->PlaySound(Paths[size_t(ButtonType)]);
}
