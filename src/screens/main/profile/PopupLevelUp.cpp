/*
 * Shows one reached level with its reward and decides on closing what comes next. The caller fills
 * LevelUpData before Show, since OnShow reads it for text and reward. OnHide first tries a further
 * level-up, and only at the end of the chain queues the reminder or the OnLevelUpsOver notice.
 */
#include "screens/main/profile/PopupLevelUp.h"

#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIPopupContainer.h"
#include "screens/main/settings/PopupLinkSettings.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"

COMPONENT(PopupLevelUp, PopupBase, LabelLevelReached, RewardedItemsSpawner)

void PopupLevelUp::Show(bool canShowLinkReminder) {
    // The flag is read only after the popup hides, so it may be set after Show().
    Show();
    _canShowLinkReminder = canShowLinkReminder;
}

bool PopupLevelUp::CanShowLinkReminderPopup() const {
    constexpr int reminderLevels[] = {3, 4, 5, 10, 15, 20, 30};
    // Level 5 can bring the reminder, level 6 can't.
    return _canShowLinkReminder && !UserManager::Instance()->IsLinkedToExternalService() &&
           std::ranges::count(reminderLevels, LevelUpData.Level) > 0;
}

void PopupLevelUp::OnShow() {
    PopupBase::OnShow();
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Level_Up);

    const TranslationSystem& texts = TranslationSystem::Instance();
    const bool isParagon = Meta::Player().Level >= Meta::Config().Player.MaxLevel && LevelUpData.ParagonLevel > 0;
    LabelLevelReached->SetText(isParagon
                                   ? texts.FormatString("UILevelUp_ParagonLevelReached", {LevelUpData.ParagonLevel})
                                   : texts.FormatString("UILevelUp_LevelReached", {LevelUpData.Level}));
    RewardedItemsSpawner->SetRez(LevelUpData.RezAwarded, false);
}

// What follows is queued before the screen is free: until it has closed, nothing flies behind it.
void PopupLevelUp::OnHide() {
    PopupBase::OnHide();
    UserManager& users = *UserManager::Instance();
    // Returning here puts off the reminder and the notice until no level is left to gain.
    if (users.CanLevelUp()) return users.TryLevelUp();
    UIPopupContainer* popups = UIPopupContainer::Instance();
    // The choice is made when its turn comes, so an account linked in the meantime gets no
    // reminder.
    popups->ShowInTurn(
        [this, popups] { CanShowLinkReminderPopup() ? popups->PopupLinkReminder->Show(true) : OnLevelUpsOver(); });
}
