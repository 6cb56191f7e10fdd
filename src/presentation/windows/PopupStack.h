#pragma once
#include <functional>

#include "foundation/Singleton.h"
#include "presentation/animation/AnimatedContent.h"
#include "presentation/windows/PopupBase.h"

// Shows the popups below it one at a time, over a shade, and brings back those that had to make way.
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

    // For later, when no popup is left on the screen: the last one first, one at a time.
    void AddPopupToDisplayStack(PopupBase* popup);  // none is skipped
    void AddPopupToDisplayStack(std::function<void()> popupAction);
    void ComeBackAfter(const PopupBase* next);  // before that one is shown: puts the open popup there, if there is one

    // For the popups themselves, when they are shown and hidden.
    void SetCurrentPopup(PopupBase* popup);
    void ClosePopupContainer() { _currentPopup = nullptr; }

    void OnWake() override;
    void OnFrame() override;

private:
    void ShowCurrencies(const PopupBase* popup);
    void RunNextDisplayAction();

    bool _isVisible = false;
    std::vector<Ref<PopupBase>> _allPopups;
    Ref<PopupBase> _currentPopup;
    std::vector<std::function<void()>> _popupDisplayStack;
};
