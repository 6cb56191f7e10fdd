#pragma once
#include "presentation/windows/UIWindow.h"

class RandomLunsaSkin;
class RandomTorvekSkin;

// Stops touches and the back key while a request runs. It does not count: the first Hide ends it.
class UIWaitForServer : public UIWindow {
public:
    Ref<::RandomTorvekSkin> RandomTorvekSkin;
    Ref<::RandomLunsaSkin> RandomLunsaSkin;
    Ref<SceneObject> BlackBackground, TransparentBackground;

    void Show() override { Show(false); }
    void Show(bool useTransparentBG);

protected:
    void OnShow() override;
};
