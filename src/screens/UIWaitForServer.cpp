/*
 * Shows a waiting window over one of two backgrounds, exactly one of them active, and applies new
 * random skins whenever OnShow runs.
 */
#include "screens/UIWaitForServer.h"

#include "simulation/rider/LunsaSkin.h"

COMPONENT(UIWaitForServer, UIWindow, RandomTorvekSkin, RandomLunsaSkin, BlackBackground, TransparentBackground)

void UIWaitForServer::Show(bool useTransparentBG) {
    SetVisible(true);
    BlackBackground->SetActive(!useTransparentBG);
    TransparentBackground->SetActive(useTransparentBG);
}

void UIWaitForServer::OnShow() {
    RandomTorvekSkin->ApplyRandomSkin();
    RandomLunsaSkin->ApplyRandomSkin();
}
