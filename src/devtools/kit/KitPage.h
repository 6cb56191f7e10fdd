#pragma once
#include "presentation/windows/UIWindow.h"

class ActionButtonVisual;

// A page of the scene that shows what screens are made of.
class KitPage : public UIWindow {
public:
    Ref<ActionButtonVisual> Tab;
    bool IsFirst = false;

    void OnStart() override;

protected:
    void OnShow() override;
    void OnHide() override;
};

// Shows every picture of some folders of the art.
class KitGallery : public Component {
public:
    std::vector<std::shared_ptr<SpriteAtlas>> Folders;
    Ref<Image> Sample;  // copied for each

    void OnWake() override;
};

// Opens the standard dialogs as the game would.
class KitDialogs : public Component {
public:
    void ShowMessage(const std::string& text);
    void Ask(const std::string& text);
    void Warn(const std::string& text);
    void Wait(float seconds);
    void Cover();

private:
    Task EndWaitAfter(float seconds);
};
