#pragma once
#include "screens/store/chests/UILootBoxItemBase.h"

class AnimationContainerGroup;
class AnimationUnit;
class UIParticleSpawner;

// The slot of the fan chest. New fans hop in, and its bar rises as they land.
class UIFanChestItem : public UILootBoxItemBase {
public:
    Ref<RichTextLabel> LabelFan;
    Ref<Slider> ImageFanProgress;             // those that have landed,
    Ref<Slider> ImageFanProgressGainPreview;  // and with those in the air
    Ref<UIParticleSpawner> FanParticleSpawner;
    Ref<RichTextLabel> LabelFanGainAmount;
    Ref<AnimationContainerGroup> AnimationFanGainAmount;
    Ref<AnimationUnit> AnimationOpenChest, AnimationCloseChest;

    const ::Data::Shared<::Data::LootBox::FanChestData>& Data() const { return _data; }  // or none
    int PendingParticleFans() const { return _pendingParticleFans; }
    void UpdateProgress();

    void OnOpenLootBox() override;
    ::Data::LootBoxRarity Rarity() const override;
    bool HasData() const override { return _data != nullptr; }
    bool HasStartedUnlocking() const override { return HasData(); }
    bool CanOpen() const override;
    int TimeRemaining() const override;  // until the next one comes

    void OnStart() override;
    void OnDisabled() override;

protected:
    void FrameUpdate() override;

private:
    void TakeChest();
    void FollowProgress();
    void LaunchFans(int count);
    void CountLandedFans();

    ::Data::Shared<::Data::LootBox::FanChestData> _data;
    bool _lastHasData = false;
    int _lastFanProgress = -1;
    int _pendingParticleFans = 0;  // of the batch in the air, landed ones included
};
