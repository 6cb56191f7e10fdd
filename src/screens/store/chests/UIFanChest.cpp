#include "screens/store/chests/UIFanChest.h"

#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UIMainMenu.h"

RECORD(FanSprites, void, Theme, Sprites)
COMPONENT(UIFanChest, AnimatedContent, FanChestItem, FanSprites)

void UIFanChest::OnEnabled() {
    FanChestItem->UpdateProgress();
    _gotFansInLastRun = _lastFanAmount < FanAmount();
}

void UIFanChest::OnFrame() {
    constexpr float TimeShownAfterRun = 3.5f;  // seconds
    const UIController& windows = *UIController::Instance();
    const UILevels& levels = *windows.LevelsMenu;
    SetVisible(levels.IsVisible() ? levels.IsDisplayingNormalLevels()  // an event has its tickets there
                                  : _gotFansInLastRun && windows.MainMenu->TimeShown() < TimeShownAfterRun);
}

const std::vector<std::shared_ptr<Sprite>>* UIFanChest::GetFanSpritesByTheme(ThemeManager::ThemeType theme) const {
    const auto found = std::ranges::find(FanSprites, theme, &::FanSprites::Theme);
    return found == FanSprites.end() ? nullptr : &found->Sprites;
}
