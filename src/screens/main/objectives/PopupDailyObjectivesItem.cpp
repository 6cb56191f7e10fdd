/*
 * Takes one slot through its life: an objective under way, ready to claim, then vacant until it is
 * refilled. InitObjective and InitVacant set the whole state, and the panels and buttons are
 * derived from it. The buttons send a request to ObjectiveManager, and the record in its answer
 * goes back through one of those two methods. While vacant, the slot also keeps its countdown and
 * refill buttons up to date each frame. Whether refilling and discarding are allowed depends on
 * the owning popup as well.
 */
#include "screens/main/objectives/PopupDailyObjectivesItem.h"

#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "metagame/Meta.h"
#include "metagame/progress/ObjectiveManager.h"
#include "presentation/animation/pulses/AnimationPulsePosition.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/objectives/PopupDailyObjectives.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/Checkout.h"
#include "simulation/run/GameManager.h"
#include "startup/services/AdManager.h"
#include "tutorial/TutorialBase.h"

COMPONENT(PopupDailyObjectivesItem, Component, LabelObjectiveDescription, LabelObjectiveProgress, LabelRewards,
          LabelNewObjectiveTimer, LabelAdCooldownTimer, LabelButtonRefreshObjective, ImageObjectiveProgressFill,
          ImageInProgressContainer, PanelInProgress, PanelProgressBar, PanelReadyToClaim, PanelCompleted,
          PanelAdObjective, PanelAdVacant, PanelAdCooldown, ButtonRefreshWithRez, ButtonRefreshWithAd,
          ButtonSkipObjective, ButtonGoTo, TutorialHighlightClaimReward, SpriteInProgressContainer,
          SpriteCompletedContainer, SpriteRewardInProgressContainer, SpriteRewardCompletedContainer,
          ColorTextTitleInProgress, ColorTextInProgress, ColorTextCompleted, MaterialTextInProgress,
          MaterialTextCompleted, AnimationSlide, AnimationPunchDescription, AnimationPunchWatchAd,
          AnimationObjectiveCompleted, RewardedItemsSpawner, ClaimReward, SkipObjective, GoToObjectives,
          RefreshObjective, WatchAd)

namespace {

// Shared by claiming and both ways of refilling. It touches no slot, so it can be passed on
// without being bound to one.
void RepairObjectives(const Failure& failure) { PopupTryRepair(failure, FailureRepairType::UserServerData); }

// The button and the question both take their price from here, and RefreshObjective checks the
// same configured cost.
std::string RefillPrice() {
    return FontSprites::Amount(FontSprites::Rez, Meta::Config().Objectives.RefreshDailyRezCost);
}

}  // namespace

// The result is dereferenced unchecked, so a slot must sit somewhere below a PopupDailyObjectives.
// CreateItems sees to that by cloning beside the template.
PopupDailyObjectives& PopupDailyObjectivesItem::Owner() const { return *Node().GetInParents<PopupDailyObjectives>(); }

void PopupDailyObjectivesItem::OnFrame() {
    // Nothing about a slot with an objective changes with time alone; its next Init call brings
    // the news.
    if (!IsVacant()) return;
    UpdateUnlockTime();
    if (Owner().IsVisible()) UpdateRefresh();  // a closing popup is no longer blocked
}

// Exactly one of the three panels comes on. _configData and _isAdObjective must be set before this
// is called, since the choice is made from them.
void PopupDailyObjectivesItem::Init() {
    PanelInProgress->SetActive(!IsVacant());
    PanelCompleted->SetActive(IsVacant() && !_isAdObjective);
    PanelAdObjective->SetActive(IsVacant() && _isAdObjective);
}

// ---- with an objective ----

void PopupDailyObjectivesItem::InitObjective(Objective data, int slotIndex, bool isAdObjective) {
    // An ID that the configuration does not know gives no config, and the slot is treated as
    // vacant. So a slot with a config has a record too, which IsReadyToClaimReward relies on.
    auto config = data ? Meta::Config().Objectives.ObjectivesData.ValueOr(data->ID, nullptr) : nullptr;
    if (!config) return InitVacant(data, slotIndex, isAdObjective);

    _slotIndex = slotIndex;
    _objectiveData = std::move(data);
    _configData = std::move(config);
    _isAdObjective = isAdObjective;
    // Clears what a vacant phase has left: no countdown, and no refill while an objective is
    // there.
    _unlockTime = -1;
    _canRefresh = false;
    Init();
    ShowDescription();
    ShowProgress();
    ShowRewards();
    ShowReadiness();
}

void PopupDailyObjectivesItem::ShowDescription() {
    const TranslationSystem& texts = TranslationSystem::Instance();
    std::string amount = FormatNumber(_configData->Count);
    // A distance gets its unit attached to the number, because the translated sentence has a
    // single place for the amount.
    if (_configData->Type == Data::ObjectiveType::TravelAccumulatedDistance) amount += texts.GetString("Common_Meter");
    LabelObjectiveDescription->SetText(texts.FormatString("Objective_" + NameOf(_configData->Type), {amount}));
}

void PopupDailyObjectivesItem::ShowProgress() {
    const int progress = _objectiveData->Progress;
    const int count = _configData->Count;
    // An objective of one step has nothing between empty and done, so it goes without a bar. One
    // that is ready drops the bar too.
    PanelProgressBar->SetActive(count >= 2 && !IsReadyToClaimReward());
    LabelObjectiveProgress->SetText(fmt::format("{}<size=70%> / {}", progress, count));
    // 3 of 4 fills 0.75, and 7 of 5 stays at 1. A count of 0 is divided as 1, which avoids a
    // division by zero.
    ImageObjectiveProgressFill->SetFillAmount(std::clamp(float(progress) / float(std::max(count, 1)), 0.f, 1.f));
}

void PopupDailyObjectivesItem::ShowRewards() {
    RewardedItemsSpawner->SetRuvizaz(_configData->RuvizazAwarded, false);
    RewardedItemsSpawner->SetXP(_configData->XpGained, false);
    const auto& ground = IsReadyToClaimReward() ? SpriteRewardCompletedContainer : SpriteRewardInProgressContainer;
    // Comes after both rewards are set, so that the tiles showing them get the right ground.
    for (UIRewardedItem* tile : RewardedItemsSpawner->Items()) tile->ImageContainer->SetSprite(ground);
}

void PopupDailyObjectivesItem::ShowReadiness() {
    const bool isReady = IsReadyToClaimReward();
    const bool hasLearnt = TutorialBase::IsDone(Data::Tutorial::TutorialSection::MenuB);
    PanelReadyToClaim->SetActive(isReady);
    // Discarding is offered for an unfinished objective, when the popup does not block it and the
    // MenuB tutorial is done.
    ButtonSkipObjective->SetActive(!isReady && !Owner().BlockRefreshObjectives && hasLearnt);
    ButtonGoTo->SetActive(!isReady && !GameManager::Instance()->IsInGame());  // no menu opens over a run

    ImageInProgressContainer->SetSprite(isReady ? SpriteCompletedContainer : SpriteInProgressContainer);
    LabelRewards->SetColor(isReady ? ColorTextCompleted : ColorTextInProgress);
    LabelObjectiveDescription->SetColor(isReady ? ColorTextCompleted : ColorTextTitleInProgress);
    LabelObjectiveDescription->SetStyle(isReady ? MaterialTextCompleted : MaterialTextInProgress);
}

// ---- without one ----

void PopupDailyObjectivesItem::InitVacant(Objective data, int slotIndex, bool isAdObjective) {
    _slotIndex = slotIndex;
    // The record has been moved from here on, so the lines below must read _objectiveData and not
    // data.
    _objectiveData = std::move(data);
    // This is what makes the slot vacant; Init and OnFrame go by it.
    _configData = nullptr;
    _isAdObjective = isAdObjective;
    // The video's slot counts down to its own refill time if it has a record. Otherwise the
    // countdown is to the common daily refill.
    _unlockTime = isAdObjective && _objectiveData ? _objectiveData->NextPayRefillTime
                                                  : ObjectiveManager::Instance()->Objectives().NextDailyRefillTime;
    UpdateUnlockTime();
    Init();
    UpdateRefresh();
    LabelButtonRefreshObjective->SetStringParameters({"<size=150%>" + RefillPrice()});
}

// Keeps the slot's place and kind, and changes just what is in it.
void PopupDailyObjectivesItem::Vacate(const Objective& data) { InitVacant(data, _slotIndex, _isAdObjective); }

void PopupDailyObjectivesItem::UpdateRefresh() {
    // No record means nothing to wait for. The time must have passed, not merely been reached: a
    // refill time of 1000 opens at 1001.
    const bool hasWaited = !_objectiveData || _objectiveData->NextPayRefillTime < Meta::ServerNow();
    _canRefresh = hasWaited && !Owner().BlockRefreshObjectives;
    // In the video's slot exactly one of these two is on; in a daily slot both are off.
    PanelAdVacant->SetActive(_isAdObjective && _canRefresh);
    PanelAdCooldown->SetActive(_isAdObjective && !_canRefresh);
    ButtonRefreshWithRez->SetActive(_canRefresh);
    ButtonRefreshWithAd->SetActive(_canRefresh);
}

void PopupDailyObjectivesItem::UpdateUnlockTime() {
    // Without a time to count to, the labels keep their text.
    if (_unlockTime <= 0) return;
    const std::string& time = _countdown.Until(_unlockTime);
    LabelNewObjectiveTimer->SetText(time);
    LabelAdCooldownTimer->SetText(time);
}

// ---- claiming and discarding ----

void PopupDailyObjectivesItem::ClaimReward() {
    auto onClaimed = [this](const ObjectiveManager::ClaimRewardResponse& response) {
        // The slot is made vacant first, so the completion animation plays over its new state.
        Vacate(response.Objective);
        UIController::Instance()->UIWaitForServer->Hide();
        AnimationObjectiveCompleted->Play(true);
        SoundManager::Instance()->PlaySound(SoundIDs::UI::DailyObjective_CompletedStamp);
    };
    // The waiting screen has to go on failure as well as on success, or it would stay over the
    // menu.
    auto onFailed = [](const Failure& failure) {
        UIController::Instance()->UIWaitForServer->Hide();
        RepairObjectives(failure);
    };
    // Shown before the request is sent, so that an early answer cannot hide it before it has
    // appeared.
    UIController::Instance()->UIWaitForServer->Show();
    ObjectiveManager::Instance()->ClaimReward(_slotIndex, _isAdObjective, {this, onClaimed}, {this, onFailed});
}

void PopupDailyObjectivesItem::SkipObjective() {
    // This just asks. Discard sends the request once the player has agreed.
    UIPopupContainer::MakeWay(&Owner()).PopupConfirmation->Show(Meta::Translate("UIDailyObjectives_DiscardConfirm"),
                                                                Answer<>(this, [this] { Discard(); }), nullptr, true,
                                                                "UIDailyObjectives_Discard");
}

void PopupDailyObjectivesItem::Discard() {
    // The record that comes back goes into the vacant slot, where its NextPayRefillTime decides
    // when a refill is offered.
    auto onDiscarded = [this](const ObjectiveManager::CancelResponse& response) { Vacate(response.Objective); };
    auto onFailed = [](const Failure& failure) {
        const TranslationSystem& texts = TranslationSystem::Instance();
        UIPopupContainer::Instance()->PopupMessage->Show(
            texts.FormatString("Common_ServerError", {int64_t(failure.Code)}));
    };
    ObjectiveManager::Instance()->CancelObjective(_slotIndex, _isAdObjective, {this, onDiscarded}, onFailed);
}

// ---- refilling ----

void PopupDailyObjectivesItem::RefreshObjective() {
    // _canRefresh is checked here too, so a press is ignored if the slot is not open for a refill.
    if (!_canRefresh) return;
    PopupConfirmation& confirmation = *UIPopupContainer::MakeWay(&Owner()).PopupConfirmation;
    // If the price cannot be met, no question is put and no request is sent.
    if (!Checkout::CanAfford({.Rez = Meta::Config().Objectives.RefreshDailyRezCost})) return;

    const std::string question =
        TranslationSystem::Instance().FormatString("UIDailyObjectives_RefreshWithRezConfirm", {RefillPrice()});
    confirmation.ShowRezCurrency = true;
    confirmation.Show(question, Answer<>(this, [this] { RefillForRez(); }));
}

void PopupDailyObjectivesItem::RefillForRez() {
    auto onRefilled = [this](const ObjectiveManager::RefillResponse& response) {
        InitObjective(response.Objective, _slotIndex, false);
    };
    ObjectiveManager::Instance()->RefillObjective(_slotIndex, {this, onRefilled}, RepairObjectives);
}

void PopupDailyObjectivesItem::WatchAd() {
    if (!_canRefresh) return;
    // The refill hangs on the video's callback; starting the video does not fill the slot.
    AdManager::Instance()->ShowRewardedVideo({this, [this] { RefillForVideo(); }},
                                             AdManager::AdContext::DailyObjectiveAd);
}

void PopupDailyObjectivesItem::RefillForVideo() {
    auto onRefilled = [this](const ObjectiveManager::AdBoostDailyObjectiveResponse& response) {
        // The request names no slot, because the popup has just one for the video. The kind is
        // therefore fixed to true here.
        InitObjective(response.Objective, _slotIndex, true);
    };
    ObjectiveManager::Instance()->ApplyDailyObjectiveAdBoost({this, onRefilled}, RepairObjectives);
}

// ---- going where it can be done ----

void PopupDailyObjectivesItem::GoToObjectives() {
    using enum Data::Event::EventType;
    using Type = Data::ObjectiveType;
    // _configData is dereferenced below, and a vacant slot has none.
    if (IsVacant()) return;
    // Hidden first, so that the popup does not cover the screen it leads to.
    Owner().Hide();

    const UIController& windows = *UIController::Instance();
    switch (_configData->Type) {
        case Type::AddFriend:
        case Type::AcceptInvitation:
        case Type::AcceptChallenge: return windows.FriendsMenu.Get()->Show();
        case Type::UpgradeEquipment: return windows.InventoryMenu.Get()->Show();
        case Type::ChangeSkin: return windows.UISkins.Get()->Show();
        case Type::PurchaseEquipment: return windows.ShopMenu.Get()->Show();
        // This objective is done in the popup itself, so it is shown again.
        case Type::RefreshObjective: return Owner().Show();
        case Type::PlayDailyEvent: return windows.LevelsMenu->ScrollToEvent(Daily, true);
        case Type::UseAllEventTickets:
            // Daily tickets come first: with one or more left it leads to the daily event, with 0
            // to the weekly one.
            return windows.LevelsMenu->ScrollToEvent(Currencies::DailyTickets() > 0 ? Daily : Weekly, true);
        // Types without a case of their own lead to the levels, at the first one with a loot box.
        default: return windows.LevelsMenu->ScrollToFirstLootBoxLevel();
    }
}
