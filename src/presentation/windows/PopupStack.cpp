/*
 * Runs the popups below it and a list of actions that wait for a free screen. Popups report
 * through SetCurrentPopup and ClosePopupContainer; OnFrame sets the shade and counters from what
 * is visible, and OnLateFrame starts at most one waiting action. The list is searched from its
 * back: AddPopupToDisplayStack pushes there, so the last comes first, while ShowInTurn inserts at
 * the front and so keeps the order of arrival. Each entry carries a condition, IsDue, that is
 * asked with the screen behind the popups.
 */
#include "presentation/windows/PopupStack.h"

#include "presentation/windows/PopupFullFrame.h"
#include "presentation/windows/WindowRegistry.h"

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
        // The last popup may be gone before the shade has faded, so the shade stays active while
        // its animation plays.
        const bool isFading = AnimationBackgroundTransition && AnimationBackgroundTransition->IsPlaying();
        ImageBackgroundTransition->SetActive(popup || isFading);
    }
    ShowCurrencies(popup);
}

// Once the animations of this frame have moved: no key falls between a popup that has gone and the next one.
void PopupStack::OnLateFrame() {
    if (_currentPopup)
        StopWaiting(_currentPopup);  // a second press may have put it there
    else if (IsUncovered())
        RunNextDisplayAction();
    _isScreenFree = IsUncovered() && NextDue() == _popupDisplayStack.rend();  // some of them show nothing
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
    // A popup that is closing still keeps the shade, but its counters go as soon as it is no
    // longer visible.
    const bool isOpen = popup && popup->IsVisible();
    if (RezCurrencyContainer) RezCurrencyContainer->SetVisible(isOpen && popup->ShowRezCurrency);
    if (RuvizazCurrencyContainer) RuvizazCurrencyContainer->SetVisible(isOpen && popup->ShowRuvizazCurrency);
}

void PopupStack::SetCurrentPopup(PopupBase* popup) {
    // The old popup must be hidden before the new one is stored: its OnHide ends in
    // ClosePopupContainer, which clears _currentPopup.
    CloseCurrentPopup();
    _currentPopup = popup;
    _isScreenFree = false;
}

void PopupStack::CloseCurrentPopup() {
    if (_currentPopup) _currentPopup->Hide();
}

// ---- those that wait -------------------------------------------------------------------------------

void PopupStack::AddPopupToDisplayStack(PopupBase* popup) {
    if (!popup) return;
    StopWaiting(popup);
    AddPopupToDisplayStack([later = Ref(popup)] {
        if (!later) return;
        later->Show();
        if (WindowRegistry* windows = WindowRegistry::Instance()) windows->TakeKeysAgain(later);
    });
    // Names the entry just pushed, so that IsWaiting and StopWaiting can find it.
    _popupDisplayStack.back().Popup = popup;
}

void PopupStack::AddPopupToDisplayStack(std::function<void()> popupAction) {
    if (!popupAction) return;
    // The screen is noted now; with none, or one destroyed since, the action may run anywhere.
    auto isHere = [here = Ref(Screen())](const UIWindow* screen) { return !here || here == screen; };
    _popupDisplayStack.push_back({.Action = std::move(popupAction), .IsDue = isHere});
}

void PopupStack::SendTo(UIWindow* shop, PopupBase* popup, std::function<bool()> hasIt) {
    AddPopupToDisplayStack(popup);
    auto& isDue = _popupDisplayStack.back().IsDue;
    // Over the shop hasIt alone decides; over other screens the condition copied from before still
    // holds.
    isDue = [=, isHere = isDue](const UIWindow* screen) { return screen == shop ? hasIt() : isHere(screen); };
}

void PopupStack::ShowInTurn(std::function<void()> popupAction, PopupBase* popup) {
    if (popup) StopWaiting(popup);
    auto isIdle = [this](const UIWindow*) { return IsIdle(); };
    // A and then B, with a stacked S, give the list B, A, S; read from the back, S runs first,
    // then A, then B.
    _popupDisplayStack.insert(_popupDisplayStack.begin(), {popup, std::move(popupAction), isIdle});
}

bool PopupStack::IsUncovered() const {
    const WindowRegistry* windows = WindowRegistry::Instance();
    return !HasVisiblePopup() && !(windows && windows->IsCovered(Screen()));
}

bool PopupStack::IsWaiting(const PopupBase* popup) const {
    return std::ranges::count(_popupDisplayStack, popup, &WaitingPopup::Popup) > 0;
}

void PopupStack::StopWaiting(const PopupBase* popup) {
    std::erase_if(_popupDisplayStack, [&](const WaitingPopup& each) { return each.Popup == popup; });
}

UIWindow* PopupStack::Screen() const {
    const WindowRegistry* windows = WindowRegistry::Instance();
    const Canvas* canvas = Node().GetInParents<Canvas>();
    return windows && canvas ? windows->OpenWindowBehind(canvas->Order) : nullptr;
}

PopupStack::Waiting::reverse_iterator PopupStack::NextDue() {
    return std::find_if(_popupDisplayStack.rbegin(), _popupDisplayStack.rend(),
                        [screen = Screen()](const WaitingPopup& each) { return each.IsDue(screen); });
}

void PopupStack::RunNextDisplayAction() {
    const auto next = NextDue();
    if (next == _popupDisplayStack.rend()) return;
    // Taken out and erased before it runs, since the action may add to the list and invalidate the
    // iterator.
    const std::function<void()> action = std::move(next->Action);
    // The base of a reverse iterator lies one past its element: for the last of three, next.base()
    // is the end, and one step further gives index 2.
    _popupDisplayStack.erase(std::next(next).base());
    action();
}
