/*
 * Shows one level of the flying school as a card and starts that level when it is played. Init
 * ties the card to a section and a level; from then on its look is worked out afresh from
 * TutorialBase::IsDone whenever the card is enabled. The play button is refreshed every frame,
 * since it also depends on whether the popup around it is celebrating. The popup finds the card to
 * play by asking IsNext, which reads the highlight and the button as they were last set.
 */
#include "tutorial/game/PopupTutorialLevelItem.h"

#include "level/run/LevelManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/UIPopupContainer.h"
#include "tutorial/TutorialBase.h"
#include "tutorial/game/PopupTutorialLevels.h"

COMPONENT(PopupTutorialLevelItem, Component, LabelTitle, ButtonPlay, ImageContainer, TutorialHighlight, PanelCompleted,
          ImageLevelPreview, PanelDots, AnimationLevelCompleted, SpriteContainerCompleted, SpriteContainerCurrent,
          SpriteContainerLocked, Play)

void PopupTutorialLevelItem::Init(Section tutorialSection, const std::string& levelGUID) {
    _tutorialSection = tutorialSection;
    _levelGUID = levelGUID;
    LabelTitle->Text = "UITutorialLevels_" + NameOf(tutorialSection);
    // A new player first sees the cards when he has just won the first level: that is news.
    _wasCompleted = TutorialBase::IsDone(tutorialSection == Section::Game1 ? Section::Game2 : tutorialSection);
    _initedContext = true;
    UpdateContext();
}

bool PopupTutorialLevelItem::IsUnlocked() const {
    switch (_tutorialSection) {
        case Section::Game1: return true;
        case Section::Game2: return TutorialBase::IsDone(Section::Game1);
        case Section::Game3: return TutorialBase::IsDone(Section::Game2);
        default: return false;
    }
}

void PopupTutorialLevelItem::UpdateContext() {
    const bool isCompleted = TutorialBase::IsDone(_tutorialSection);
    // With the first level won and the second not, the second card is next and the third is
    // locked.
    const bool isNext = !isCompleted && IsUnlocked();
    PanelCompleted->SetActive(isCompleted);
    PanelDots->SetActive(isCompleted && _tutorialSection != Section::Game3);
    ImageLevelPreview->SetActive(isNext);
    TutorialHighlight->SetActive(isNext);
    if (isCompleted)
        ImageContainer->SetSprite(SpriteContainerCompleted);
    else
        ImageContainer->SetSprite(isNext ? SpriteContainerCurrent : SpriteContainerLocked);

    // Played only when the level has been won since the card was last updated, so opening the
    // popup again does not repeat it.
    if (isCompleted && !_wasCompleted) AnimationLevelCompleted->Play();
    _wasCompleted = isCompleted;
}

void PopupTutorialLevelItem::OnEnabled() {
    // The popup switches a new card on before it calls Init, when there is no section to show yet.
    if (_initedContext) UpdateContext();
}

void PopupTutorialLevelItem::OnFrame() {
    ButtonPlay->Interactable =
        IsUnlocked() && !UIPopupContainer::Instance()->PopupTutorialLevels->IsAnimatingCompletion();
}

// The button alone would not do, as it stays playable on levels already won.
bool PopupTutorialLevelItem::IsNext() const { return TutorialHighlight->IsActiveSelf() && ButtonPlay->Interactable; }

void PopupTutorialLevelItem::Play() {
    PopupTutorialLevels& popup = *UIPopupContainer::Instance()->PopupTutorialLevels;
    if (!popup.IsVisible()) return;  // the button can still be hit while it closes
    popup.Hide();
    LevelManager::Instance()->StartTutorial(_levelGUID);
}
