/*
 * Switches the content on at once when shown. Hiding leaves it on, and the late frame switches it
 * off once the transition no longer plays.
 */
#include "presentation/animation/AnimatedContent.h"

COMPONENT(AnimatedContent, Component, Content, (TransitionAnimation, OptionalReference), Show, Hide, Toggle,
          (IsVisible, Ignored))

void AnimatedContent::SetVisible(bool visible) {
    if (visible == _isVisible && _inited) return;
    _isVisible = visible;
    _inited = true;
    if (visible) {
        OnShow();
        if (Content) Content->SetActive(true);
    } else {
        OnHide();
    }
    if (TransitionAnimation) TransitionAnimation->Play(visible);
}

void AnimatedContent::OnLateFrame() {
    if (Content) Content->SetActive(IsVisibleOrAnimating());
}
