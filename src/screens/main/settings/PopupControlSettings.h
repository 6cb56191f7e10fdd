#pragma once
#include "presentation/windows/PopupBase.h"

class UIControlsButtons;

// The size of the controls on this device, shown on a copy of them.
class PopupControlSettings : public PopupBase {
public:
    Ref<Slider> SliderScale;
    Ref<UIControlsButtons> Controls;

    static float Scale();  // 0 to 1
    static void SetScale(float scale);
    void OnScaleChanged();

protected:
    void OnShow() override;
    void OnHide() override;
};
