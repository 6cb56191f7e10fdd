/*
 * Polls the menu queue of DialogueManager each frame and matches its front line with a bubble. If
 * that line has no bubble yet it gets one; once the player has finished it, it leaves the queue
 * and the next one is shown. The bubbles are clones of a template, kept in a list and used again.
 * The window's own visibility follows from theirs, so it is worked out last in the frame.
 */
#include "tutorial/dialogue/UIMenuDialogue.h"

#include "engine/input/Input.h"
#include "presentation/windows/WindowRegistry.h"
#include "screens/UIPopupContainer.h"
#include "simulation/run/GameManager.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/dialogue/DialogueManager.h"

COMPONENT(UIMenuDialogue, UIWindow, DialogueItemTemplate)

void UIMenuDialogue::OnFrame() {
    if (Input::IsButtonDown("NextLine") && WindowRegistry::Instance()->IsCurrentWindow(this)) Back();
    UpdateCurrentDialogue();
    UpdateMenuVisibility();
}

void UIMenuDialogue::UpdateCurrentDialogue() {
    DialogueManager& lines = *DialogueManager::Instance();
    // The queue is left alone here. When the way is free again, the front line has no standing
    // bubble and is started from its beginning.
    if (lines.IsMenuDialogueCompleted() || IsInTheWay()) return ClearAllDialogues();
    UIMenuDialogueItem* previous = GetExistingDialogueItem(lines.GetNextMenuDialogue());
    if (!previous) {
        InitializeDialogueItem(lines.GetNextMenuDialogue());
        return;
    }
    if (!previous->HasFinished()) return;

    lines.NextMenuDialogue();
    const Line next = lines.GetNextMenuDialogue();
    if (!next) return ClearAllDialogues();
    const UIMenuDialogueItem& speaker = InitializeDialogueItem(next);
    // The same bubble has taken the next line, so it must be neither closed nor dismissed.
    if (&speaker == previous) return;
    if (next->PreviousCharacterCanStay) return previous->CloseBubble();
    for (UIMenuDialogueItem* item : _dialogueItems)
        if (item != &speaker) item->Dismiss();
}

// In a run a speaker would stand on the wheel, and over a popup on its buttons: he waits until there is room. Only the
// fan chest's own popup is what he speaks of.
bool UIMenuDialogue::IsInTheWay() {
    const UIPopupContainer& popups = *UIPopupContainer::Instance();
    const PopupBase* popup = popups.GetCurrentPopup();
    const bool isExplained =
        TutorialManager::Instance()->FanChestTutorial.IsActive && popup == popups.PopupFanChestDetails.Get();
    return GameManager::Instance()->IsInGame() || (popup && !isExplained);
}

void UIMenuDialogue::UpdateMenuVisibility() {
    // Bubbles on their way out still count, or the window would vanish before they have left the
    // screen.
    SetVisible(std::ranges::any_of(_dialogueItems, [](const auto& item) { return item->IsVisibleOrAnimating(); }));
}

void UIMenuDialogue::ClearAllDialogues() {
    // Without a last item the next line is no sequel: even the same speaker makes a full entrance
    // again.
    _lastDialogItem = nullptr;
    for (UIMenuDialogueItem* item : _dialogueItems) item->Dismiss();
}

void UIMenuDialogue::Back() {
    UIMenuDialogueItem* item = GetExistingDialogueItem(DialogueManager::Instance()->GetNextMenuDialogue());
    if (item) item->OnSkip();
}

// ---- the bubbles ----

UIMenuDialogueItem* UIMenuDialogue::GetExistingDialogueItem(const Line& dialog) const {
    // Lines are compared by pointer, not by text, so the same words queued twice are two lines.
    for (UIMenuDialogueItem* item : _dialogueItems)
        if (!item->IsDismissed() && item->Dialogue() == dialog) return item;
    return nullptr;
}

UIMenuDialogueItem& UIMenuDialogue::InitializeDialogueItem(const Line& dialogue) {
    Show();  // first: a bubble measures its way in on the canvas
    // A sequel is a line by the speaker of the newest bubble, on the same side. He goes on in that
    // bubble instead of coming in again.
    const bool isSequel = _lastDialogItem && _lastDialogItem->IsPlaceOf(*dialogue);
    if (!isSequel) _lastDialogItem = &TakeItemFor(*dialogue);
    _lastDialogItem->Init(dialogue, isSequel);
    _lastDialogItem->Show();
    return *_lastDialogItem;
}

UIMenuDialogueItem& UIMenuDialogue::TakeItemFor(const MenuDialogue& line) {
    // A bubble of the same speaker and side is taken back even while it is leaving. Any other must
    // be dismissed and fully gone, or it would change its face in view. Only when neither is found
    // is a new copy made.
    for (UIMenuDialogueItem* item : _dialogueItems)
        if (item->IsPlaceOf(line) || (item->IsDismissed() && !item->IsVisibleOrAnimating())) return *item;
    UIMenuDialogueItem& item =
        *_dialogueItems.emplace_back(Clone(DialogueItemTemplate, DialogueItemTemplate->Node().Parent()));
    item.Node().SetActive(true);
    return item;
}
