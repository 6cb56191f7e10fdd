/*
 * Scales the steering wheel and both buttons by the player's setting, with separate ranges for
 * tablets and phones. The screen's shape is judged in OnWake, before OnEnabled applies the scale.
 */
#include "screens/main/run/UIControlsButtons.h"

#include "backend/user/UserManager.h"
#include "simulation/input/InputWheel.h"

COMPONENT(UIControlsButtons, Component, Wheel, InputWheel, SweatButtonVisualContainer, KickButtonVisualContainer,
          IpadWheelPosition, IpadActionPosition, DefaultWheelRadius, TabletScale, MinScaleTablet, MaxScaleTablet,
          MinScalePhone, MaxScalePhone, OnUIScaleChanged)

void UIControlsButtons::OnWake() {
    constexpr float NarrowestPhone = 1.76f;
    Vector2 screen = Input::ScreenSize();
    // 2048 by 1536 gives 1.33, a tablet; 1920 by 1080 gives 1.78, a phone.
    _useTabletScale = screen.x / screen.y < NarrowestPhone;
}

void UIControlsButtons::OnEnabled() {
    const UserManager* users = UserManager::Instance();
    OnUIScaleChanged(users ? users->User->LocalSettings.UIScale : Data::LocalSettings().UIScale);
}

void UIControlsButtons::OnUIScaleChanged(float value) {
    value = std::clamp(value, 0.f, 1.f);
    float scale = _useTabletScale ? TabletScale * std::lerp(MinScaleTablet, MaxScaleTablet, value)
                                  : std::lerp(MinScalePhone, MaxScalePhone, value);
    for (Rectangle* control : {Wheel, SweatButtonVisualContainer, KickButtonVisualContainer})
        control->Node().SetLocalScale(Vector3(scale, scale, 1));
    // Dividing undoes the node's scale: a value of 0.5 on a tablet gives 0.6 * 1.0 = 0.6 and a
    // radius of 185 / 0.6, about 308, which covers 185 on the canvas again.
    InputWheel->Radius = DefaultWheelRadius / scale;
}
