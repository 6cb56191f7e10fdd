#pragma once
#include "screens/store/rewards/UIRewardedItem.h"

class UIRewardedItemsSpawner;

// A tile that is a row of tiles, with a sign between each two.
class UIRewardedItemPossibilities : public UIRewardedItem {
public:
    Ref<Rectangle> Rect;
    Ref<UIRewardedItemsSpawner> ItemsSpawner;
    Ref<SceneObject> OrLabelTemplate;
    std::vector<Ref<SceneObject>> OrLabels;

    void OnFrame() override;

private:
    void KeepSeparators(size_t count);
};
