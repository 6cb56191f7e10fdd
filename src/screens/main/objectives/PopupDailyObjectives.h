#pragma once
#include "presentation/windows/PopupBase.h"

class PopupDailyObjectivesItem;

// The objectives of the day: a slot for each, and a last one that a video fills.
class PopupDailyObjectives : public PopupBase {
public:
    Ref<PopupDailyObjectivesItem> DailyObjectivesItemTemplate;  // the slots become its siblings
    Ref<SceneObject> TutorialHighlightCloseButton;

    bool BlockRefreshObjectives = false;  // nothing is discarded or refilled, until it hides

    int ObjectiveItemCount() const { return int(_items.size()); }        // 0 before it first shows
    PopupDailyObjectivesItem* GetObjectiveItemByIndex(int index) const;  // or none
    void UpdateItems();

protected:
    void OnShow() override;
    void OnHide() override;
    void OnHidden() override;

private:
    void CreateItems();

    std::vector<Ref<PopupDailyObjectivesItem>> _items;
};
