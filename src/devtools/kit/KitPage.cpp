/*
 * Drives a scene that displays interface parts. A page keeps its tab pressed for as long as it is
 * shown, the gallery fills itself with one picture per sprite when it wakes, and the dialog
 * methods open shared windows. Those windows are reached through UIPopupContainer and
 * UIController, whose instances must exist before a dialog method is called.
 */
#include "devtools/kit/KitPage.h"

#include "presentation/widgets/ActionButtonVisual.h"
#include "presentation/windows/PopupConfirmation.h"
#include "presentation/windows/PopupMessage.h"
#include "presentation/windows/UIGameplayTransition.h"
#include "screens/UIController.h"
#include "screens/UIPopupContainer.h"
#include "screens/UIWaitForServer.h"

COMPONENT(KitPage, UIWindow, Tab, IsFirst)
COMPONENT(KitGallery, Component, Folders, Sample)
COMPONENT(KitDialogs, Component, ShowMessage, Ask, Warn, Wait, Cover)

void KitPage::OnStart() {
    if (IsFirst) Show();
}

void KitPage::OnShow() { Tab->OverrideIsPressedDown = true; }
void KitPage::OnHide() { Tab->OverrideIsPressedDown = false; }

void KitGallery::OnWake() {
    for (const auto& folder : Folders)
        for (const auto& [name, sprite] : folder->Sprites) {
            Image* picture = Clone(Sample, &Node());
            picture->SetSprite(sprite);
            // Activated after the sprite is set, so the sample itself can stay switched off in the
            // scene.
            picture->Node().SetActive(true);
        }
}

void KitDialogs::ShowMessage(const std::string& text) { UIPopupContainer::Instance()->PopupMessage->Show(text); }

void KitDialogs::Ask(const std::string& text) { UIPopupContainer::Instance()->PopupConfirmation->Show(text, nullptr); }

void KitDialogs::Warn(const std::string& text) {
    UIPopupContainer::Instance()->PopupConfirmation->Show(text, nullptr, nullptr, /*isNegative*/ true, "Common_Yes");
}

void KitDialogs::Wait(float seconds) {
    UIController::Instance()->UIWaitForServer->Show();
    // Returns at once; the task hides the window later while frames go on.
    StartTask(EndWaitAfter(seconds));
}

Task KitDialogs::EndWaitAfter(float seconds) {
    co_await Seconds(seconds);
    // The controller is looked up again after the pause instead of being held across it.
    UIController::Instance()->UIWaitForServer->Hide();
}

void KitDialogs::Cover() {
    // The transition needs something to run, and here that is an empty function.
    UIController::Instance()->UIGameplayTransition->Show([] {});
}
