/*
 * Keeps a sign halfway between each two neighbouring tiles, following their number and positions
 * every frame.
 */
#include "screens/store/rewards/UIRewardedItemPossibilities.h"

#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(UIRewardedItemPossibilities, UIRewardedItem, Rect, ItemsSpawner, OrLabelTemplate)

void UIRewardedItemPossibilities::OnFrame() {
    const auto& tiles = ItemsSpawner->Items();
    // Four tiles need three signs. An empty row is handled apart because 0 - 1 would wrap around
    // in size_t.
    KeepSeparators(tiles.empty() ? 0 : tiles.size() - 1);
    for (size_t i = 0; i < OrLabels.size(); ++i) {
        const Vector2 left = tiles[i]->Node().LocalPosition();
        // In range, since there is now one sign fewer than tiles.
        const Vector2 right = tiles[i + 1]->Node().LocalPosition();
        OrLabels[i]->SetLocalPosition(Vector3((left.x + right.x) / 2, left.y, 0));
    }
}

void UIRewardedItemPossibilities::KeepSeparators(size_t count) {
    while (OrLabels.size() < count) {
        OrLabels.push_back(Clone(OrLabelTemplate.Get(), &Node()));
        OrLabels.back()->SetActive(true);
    }
    while (OrLabels.size() > count) {
        Destroy(OrLabels.back());
        OrLabels.pop_back();
    }
}
