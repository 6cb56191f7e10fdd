/*
 * Fills a window with the running season's name, pictures, skins and remaining time, then counts
 * that time down. Show does the filling once; OnFrame afterwards rewrites only the time, and hides
 * the window when the season ends. They share _lastTime, the second that was written last.
 */
#include "screens/store/rewards/PopupCelebration.h"

#include "foundation/TimeHelper.h"
#include "metagame/events/CelebrationManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/store/rewards/TileEntrance.h"
#include "screens/store/rewards/UIRewardedItemSkin.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(PopupCelebration, PopupBase, TitleLabel, TimeLabel, DescriptionLabel, ImageSeason, ImageRays, SkinSpawner)

void PopupCelebration::Show() {
    CelebrationManager& season = *CelebrationManager::Instance();
    if (!season.IsInCelebration()) return;  // it has ended while this waited its turn
    PopupBase::Show();
    const std::string name = season.CurrentNameString();
    TitleLabel->SetStringParameters({name});
    DescriptionLabel->SetStringParameters({name});
    ImageSeason->SetSprite(season.CurrentButtonEventMainMenuSprite());
    ImageRays->SetSprite(season.GetLevelGlowingRaySprite(season.Current));
    CreateSkinTiles();
    ShowTime(int(season.TimeRemaining()));
    // Comes last, so a season that ended before the window's turn is not marked as seen.
    season.SetReminderPopupSeen();
}

void PopupCelebration::OnFrame() {
    if (!CelebrationManager::Instance()->IsInCelebration()) return Hide();
    const int seconds = int(CelebrationManager::Instance()->TimeRemaining());
    // Writes once a second: after 60, a remainder of 59.8 is cut to 59 and written, while 59.2 is
    // still 59 and changes nothing.
    if (seconds < _lastTime) ShowTime(seconds);
}

void PopupCelebration::CreateSkinTiles() {
    SkinSpawner->Clear();
    int place = 0;
    for (const auto& skin : CelebrationManager::Instance()->SkinsConfigData()) {
        UIRewardedItem* tile = SkinSpawner->AddSkin(skin->ID, 1, 0);
        if (!tile) continue;
        tile->ShowRarityText = true;
        tile->LabelValue->SetText("");
        // Counts only tiles that were made, so a missing one leaves no pause in the row.
        SpringIn(*tile, place++);
    }
}

void PopupCelebration::ShowTime(int seconds) {
    _lastTime = seconds;
    TimeLabel->SetStringParameters({TimeHelper::FormatTimeSeconds(std::max(seconds, 0))});
}
