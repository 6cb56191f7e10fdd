#pragma once
#include <functional>

#include "foundation/Singleton.h"
#include "presentation/animation/AnimatedContent.h"
#include "presentation/windows/PopupBase.h"

// Shows the popups below it one at a time, over a shade. The next one hides the one before; whoever wants that back
// puts it on the display stack.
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
    void AddPopupToDisplayStack(PopupBase* popup);  // once, however often it is put there
    void AddPopupToDisplayStack(std::function<void()> popupAction);
    // He goes to the shop for what the popup asks: it comes back there as soon as he has it, or else here.
    void SendTo(UIWindow* shop, PopupBase* popup, std::function<bool()> hasIt);
    // What comes by itself, behind all that waits: the first one first, over whatever screen he is on when nothing
    // would be disturbed. A popup that is named waits only once.
    void ShowInTurn(std::function<void()> popupAction, PopupBase* popup = nullptr);
    bool IsUncovered() const;                              // nothing is open, and nothing covers the screen
    virtual bool IsIdle() const { return IsUncovered(); }  // and the player is not busy with anything else
    bool IsWaiting(const PopupBase* popup) const;
    // Since the last frame, so that what waited for it comes first: what he has gained flies where he can see it.
    bool IsScreenFree() const { return _isScreenFree; }
    void StopWaiting(const PopupBase* popup);

    // For the popups themselves, when they are shown and hidden.
    void SetCurrentPopup(PopupBase* popup);
    void ClosePopupContainer() { _currentPopup = nullptr; }

    void OnWake() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void ShowCurrencies(const PopupBase* popup);
    UIWindow* Screen() const;  // behind the popups, or none

    struct WaitingPopup {
        Ref<PopupBase> Popup;          // or none
        std::function<void()> Action;  // shows it
        std::function<bool(const UIWindow* screen)> IsDue;
    };

    using Waiting = std::vector<WaitingPopup>;
    Waiting::reverse_iterator NextDue();  // or the end
    void RunNextDisplayAction();

    bool _isVisible = false, _isScreenFree = false;
    std::vector<Ref<PopupBase>> _allPopups;
    Ref<PopupBase> _currentPopup;
    Waiting _popupDisplayStack;
};
