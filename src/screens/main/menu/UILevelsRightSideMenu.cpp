/*
 * Keeps the side buttons of the level screen up to date and opens what they lead to. Each frame it
 * looks at the daily objectives, the special offer and the season in turn, and each part decides
 * for itself what to show or hide. The parts share no state with one another. The offer's
 * countdown is renewed once a second, the other two parts every frame.
 */
#include "screens/main/menu/UILevelsRightSideMenu.h"

#include "metagame/Meta.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/progress/ObjectiveManager.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/audio/SoundManager.h"
#include "screens/UIController.h"
#include "screens/main/menu/UIMainMenu.h"
#include "screens/store/shop/UIShop.h"
#include "startup/flow/LoadingFlowManager.h"
#include "tutorial/TutorialBase.h"

COMPONENT(UILevelsRightSideMenu, Component, ButtonDailyObjectives, NotificationDailyObjective,
          NotificationDailyObjectiveAd, TutorialHighlightDailyObjectiveButton, ButtonSpecialOffers,
          NotificationSpecialOffers, LabelSpecialOffersTimer, ButtonCelebration, LabelCelebrationTimer,
          DailyObjectivesClicked, SpecialOffersClicked, CelebrationClicked)

namespace {
bool IsAdObjectiveOnOffer() {
    const ObjectiveManager::Objective& slot = ObjectiveManager::Instance()->Objectives().AdObjective;
    // An empty slot counts as on offer. A filled one does so only with no objective in it and its
    // refill time past: with ID 0 and a refill at 100, the offer stands from 101.
    if (slot && (slot->ID > 0 || slot->NextPayRefillTime >= Meta::ServerNow())) return false;
    return TutorialBase::IsDone(Data::Tutorial::TutorialSection::MenuB);
}
}  // namespace

void UILevelsRightSideMenu::OnFrame() {
    UpdateDailyObjectives();
    UpdateSpecialOffer();
    UpdateCelebration();
}

void UILevelsRightSideMenu::UpdateDailyObjectives() {
    // Behind the loading screen nobody would know what the sound is for.
    const bool hasReward = LoadingFlowManager::Instance()->IsLoadingCompleted() &&
                           ObjectiveManager::Instance()->HasDailyObjectiveRewardToClaim();
    // The sound belongs to the moment the mark appears, so the mark's old state must be read
    // before it is set below. A reward found when loading ends sounds too.
    if (hasReward && !NotificationDailyObjective->IsActiveSelf())
        SoundManager::Instance()->PlaySound(SoundIDs::UI::New_ObjectiveCompleted);
    NotificationDailyObjective->SetActive(hasReward);
    // A waiting reward takes precedence, so the two marks are never lit together.
    NotificationDailyObjectiveAd->SetActive(!hasReward && IsAdObjectiveOnOffer());
}

void UILevelsRightSideMenu::UpdateSpecialOffer() {
    const ShopManager& shop = *ShopManager::Instance();
    const UIController& windows = *UIController::Instance();
    // This check runs every frame, ahead of the once-a-second limit, so the button vanishes at
    // once with the shop button or the last offer.
    if (shop.SpecialOffers().empty() || !windows.MainMenu->IsShopButtonShown())
        return ButtonSpecialOffers->SetActive(false);

    if (Time::RealNow() < _lastOfferTimeUpdate + 1) return;
    const auto left = shop.GetTimeRemaining(shop.GetCurrentActiveSpecialOffer());
    const double seconds = std::chrono::duration<double>(left).count();
    ButtonSpecialOffers->SetActive(seconds > 0);
    // Leaves without noting the time, so after an offer has run out the next one is looked for
    // every frame.
    if (seconds <= 0) return;
    NotificationSpecialOffers->SetActive(windows.ShopMenu->HasSpecialOfferNotification());
    // Fractions are cut off: 59.9 seconds left are shown as 59.
    LabelSpecialOffersTimer->SetText(_offerCountdown.Of(int64_t(seconds)));
    _lastOfferTimeUpdate = Time::RealNow();
}

void UILevelsRightSideMenu::UpdateCelebration() {
    const CelebrationManager& season = *CelebrationManager::Instance();
    ButtonCelebration->Node().SetActive(season.IsInCelebration());
    if (!season.IsInCelebration()) return;

    LabelCelebrationTimer->SetColor(season.CurrentFontCelebrationIconColor());
    LabelCelebrationTimer->SetStyle(season.CurrentFontCelebrationIconMaterial());
    const auto emblem = season.CurrentButtonEventMainMenuSprite();
    // These cover only the special states of the button; the image at rest is set separately
    // below. Disabled and highlighted look the same as at rest.
    ButtonCelebration->Sprites = {.Highlighted = emblem,
                                  .Pressed = season.CurrentButtonEventMainMenuSelectedSprite(),
                                  .Selected = nullptr,
                                  .Disabled = emblem};
    ButtonCelebration->TargetGraphic->Get<Image>()->SetSprite(emblem);
    LabelCelebrationTimer->SetText(_celebrationCountdown.Of(int64_t(season.TimeRemaining())));
}

void UILevelsRightSideMenu::DailyObjectivesClicked() {
    // Without a popup the tap does nothing.
    if (PopupBase* popup = UIPopupContainer::Instance()->PopupDailyObjectives.Get()) popup->Show();
}

void UILevelsRightSideMenu::SpecialOffersClicked() { UIController::Instance()->ShopMenu->ScrollToSpecialSection(); }

void UILevelsRightSideMenu::CelebrationClicked() {
    if (PopupBase* popup = UIPopupContainer::Instance()->PopupCelebration.Get()) popup->Show();
}
