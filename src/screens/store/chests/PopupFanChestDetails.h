#pragma once
#include "screens/store/chests/PopupLootBoxDetailsBase.h"

// How full the fan chest is, or when the next one comes; a video brings that at once.
class PopupFanChestDetails : public PopupLootBoxDetailsBase {
public:
    Ref<SceneObject> AdLayout;
    Ref<SceneObject> FillingLayout;  // tells how it is filled
    Ref<SceneObject> TutorialHighlightCloseButton;

    using PopupLootBoxDetailsBase::Show;
    void Show(const Data::Shared<Data::LootBox::FanChestData>& data);  // or none
    void OnOpenUnlocked() override;

protected:
    Data::LootBoxRarity Rarity() const override;
    bool HasData() const override { return _data != nullptr; }
    bool CanShowDetails() const override { return true; }
    bool CanOpen() const override { return _data && Config().FanChestTotal <= float(_data->Progress); }
    int TimeRemaining() const override;
    int AdTimeRemaining() const override { return 0; }
    std::string AdPromise() const override { return "\\<UILootbox_GetChest>"; }
    void OnUpdateTimeText() override;
    void OnAdVideoRewarded() override;
    void RefreshUI() override;
    void OnShow() override;

private:
    Data::Shared<Data::LootBox::FanChestData> _data;
};
