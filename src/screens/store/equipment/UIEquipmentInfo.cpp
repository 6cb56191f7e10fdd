/*
 * Fills the panel that describes one equipment item, or shows a note when there is none.
 * SetEquipmentData stores the item and UpdateContent redraws everything from it: picture, head
 * texts, then a row per stat. The stat rows form a pool that grows on demand and is hidden rather
 * than destroyed, so each redraw has to overwrite or hide whatever the last item left there.
 */
#include "screens/store/equipment/UIEquipmentInfo.h"

#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "platform/Device.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIPopupContainer.h"
#include "screens/store/equipment/PopupEquipmentStats.h"
#include "screens/store/equipment/UIEquipmentStat.h"

COMPONENT(UIEquipmentInfo, Component, Content, EmptyNote, NameText, RarityText, LevelText, DuplicatesToUpgrade,
          EquipmentLoreVideo, TutorialHighlightInfo, ImageContainer, Watermark, PowerupContainerImage,
          StatContainerImage, StatPanelPulseScaleAnimation, StatsInfoTemplate, EquipmentContainer, EquipmentTemplate,
          EquipmentAtlas, AlwaysDisplayUpgrade, OnHelp, WatchEquipmentLoreVideo)

void UIEquipmentInfo::SetEquipmentData(Item item) {
    _data = std::move(item);
    UpdateContent();
}

void UIEquipmentInfo::UpdateContent() {
    Content->SetActive(_data != nullptr);
    EmptyNote->SetActive(_data == nullptr);
    // Made at the first update and kept; later updates just give it other data, null included.
    if (!_equipmentUI) _equipmentUI = Clone(EquipmentTemplate, EquipmentContainer);
    _equipmentUI->SetEquipmentData(_data, UIEquipmentItem::SlotType::Info);
    if (!_data) {
        for (const Ref<RichTextLabel>& label : {NameText, RarityText, LevelText, DuplicatesToUpgrade})
            label->SetText("");
        // The rows of the item shown before would otherwise stay on.
        return HideRowsFrom(0);
    }
    EquipmentLoreVideo->SetActive(!_data->VideoUrl().empty());
    SetImageContainer(_data->Category());
    Watermark->SetSprite(GetEquipmentSprite(_data->TextureName()));
    ShowHead(*_data);
    ShowStats(*_data);
}

void UIEquipmentInfo::ShowHead(const Equipment& item) {
    const EquipmentManager& manager = *EquipmentManager::Instance();
    const TranslationSystem& texts = TranslationSystem::Instance();
    NameText->SetText(item.Name());
    LevelText->SetText(texts.FormatString("UIEquipment_Level", {item.Level()}));

    // The text key is built from the name of the enum value, so renaming a rarity also needs a new
    // key in the translations.
    const std::string rarity = texts.GetString("UIEquipment_" + NameOf(item.Rarity()));
    // Tiers count from 0 inside and from 1 for the player.
    RarityText->SetText(rarity + " - " + texts.FormatString("UIEquipment_Tier", {int(item.Tier()) + 1}));
    RarityText->SetColor(manager.GetRarityColor(item.Rarity()));

    // Stored before the return below, so it belongs to the current item at its maximum level too.
    _upgradeDuplicateCost = manager.EquipmentUpgradeDuplicateCost(item);
    if (item.Level() >= float(item.MaxLevel())) return DuplicatesToUpgrade->SetText(texts.GetString("UIEquipment_Max"));
    // With 3 copies of 5 needed this ends in 3/5, the owned number in smaller type.
    DuplicatesToUpgrade->SetText(fmt::format("{} <size=10pt>{}</size>/{}", texts.GetString("UIEquipment_Copies"),
                                             item.Quantity(), _upgradeDuplicateCost));
}

void UIEquipmentInfo::ShowStats(const Equipment& item) {
    const bool hasNextLevel = item.Level() < float(item.MaxLevel());
    // The gain of the next level shows if there is one and the player has the copies for it, or if
    // AlwaysDisplayUpgrade is set.
    const bool showsNextLevel =
        hasNextLevel && (AlwaysDisplayUpgrade || EquipmentManager::Instance()->HasEquipmentDuplicateCost(item));
    size_t count = 0;
    for (const auto& [stat, value] : item.Stats()) {
        const StatApplication application = item.GetStatApplicationType(stat);
        UIEquipmentStat& row = Row(count++);
        row.SetValues(stat, value, Meta::EntryOf(EquipmentManager::Config().MaxStatValues, stat), application);
        // Called with 0 as well, to replace the preview that a reused row may still hold. A stat
        // that the next level does not list also gives 0.
        row.SetPreviewValues(stat, showsNextLevel ? item.NextLevelStats().ValueOr(stat, 0) : 0, application);
        row.Node().SetActive(true);
    }
    HideRowsFrom(count);
}

UIEquipmentStat& UIEquipmentInfo::Row(size_t index) {
    // Rows must be asked for in order from 0: an index equal to the size adds one row, a larger
    // one would reach past the end.
    if (index == _statsInfo.size()) {
        _statsInfo.push_back(Clone(StatsInfoTemplate, &StatPanelPulseScaleAnimation->Node()));
        _statsInfo.back()->ShowPlus = true;
    }
    return *_statsInfo[index];
}

void UIEquipmentInfo::HideRowsFrom(size_t index) {
    // Starts at the first row not used, so 3 stats in a pool of 5 hide rows 3 and 4, and 0 hides
    // them all.
    for (; index < _statsInfo.size(); ++index) _statsInfo[index]->Node().SetActive(false);
}

void UIEquipmentInfo::SetImageContainer(StatCategory category) {
    ImageContainer->SetSprite(category == StatCategory::Powerup ? PowerupContainerImage : StatContainerImage);
}

void UIEquipmentInfo::TrySetImageContainer(StatCategory category) {
    // Lets the frame follow a category while the panel is empty; an item that is shown decides its
    // own frame.
    if (!_data) SetImageContainer(category);
}

std::shared_ptr<Sprite> UIEquipmentInfo::GetEquipmentSprite(const std::string& textureName) const {
    return UIEquipmentItem::FindPicture(*EquipmentAtlas, textureName);
}

void UIEquipmentInfo::OnHelp() { UIPopupContainer::MakeWay().PopupEquipmentStats->Show(_data); }

void UIEquipmentInfo::WatchEquipmentLoreVideo() {
    // The address is fetched now and kept in the callback, so a change of item while the question
    // is open does not change what is played.
    UIPopupContainer::MakeWay().PopupConfirmation->Show(
        Meta::Translate("UIEquipment_WatchLoreVideo"),
        [address = _data->VideoUrl()] { Device::Current().OpenAddress(address); });
}
