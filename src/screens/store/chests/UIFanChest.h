#pragma once
#include "level/patterns/ThemeManager.h"
#include "presentation/animation/AnimatedContent.h"
#include "screens/store/chests/UIFanChestItem.h"

// How the fans of one world look on their way into the chest.
struct FanSprites {
    ThemeManager::ThemeType Theme{};
    std::vector<std::shared_ptr<Sprite>> Sprites;
};

// The fan chest's corner of the main menu. It shows with the level cards, and for a moment after a run that won fans.
class UIFanChest : public AnimatedContent {
public:
    Ref<UIFanChestItem> FanChestItem;
    std::vector<::FanSprites> FanSprites;

    const std::vector<std::shared_ptr<Sprite>>* GetFanSpritesByTheme(ThemeManager::ThemeType theme) const;  // or none

    // It is switched off with the menu, so a run lies between these two.
    void OnDisabled() override { _lastFanAmount = FanAmount(); }
    void OnEnabled() override;
    void OnFrame() override;

private:
    int FanAmount() const { return FanChestItem && FanChestItem->HasData() ? FanChestItem->Data()->Progress : 0; }

    int _lastFanAmount = 0;
    bool _gotFansInLastRun = false;
};
