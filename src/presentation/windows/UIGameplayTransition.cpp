/*
 * Shows a cover, waits TransitionActionDelay in real time, runs the action once and hides again
 * unless the action called Show.
 */
#include "presentation/windows/UIGameplayTransition.h"

COMPONENT(UIGameplayTransition, UIWindow, TransitionActionDelay)

void UIGameplayTransition::Show(DialogAction transitionAction) {
    ++_showCount;
    TransitionAction = std::move(transitionAction);
    _timeShown = Time::RealNow();
    _transitionedIn = !TransitionAction;
    Show();
}

void UIGameplayTransition::OnFrame() {
    if (!IsVisible() || _transitionedIn) return;
    if (Time::RealNow() - _timeShown <= TransitionActionDelay) return;
    // Set before the action runs, since a Show inside it sets the flag for its own action.
    _transitionedIn = true;
    const int shown = _showCount;
    RunOnce(TransitionAction);
    if (_showCount == shown) Hide();  // else the action needs the cover for longer
}
