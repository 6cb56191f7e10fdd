#pragma once
#include "screens/store/chests/PopupLootBoxDetailsBase.h"

// A chest from the shelf: start unlocking it, hurry it with a video or with Rez, and open it.
class PopupLootBoxDetails : public PopupLootBoxDetailsBase {
public:
    Ref<SceneObject> StartUnlockGroup, UnlockInProgressGroup;
    Ref<SceneObject> TutorialHighlightUnlock, TutorialHighlightUnlockWithRez;
    Ref<RichTextLabel> OpenNowCostText;
    Ref<Button> ButtonOpenNowUnstarted;
    Ref<RichTextLabel> OpenNowUnstartedCostText;
    Ref<Button> ButtonStartUnlocking;
    Ref<RichTextLabel> StartUnlockTimeText;
    Ref<SceneObject> OtherLockNote;  // why it has to wait
    Ref<Button> ButtonGoToLevel;     // instead of the one that starts it

    // Tutorials leave the player only one way on, until the popup hides.
    bool ForceUnlockLootbox = false;
    bool ForceUnlockWithRez = false;  // without asking

    using PopupLootBoxDetailsBase::Show;
    void Show(const Data::Shared<Data::LootBox::LootBoxData>& data);
    bool IsUnlocking() const { return _data && _data->TimeStarted > 0; }

    void OnStartUnlocking();
    void OnOpenNowWithRez();
    void OnOpenUnlocked() override;
    void OnGoToLootBoxLevel();
    void Back() override;
    void Submit() override;

protected:
    Data::LootBoxRarity Rarity() const override { return _data->Rarity; }
    bool HasData() const override { return _data != nullptr; }
    bool CanShowDetails() const override { return HasData(); }
    bool CanOpen() const override { return IsUnlocking() && _cachedTimeRemaining < 1; }
    int TimeRemaining() const override;
    int AdTimeRemaining() const override;
    std::string AdPromise() const override;
    void OnUpdateTimeText() override;
    void OnAdVideoRewarded() override;

    void FrameUpdate() override;
    void RefreshUI() override;
    void UpdateAdButton() override;
    void OnHide() override;

private:
    bool IsForced() const { return ForceUnlockLootbox || ForceUnlockWithRez; }
    void FollowShelf();
    void UpdateChoices();

    Data::Shared<Data::LootBox::LootBoxData> _data;
    bool _isStarting = false;  // that request has no wait window to stop a second tap
};
