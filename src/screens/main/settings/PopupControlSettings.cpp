/*
 * Keeps the scale of the controls in the user's local settings. Moving the slider only resizes the
 * controls shown here, and the value is stored and saved when the popup hides.
 */
#include "screens/main/settings/PopupControlSettings.h"

#include "backend/user/UserManager.h"
#include "screens/main/run/UIControlsButtons.h"

COMPONENT(PopupControlSettings, PopupBase, SliderScale, Controls, OnScaleChanged)

float PopupControlSettings::Scale() { return UserManager::Instance()->User->LocalSettings.UIScale; }

void PopupControlSettings::SetScale(float scale) {
    UserManager::Instance()->User->LocalSettings.UIScale = scale;
    UserManager::Instance()->SaveLocal();
}

// Nothing is saved here, which spares a write for every step of a drag.
void PopupControlSettings::OnScaleChanged() { Controls->OnUIScaleChanged(SliderScale->Value()); }

void PopupControlSettings::OnShow() {
    PopupBase::OnShow();
    SliderScale->SetValue(Scale());
}

void PopupControlSettings::OnHide() {
    SetScale(SliderScale->Value());
    PopupBase::OnHide();
}
