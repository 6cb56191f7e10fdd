/*
 * Turns requests to show and hide into hooks, registry entries and a transition. SetVisible acts
 * on a change or on the first call; hiding merely starts the animation, and OnLateFrame switches
 * the content off when that has ended, unregisters the window and calls OnHidden.
 */
#include "presentation/windows/UIWindow.h"

#include "presentation/windows/UIWindowGroup.h"
#include "presentation/windows/WindowRegistry.h"

COMPONENT(UIWindow, Component, (UIWindowGroup, OptionalReference), (TransitionAnimation, OptionalReference), Show, Hide,
          Toggle, Back, Submit, (IsVisible, Ignored))

SceneObject* UIWindow::Content() {
    if (!_content && Node().ChildCount() > 0) _content = Node().Child(0);
    return _content;
}

void UIWindow::SetVisible(bool visible) {
    // _inited lets the first call through, even one that asks for the state the flag already has.
    if (visible == _isVisible && _inited) return;
    _isVisible = visible;
    _inited = true;

    if (visible) {
        if (WindowRegistry* registry = WindowRegistry::Instance()) registry->RegisterActiveWindow(this);
        OnShow();
        if (SceneObject* content = Content()) content->SetActive(true);
    } else {
        InputField* field = InputField::Focused();
        if (field && field->Node().IsBelow(&Node())) field->Unfocus();  // or it would be typed into until it is gone
        OnHide();
    }
    // A hook may have changed its mind; the animation follows the last word.
    if (TransitionAnimation) TransitionAnimation->Play(_isVisible);
}

void UIWindow::OnLateFrame() {
    SceneObject* content = Content();
    if (!content) return;
    const bool wasActive = content->IsActive();
    content->SetActive(IsVisibleOrAnimating());
    // Only the frame in which the content goes from active to inactive passes, so OnHidden runs
    // once per closing.
    if (!wasActive || content->IsActive()) return;
    if (WindowRegistry* registry = WindowRegistry::Instance()) registry->UnregisterActiveWindow(this);
    OnHidden();
}
