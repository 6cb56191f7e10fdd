#pragma once
#include "presentation/windows/UIWindow.h"

class PopupFullFrame;
class PopupStack;

// A window in front of all screens, one at a time. Its own object is its content, and starts inactive.
class PopupBase : public UIWindow {
public:
    bool ShowCloseButton = true;
    bool IsFullFramePopup = false;  // gets a frame with this title and picture when it is first shown
    std::string FrameTitleTextID;
    std::shared_ptr<Sprite> FrameTitleSprite;
    bool ShowRezCurrency = false;  // the counter stands above it
    bool ShowRuvizazCurrency = false;

    SceneObject* Content() override { return &Node(); }
    void Back() override { Hide(); }
    virtual void OnCloseButtonClicked() { Hide(); }

protected:
    // Whoever overrides these calls them too. OnHide and OnHidden also run when another popup only takes its place.
    void OnShow() override;
    void OnHide() override;

    Button* CloseButton() const { return _closeButton; }  // none before it first shows

private:
    void InitFrame(const PopupStack& container);
    void InitCloseButton(const PopupStack& container);

    Ref<Button> _closeButton;
    Ref<PopupFullFrame> _popupFrame;
};
