#include "presentation/windows/PopupStack.h"

#include "presentation/windows/PopupFullFrame.h"

COMPONENT(PopupStack, Component, ImageBackgroundTransition, AnimationBackgroundTransition,
          (CloseButtonTemplate, OptionalReference), (PopupFrameTemplate, OptionalReference),
          CloseButtonAnchoredPosition, (RezCurrencyContainer, OptionalReference),
          (RuvizazCurrencyContainer, OptionalReference), (PositionRezCurrency, OptionalReference),
          (PositionRuvizazCurrency, OptionalReference), HasVisiblePopup, CloseCurrentPopup)

void PopupStack::OnWake() {
    Singleton::OnWake();
    const std::vector<PopupBase*> popups = Node().GetAllInChildren<PopupBase>(Inactive::Include);
    _allPopups.assign(popups.begin(), popups.end());
}

void PopupStack::OnFrame() {
    const PopupBase* popup = GetCurrentPopup();
    SetContainerVisible(popup != nullptr);
    if (ImageBackgroundTransition) {
        const bool isFading = AnimationBackgroundTransition && AnimationBackgroundTransition->IsPlaying();
        ImageBackgroundTransition->SetActive(popup || isFading);
    }
    ShowCurrencies(popup);
    if (!popup) RunNextDisplayAction();
}

PopupBase* PopupStack::GetCurrentPopup() const {
    for (PopupBase* popup : _allPopups)
        if (popup && popup->IsVisibleOrAnimating()) return popup;
    return nullptr;
}

void PopupStack::SetContainerVisible(bool visible) {
    if (visible == _isVisible) return;
    _isVisible = visible;
    if (AnimationBackgroundTransition) AnimationBackgroundTransition->Play(visible);
}

void PopupStack::ShowCurrencies(const PopupBase* popup) {
    const bool isOpen = popup && popup->IsVisible();
    if (RezCurrencyContainer) RezCurrencyContainer->SetVisible(isOpen && popup->ShowRezCurrency);
    if (RuvizazCurrencyContainer) RuvizazCurrencyContainer->SetVisible(isOpen && popup->ShowRuvizazCurrency);
}

void PopupStack::SetCurrentPopup(PopupBase* popup) {
    CloseCurrentPopup();
    if (popup) _currentPopup = popup;
}

void PopupStack::CloseCurrentPopup() {
    if (_currentPopup) _currentPopup->Hide();
}

void PopupStack::AddPopupToDisplayStack(PopupBase* popup) {
    AddPopupToDisplayStack([later = Ref(popup)] {
        if (later) later->Show();
    });
}

void PopupStack::AddPopupToDisplayStack(std::function<void()> popupAction) {
    if (popupAction) _popupDisplayStack.push_back(std::move(popupAction));
}

void PopupStack::ComeBackAfter(const PopupBase* next) {
    if (_currentPopup && _currentPopup != next) AddPopupToDisplayStack(_currentPopup.Get());
}

void PopupStack::RunNextDisplayAction() {
    if (_popupDisplayStack.empty()) return;
    const std::function<void()> action = std::move(_popupDisplayStack.back());
    _popupDisplayStack.pop_back();
    action();
}
