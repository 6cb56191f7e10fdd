/*
 * Fills the details popup of the fan chest, which works with or without a record in _data. With
 * one, it shows progress towards the total and opens the chest once that is reached; without one,
 * it shows the wait and offers a video. RefreshUI switches between these states, and a watched
 * video leads back to it with a new chest.
 */
#include "screens/store/chests/PopupFanChestDetails.h"

#include "backend/request/LootBoxRequests.h"
#include "foundation/TextHelper.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/store/chests/ChestActions.h"
#include "screens/store/chests/UIFanChest.h"
#include "tutorial/TutorialManager.h"

COMPONENT(PopupFanChestDetails, PopupLootBoxDetailsBase, AdLayout, FillingLayout, TutorialHighlightCloseButton)

void PopupFanChestDetails::Show(const Data::Shared<Data::LootBox::FanChestData>& data) {
    _data = data;
    Show();
}

void PopupFanChestDetails::OnShow() {
    PopupLootBoxDetailsBase::OnShow();
    TutorialManager::Instance()->StartTutorial(TutorialManager::Section::FanChest, false);
}

Data::LootBoxRarity PopupFanChestDetails::Rarity() const { return LootBoxManager::Instance()->CurrentFanChestRarity(); }
int PopupFanChestDetails::TimeRemaining() const { return LootBoxManager::TimeReloadRemaining(); }

void PopupFanChestDetails::RefreshUI() {
    PopupLootBoxDetailsBase::RefreshUI();
    // The video is offered only while there is no chest. A full chest shows neither layout, as the
    // base class then shows OpenUnlockedGroup.
    AdLayout->SetActive(!HasData());
    FillingLayout->SetActive(HasData() && !CanOpen());
    UIController::Instance()->UIFanChest->FanChestItem->UpdateProgress();
}

void PopupFanChestDetails::OnUpdateTimeText() {
    const std::string_view key = _data ? "UILootbox_FanToppled" : "UILootbox_AvailableTime";
    // A progress of 30 with a total of 50 reads 30/50.
    const std::string value =
        _data ? fmt::format("{}/{}", _data->Progress, Config().FanChestTotal) : TimeRemainingText();
    TimeText->SetText(
        TranslationSystem::Instance().FormatString(key, {TextHelper::ColorizeText(HighlightColor, value)}));
}

void PopupFanChestDetails::OnOpenUnlocked() {
    if (IsVisible()) ChestActions::OpenFanChest(_data);
}

void PopupFanChestDetails::OnAdVideoRewarded() {
    auto take = [this](const LootBoxManager::LootBoxGenerateFanChestResponse& response) {
        // Of several chests the last one stays; an empty response leaves _data as it was.
        for (const auto& [id, chest] : response.FanChests) _data = chest;
        RefreshUI();
    };
    LootBoxManager::Instance()->TryGenerateFanChest(true, {this, take}, {this, ChestActions::Repair});
}
