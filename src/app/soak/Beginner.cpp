/*
 * Decides from the present screen what a newcomer would do next, and returns it as a name with the
 * steps to carry it out. NextMove asks in a fixed order: questions and messages, consent,
 * speakers, the player's name, highlights, other popups, and last the run and the menu. Nothing is
 * remembered between calls, so a move without steps means to ask again later. The steps work the
 * Beginner's own hand, so he must outlive them.
 */
#include "app/soak/Beginner.h"

#include "app/script/ScreenObjects.h"
#include "engine/ui/InputField.h"
#include "level/run/LevelManager.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "screens/UIController.h"
#include "screens/main/PopupConsent.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItem.h"
#include "screens/main/menu/UIMainMenu.h"
#include "screens/main/menu/UIMainMenuHeader.h"
#include "screens/main/profile/PopupChangeName.h"
#include "simulation/run/GameManager.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/dialogue/DialogueManager.h"

namespace {

bool IsInPopup(const SceneObject& node) {
    return node.Get<PopupBase>() || (node.Parent() && IsInPopup(*node.Parent()));
}

// Goes through the tree depth first and keeps the last match, so a later sibling wins over an
// earlier one. An inactive node hides its whole branch. While a popup is open, a highlight outside
// it does not count.
const SceneObject* LitBelow(const SceneObject& node, bool isPopupOpen) {
    if (!node.IsActiveSelf()) return nullptr;
    if (node.Name().find("TutorialHighlight") != std::string::npos)
        return !isPopupOpen || IsInPopup(node) ? &node : nullptr;
    const SceneObject* lit = nullptr;
    for (const SceneObject* child : node.Children())
        if (const SceneObject* found = LitBelow(*child, isPopupOpen)) lit = found;
    return lit;
}

}  // namespace

const SceneObject* Beginner::Lit() {
    return LitBelow(UIController::Instance()->Node(), UIPopupContainer::Instance()->HasVisiblePopup());
}

bool Beginner::HasArrived() {
    if (!LevelManager::Instance()->InPlay) return false;
    // While the school's tutorial can still start, the tabs are not looked at.
    if (TutorialManager::Instance()->GameTutorial.CanStart()) return true;  // in the school
    const UIMainMenuHeader& header = *UIController::Instance()->MainMenu->Header;
    const Button* tabs[] = {header.ButtonEquipment, header.ButtonSkins, header.ButtonEvents, header.ButtonFriends};
    return std::ranges::all_of(tabs, [](const Button* tab) { return tab->Node().IsActiveSelf(); });
}

Beginner::Move Beginner::NextMove() {
    const UIController& windows = *UIController::Instance();
    const UIPopupContainer& popups = *windows.UIPopupContainer;
    const PopupBase* popup = popups.GetCurrentPopup();
    const bool isAsked = popup == popups.PopupConfirmation;
    // This must come before the next line, which backs out of every other confirmation.
    if (isAsked && windows.InventoryMenu.Get()->IsVisible()) return Press("Pay", popups.PopupConfirmation->OkButton);
    if (isAsked || popup == popups.PopupMessage || windows.PauseMenu.Get()->IsVisible()) return {"", _hand.PressBack()};
    if (popup == popups.PopupConsent.Get()) return Answer(*popups.PopupConsent->ConsentCheck);
    const SceneObject* bubble = ScreenObjects::Find("UIMenuDialogue/RectBubble");
    // Without a popup, a line whose bubble is still hidden makes him wait, as Press then gives no
    // steps. With one open, such a line is passed over, so that the popup can be dealt with.
    if (const auto line = DialogueManager::Instance()->GetNextMenuDialogue();
        line && (!popup || ScreenObjects::WhyHidden(bubble).empty()))
        return Press(line->Message, bubble);
    if (popup == popups.PopupChangeName.Get()) {
        popups.PopupChangeName->InputName->SetText("Wobbler7");
        return Press("Name", &popups.PopupChangeName->ApplyButton->Node());
    }
    // The parent's name is added because the highlights share theirs. This stands before the
    // closing of popups, or he would shut one that shows him what to press.
    if (const SceneObject* lit = Lit()) return Press(lit->Parent()->Name() + "/" + lit->Name(), lit);
    if (popup) return {popup->Node().Name(), _hand.PressBack()};

    // Asked before IsInGame, so he looks for the quit button only when the run is no longer in
    // play.
    if (LevelManager::Instance()->InPlay) return {};
    if (GameManager::Instance()->IsInGame()) return Press("", ScreenObjects::Find("GameOverMenu/ButtonQuit"));
    if (TutorialManager::Instance()->IsMenuTutorialPlaying()) return {};
    return Play();
}

Beginner::Move Beginner::Press(std::string name, const SceneObject* control) {
    // The control may be none, as Find can return that, so WhyHidden must come first: the second
    // test already follows the pointer.
    if (!ScreenObjects::WhyHidden(control).empty() || ScreenObjects::IsInMovingWindow(*control)) return {name, {}};
    return {std::move(name), Tap(ScreenObjects::MiddleOf(*control))};
}

Steps<> Beginner::Tap(Vector2 place) {
    // The place was fixed when the move was chosen, which is why Press refuses a window that still
    // moves.
    co_yield _hand.Press(place);
    co_yield _hand.Release();
}

// One box at a time.
Beginner::Move Beginner::Answer(const ConsentCheck& form) {
    // The form's state is read anew at each call: first the age box, at the next call No, and once
    // an answer is set, OK.
    const bool hasAnswered = form.GetConsentState() != Consent::Unspecified;
    return Press("", !form.CheckboxAge->IsChecked() ? &form.CheckboxAge->Node()
                     : !hasAnswered                 ? &form.CheckboxNo->Node()
                                                    : &form.ButtonOk->Node());
}

Beginner::Move Beginner::Play() {
    const UILevels& levels = *UIController::Instance()->LevelsMenu;
    const UILevelsItem* card = levels.SelectedItem();
    // The card is tested before it is asked, since nothing may be selected. If any of these fails,
    // he presses the button for the levels instead.
    const bool isBeforeLevel = levels.IsVisible() && levels.IsDisplayingNormalLevels() && card && card->MayBePlayed();
    return Press("", isBeforeLevel ? &levels.ButtonPlay->Node() : &levels.ButtonLevels->Node());
}
