#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class InputWheel;

// Gives the wheel and the buttons the size that the player has chosen.
class UIControlsButtons : public Component {
public:
    Ref<Rectangle> Wheel;
    Ref<::InputWheel> InputWheel;
    Ref<Rectangle> SweatButtonVisualContainer, KickButtonVisualContainer;
    Vector2 IpadWheelPosition, IpadActionPosition;  // for a tablet's own layout; the controls stay where they are
    float DefaultWheelRadius = 185;                 // canvas units within which a touch steers, at any size
    float TabletScale = 0.6f;
    float MinScaleTablet = 0.5f, MaxScaleTablet = 1.5f;
    float MinScalePhone = 0.5f, MaxScalePhone = 1.2f;

    void OnUIScaleChanged(float value);  // 0 to 1

    void OnWake() override;
    void OnEnabled() override;

private:
    bool _useTabletScale = false;
};
