#pragma once
#include "backend/records/User.h"
#include "presentation/windows/PopupBase.h"

class UIRewardedItemsSpawner;

// Celebrates the level that the player has just reached. When it has closed, the next level follows, or the
// reminder to link his account.
class PopupLevelUp : public PopupBase {
public:
    Ref<RichTextLabel> LabelLevelReached;
    Ref<UIRewardedItemsSpawner> RewardedItemsSpawner;

    Data::User::LevelUpData LevelUpData;  // set before it shows
    Notice<> OnLevelUpsOver;              // the last of a chain has closed, and the reminder after it

    using PopupBase::Show;
    void Show(bool canShowLinkReminder);
    bool CanShowLinkReminderPopup() const;
    void Submit() override { Hide(); }  // as its only button

protected:
    void OnShow() override;
    void OnHide() override;

private:
    bool _canShowLinkReminder = false;
};
