#pragma once
#include <functional>

#include "foundation/Singleton.h"
#include "presentation/animation/AnimatedContent.h"
#include "presentation/windows/PopupBase.h"

// Shows the popups below it one at a time, over a shade. One that is covered by the next waits, and comes back once the
// screen over which it stood is in front again. Only Hide ends a popup, also while it waits: who is done says so.
class PopupStack : public Singleton<PopupStack> {
public:
    Ref<SceneObject> ImageBackgroundTransition;  // the shade
    Ref<AnimationUnit> AnimationBackgroundTransition;
    Ref<Button> CloseButtonTemplate;
    Ref<PopupFullFrame> PopupFrameTemplate;
    Vector2 CloseButtonAnchoredPosition{0, 0};  // on a popup without a frame
    Ref<AnimatedContent> RezCurrencyContainer, RuvizazCurrencyContainer;
    Ref<SceneObject> PositionRezCurrency, PositionRuvizazCurrency;  // where the counters go while a popup wants them

    PopupBase* GetCurrentPopup() const;  // the first one that is visible or still closing; or none
    bool HasVisiblePopup() const { return GetCurrentPopup() != nullptr; }
    bool IsContainerVisible() const { return _isVisible; }
    void SetContainerVisible(bool visible);
    void CloseCurrentPopup();

    // For later, over the screen of now, when no popup is left: the last one first, one at a time.
    void AddPopupToDisplayStack(PopupBase* popup);
    void AddPopupToDisplayStack(std::function<void()> popupAction);
    void MakeWay();  // the open popup waits until the player is back from where it sends him
    // He goes to that screen for what the waiting popups here lack: there they come back as soon as he has it.
    void SendTo(UIWindow* screen, std::function<bool()> hasIt);

    // For the popups themselves.
    void SetCurrentPopup(PopupBase& popup);
    void ClosePopupContainer() { _currentPopup = nullptr; }
    bool IsWaiting(const PopupBase* popup) const;
    void StopWaiting(const PopupBase* popup);

    void OnWake() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void ShowCurrencies(const PopupBase* popup);
    void RunNextDisplayAction();
    UIWindow* Screen() const;  // behind the popups, or none

    struct WaitingPopup {
        Ref<PopupBase> Popup;          // or none
        std::function<void()> Action;  // shows it
        Ref<UIWindow> Screen;          // none: any
        Ref<UIWindow> SentTo;
        std::function<bool()> HasIt;

        bool IsDue(const UIWindow* screen) const;
    };

    bool _isVisible = false;
    std::vector<Ref<PopupBase>> _allPopups;
    Ref<PopupBase> _currentPopup;
    std::vector<WaitingPopup> _popupDisplayStack;
};
