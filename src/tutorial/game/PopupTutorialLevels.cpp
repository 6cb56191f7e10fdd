/*
 * Fills the popup of the flying school with a card for each level and decides when it may be
 * closed. The cards are made once, on waking; whether the player may leave is asked anew at every
 * showing.
 */
#include "tutorial/game/PopupTutorialLevels.h"

#include "tutorial/TutorialManager.h"
#include "tutorial/game/PopupTutorialLevelItem.h"

COMPONENT(PopupTutorialLevels, PopupBase, TutorialLevelItemTemplate)

void PopupTutorialLevels::OnWake() {
    SceneObject& model = TutorialLevelItemTemplate->Node();
    model.SetActive(false);
    // The map is ordered by section, so the cards stand, and Submit searches them, in that order.
    for (const auto& [section, levelGUID] : TutorialManager::Instance()->GameTutorial.TutorialLevels()) {
        PopupTutorialLevelItem* card = Clone(TutorialLevelItemTemplate, model.Parent());
        card->Node().SetActive(true);
        card->Init(section, levelGUID);
        _cards.push_back(card);
    }
}

void PopupTutorialLevels::OnShow() {
    PopupBase::OnShow();
    SetCanClose(TutorialManager::Instance()->HasCompletedAllGameTutorials());
}

void PopupTutorialLevels::SetCanClose(bool canClose) {
    _canClose = canClose;
    if (CloseButton()) CloseButton()->Node().SetActive(canClose);
}

void PopupTutorialLevels::Back() {
    if (_canClose) PopupBase::Back();
}

void PopupTutorialLevels::Submit() {
    auto next = std::ranges::find_if(_cards, [](const PopupTutorialLevelItem* card) { return card->IsNext(); });
    if (next != _cards.end()) (*next)->Play();
}

void PopupTutorialLevels::PlayTutorialCompletedAnimation() {
    // This bars the player's way out through Back and the close button; HideAfterCelebration calls
    // Hide directly and is not held up by it.
    SetCanClose(false);
    _isAnimatingCompletion = true;
    StartTask(HideAfterCelebration());
}

Task PopupTutorialLevels::HideAfterCelebration() {
    co_await Seconds(3);
    Hide();
}
