#pragma once
#include "presentation/windows/UIWindow.h"
#include "tutorial/dialogue/UIMenuDialogueItem.h"

// Shows the dialogue manager's lines for the menus in speech bubbles. It shows and hides itself.
class UIMenuDialogue : public UIWindow {
public:
    using Line = UIMenuDialogueItem::Line;

    Ref<UIMenuDialogueItem> DialogueItemTemplate;  // its copies go beside it

    void ClearAllDialogues();  // sends all speakers away; a line that is still queued brings its own back
    UIMenuDialogueItem* GetExistingDialogueItem(const Line& dialog) const;  // or none

    void Back() override;
    bool CoversOthers() const override { return false; }
    void OnStart() override { DialogueItemTemplate->Node().SetActive(false); }
    void OnFrame() override;

protected:
    void OnHide() override { _lastDialogItem = nullptr; }

private:
    void UpdateCurrentDialogue();
    void UpdateMenuVisibility();
    static bool IsInTheWay();
    UIMenuDialogueItem& InitializeDialogueItem(const Line& dialogue);
    UIMenuDialogueItem& TakeItemFor(const MenuDialogue& line);

    std::vector<Ref<UIMenuDialogueItem>> _dialogueItems;
    Ref<UIMenuDialogueItem> _lastDialogItem;  // has the newest line
};
