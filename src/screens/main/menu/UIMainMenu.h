#pragma once
#include "presentation/windows/UIWindowGroup.h"

class UICurrency;
class UIMainMenuHeader;

// What is on the screen between runs: the background and the header around one of the menu's screens. It shows and
// hides itself.
class UIMainMenu : public UIWindow {
public:
    Ref<::UIWindowGroup> MainMenuWindowGroup;
    Ref<UIMainMenuHeader> Header;
    Ref<SceneObject> ButtonCheats;
    Ref<UICurrency> UICurrencyRez, UICurrencyRuvizaz;
    Ref<Image> Background;

    float TimeShown() const { return float(Time::RealNow() - _showTime); }  // seconds
    bool IsShopButtonShown() const { return _isShopButtonShown; }

    // Once each time the menu has come: the one thing that is most due, if any.
    void TryStartupActions();
    void ShowFriendRequest(const std::string& friendCode);
    void RateApp();

    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Greet();
    void TakeInvitation();
    bool UpdateShopButton();  // true when that has brought it out

    int _showCount = 0;
    bool _loadingCompleted = false;  // the start-up actions have run since the menu came
    Ref<UIWindow> _opennedWindowOnHide;
    double _showTime = 0;
    bool _isShopButtonShown = false;
};
