#pragma once
#include "screens/store/chests/UILootBoxItemBase.h"

class AnimationUnit;

// One slot of the player's shelf of chests.
class UILootBoxItem : public UILootBoxItemBase {
public:
    Ref<SceneObject> FilledLayout;     // invites him to start unlocking
    Ref<SceneObject> RezUnlockLayout;  // the price of opening it now
    Ref<RichTextLabel> LabelRezUnlockCost;
    Ref<AnimationUnit> AnimationGainChest;  // the landing
    std::shared_ptr<Sprite> ImagePanelNotStarted, ImagePanelUnlocking, ImagePanelReadyToOpen;
    float PanelYOffset = 0;  // how far the panel rises to show the price
    float PanelSlideSpeed = 10;

    void SetData(const Data::Shared<Data::LootBox::LootBoxData>& data);
    bool Shows(const Data::Shared<Data::LootBox::LootBoxData>& data) const { return data == _data; }

    void OnOpenLootBox() override;
    Data::LootBoxRarity Rarity() const override { return _data->Rarity; }
    bool HasData() const override { return _data != nullptr; }
    bool HasStartedUnlocking() const override { return _data && _data->TimeStarted > 0; }
    bool CanOpen() const override { return HasStartedUnlocking() && _cachedTimeRemaining < 1; }
    int TimeRemaining() const override;
    int RezPrice() const;  // of opening it now

    void OnStart() override { _defaultPanelPosition = PanelContainer->Node().LocalPosition(); }

protected:
    void FrameUpdate() override;
    void UpdateLayout() override;
    void UpdateTimeText() override;

private:
    bool IsInFlight() const;
    void SlidePanel();
    void CatchNewChest();

    Data::Shared<Data::LootBox::LootBoxData> _data;
    Vector2 _defaultPanelPosition{0, 0};
    bool _lastHasData = false;
    bool _lastIsAnimatingChestGain = false;
};
