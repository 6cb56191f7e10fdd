/*
 * Decides in each frame whether the fan chest is seen: along with the normal levels, or briefly on
 * the main menu after a gain of fans. It also looks up the fan sprites of a theme.
 */
#include "screens/store/chests/UIFanChest.h"

#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UIMainMenu.h"

RECORD(FanSprites, void, Theme, Sprites)
COMPONENT(UIFanChest, AnimatedContent, FanChestItem, FanSprites)

void UIFanChest::OnEnabled() {
    FanChestItem->UpdateProgress();
    // Remembers the gain for OnFrame, which shows the chest for the menu's first 3.5 seconds.
    _gotFansInLastRun = _lastFanAmount < FanAmount();
}

void UIFanChest::OnFrame() {
    constexpr float TimeShownAfterRun = 3.5f;  // seconds
    const UIController& windows = *UIController::Instance();
    const UILevels& levels = *windows.LevelsMenu;
    if (levels.IsVisible() && !levels.IsDisplayingNormalLevels()) {
        _gotFansInLastRun = false;  // an event has its tickets there: the fans wait for the level cards
        return SetVisible(false);
    }
    SetVisible(levels.IsVisible() || (_gotFansInLastRun && windows.MainMenu->TimeShown() < TimeShownAfterRun));
}

// Null if the theme has no entry. The pointer leads into FanSprites, so it holds only while that
// list stays unchanged.
const std::vector<std::shared_ptr<Sprite>>* UIFanChest::GetFanSpritesByTheme(ThemeManager::ThemeType theme) const {
    const auto found = std::ranges::find(FanSprites, theme, &::FanSprites::Theme);
    return found == FanSprites.end() ? nullptr : &found->Sprites;
}
