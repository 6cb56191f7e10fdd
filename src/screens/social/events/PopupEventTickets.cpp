/*
 * One popup serves both daily and weekly tickets; _isDailyLayout chooses, and Read gathers the
 * matching amounts, limits and times. OnFrame reads them anew each time, updates the buttons and
 * rewrites a label when its shown value has changed. More tickets come from a rewarded ad or from
 * a refill paid in Rez, both of which send a request through UserManager. The frame update then
 * shows the new amount without being told.
 */
#include "screens/social/events/PopupEventTickets.h"

#include "backend/request/EventRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "foundation/TimeHelper.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/social/SocialScreens.h"
#include "screens/store/shop/Checkout.h"
#include "startup/services/AdManager.h"

COMPONENT(PopupEventTickets, PopupBase, LabelTitle, LabelTicketAmount, NextTicketTimer, LabelNextTicketTimer,
          LabelAdBoostTimer, LabelDescription, LabelRezCost, ButtonWatchAd, ButtonSpendRez, ImageTicket,
          SpriteDailyTicket, SpriteWeeklyTicket, OnUseAdBoost, OnSpendRez)

using namespace SocialScreens;

namespace {

// Measured against the server's time. A moment already past gives 0 and not a negative number.
int64_t MillisecondsUntil(int64_t time) { return std::max<int64_t>(time - Meta::ServerNow(), 0); }

// Notes the whole seconds of a countdown, and says whether they are others than before.
bool HasTicked(int64_t& shownSeconds, int64_t milliseconds) {
    // Rounds up, so that 0 appears only when the time is really over: 1 ms counts as 1 second,
    // 1500 ms as 2, and 0 stays 0.
    const int64_t seconds = (milliseconds + 999) / 1000;
    return std::exchange(shownSeconds, seconds) != seconds;
}

std::string RefillPrice() { return FontSprites::Amount(FontSprites::Rez, Meta::Config().Events.TicketRefillRezCost); }

// Shared by the ad boost and the refill. The wait window has to go before the repair is offered.
void RepairTickets(const Failure& failure) {
    WaitWindow().Hide();
    PopupTryRepair(failure, FailureRepairType::UserServerData);
}

}  // namespace

// Built afresh on each call from the configuration and the player's data, so a caller should read
// again rather than keep the result across a request.
PopupEventTickets::Tickets PopupEventTickets::Read() const {
    const auto& rules = Meta::Config().Events;
    const Data::User::TicketData& times = Meta::Player().Tickets;
    auto ofKind = [this](auto daily, auto weekly) { return _isDailyLayout ? daily : weekly; };
    return {
        .Currency = ofKind(Currencies::DailyTickets(), Currencies::WeeklyTickets()),
        .MaxAmount = ofKind(rules.MaxDailyEventTicket, rules.MaxWeeklyEventTicket),
        .AdBoostAmount = ofKind(rules.DailyTicketAdBoostAmount, rules.WeeklyTicketAdBoostAmount),
        .TicketRechargeTime = ofKind(rules.DailyTicketRechargeTimeMS, rules.WeeklyTicketRechargeTimeMS),
        .AdBoostWaitDelay = ofKind(rules.DailyTicketAdBoostWaitDelay, rules.WeeklyTicketAdBoostWaitDelay),
        .LastTimestampTicketBelowMax =
            ofKind(times.LastTimestampDailyTicketBelowMax, times.LastTimestampWeeklyTicketBelowMax),
        .LastTimestampAdBoost = ofKind(times.LastTimestampDailyTicketAdBoost, times.LastTimestampWeeklyTicketAdBoost)};
}

// With the last timestamp at 10000, a recharge time of 60000 and the server at 30000, 40000 ms are
// left.
int64_t PopupEventTickets::GetTicketRechargeTimeRemainingMs() const {
    const Tickets tickets = Read();
    return MillisecondsUntil(tickets.LastTimestampTicketBelowMax + tickets.TicketRechargeTime);
}

int64_t PopupEventTickets::GetAdBoostRechargeTimeRemainingMs() const {
    const Tickets tickets = Read();
    return MillisecondsUntil(tickets.LastTimestampAdBoost + tickets.AdBoostWaitDelay);
}

void PopupEventTickets::Show(bool isDailyLayout) {
    _isDailyLayout = isDailyLayout;
    const char* description = isDailyLayout ? "UIEventTickets_DailyDescription" : "UIEventTickets_WeeklyDescription";
    LabelTitle->Text = isDailyLayout ? "UIEventTickets_Daily" : "UIEventTickets_Weekly";
    LabelDescription->SetText(Format(description, {Read().AdBoostAmount}));
    ImageTicket->SetSprite(isDailyLayout ? SpriteDailyTicket : SpriteWeeklyTicket);
    LabelRezCost->SetText(Meta::Translate("UIEventTickets_Refill") + "\n" + RefillPrice());

    // The countdowns are never negative, so -1 differs from any of their values and forces the
    // labels to be written again. Without it, a switch between daily and weekly could leave an old
    // text where the numbers happen to agree.
    _oldTicketTimerSeconds = _oldAdBoostTimerSeconds = _oldTicketAmount = -1;
    // Fills everything once before the window appears, so it does not open with the previous
    // layout's values.
    OnFrame();
    Show();
}

void PopupEventTickets::OnFrame() {
    const Tickets tickets = Read();
    ShowNextTicketTimer();
    ShowAdBoostTimer();
    ShowAmount(tickets);

    // With a full stock neither way is open. The ad also needs its delay to have passed, while the
    // refill needs nothing but room.
    const bool hasRoom = tickets.Currency < tickets.MaxAmount;
    ButtonWatchAd->Interactable =
        hasRoom && Meta::ServerNow() - tickets.LastTimestampAdBoost > tickets.AdBoostWaitDelay;
    ButtonSpendRez->Interactable = hasRoom;
}

// Skips the work while the amount is unchanged. The recharge timer is switched here too, as it has
// a meaning only below the maximum: 5 of 5 hides it, 4 of 5 shows it.
void PopupEventTickets::ShowAmount(const Tickets& tickets) {
    if (std::exchange(_oldTicketAmount, tickets.Currency) == tickets.Currency) return;
    LabelTicketAmount->SetText(fmt::format("{}<size=70%>/{}", tickets.Currency, tickets.MaxAmount));
    NextTicketTimer->SetActive(tickets.Currency < tickets.MaxAmount);
}

void PopupEventTickets::ShowNextTicketTimer() {
    // The countdown is worked out each frame, but the text is formatted about once a second, when
    // HasTicked sees a new whole second.
    const int64_t left = GetTicketRechargeTimeRemainingMs();
    if (HasTicked(_oldTicketTimerSeconds, left))
        LabelNextTicketTimer->SetText(TimeHelper::FormatRemainingTimeMs(left, true, true, 70));
}

void PopupEventTickets::ShowAdBoostTimer() {
    const int64_t left = GetAdBoostRechargeTimeRemainingMs();
    if (!HasTicked(_oldAdBoostTimerSeconds, left)) return;
    // At zero the label invites the player to watch; before that it shows the cooldown with the
    // time on a second line.
    LabelAdBoostTimer->Text =
        left == 0 ? "\\<Common_WatchAd>" : "\\<Common_AdCooldown>\n" + TimeHelper::FormatRemainingTimeMs(left);
}

// ---- getting more ----------------------------------------------------------------------------------

void PopupEventTickets::OnUseAdBoost() {
    // The kind is copied when the button is pressed. The popup may have been shown for the other
    // kind by the time the ad calls back, and the boost must still go to the tickets it was
    // watched for.
    auto boost = [this, isDaily = _isDailyLayout] {
        UserManager& user = *UserManager::Instance();
        const auto request = isDaily ? user.ApplyAdBoostDailyTicket() : user.ApplyAdBoostWeeklyTicket();
        request.Run(this, [] { WaitWindow().Hide(); }, RepairTickets);
    };
    using enum AdManager::AdContext;
    AdManager::Instance()->ShowRewardedVideo({this, boost}, _isDailyLayout ? DailyTicketAd : WeeklyTicketAd);
}

void PopupEventTickets::OnSpendRez() {
    const Checkout::Price price{.Rez = Meta::Config().Events.TicketRefillRezCost};
    // Ends here when the price cannot be met, so no confirmation is asked for.
    if (!Checkout::CanAfford(price)) return;
    const Tickets tickets = Read();
    // Picture and number are captured by value, so the confirmation does not depend on this
    // popup's widgets. With 2 of 5 tickets it shows 3, the number that is missing.
    auto showTickets = [picture = ImageTicket->Sprite(), missing = tickets.MaxAmount - tickets.Currency](
                           UIRewardedItemsSpawner& tiles) { Checkout::AddPicture(tiles, picture, missing); };
    // The price is the one read at the click, even if the configuration changes while the question
    // is open.
    const Checkout::Purchase refill{.Cost = [price] { return price; },
                                    .ShowGoods = showTickets,
                                    .Question = _isDailyLayout ? "UIEventTickets_RefillDailyWithRezConfirm"
                                                               : "UIEventTickets_RefillWeeklyWithRezConfirm"};
    Checkout::Confirm(refill, [this] { Refill(); });
}

// Runs once the purchase has been confirmed. Success closes the popup, since the stock is then
// full; a failure goes to RepairTickets, which does not hide it.
void PopupEventTickets::Refill() {
    auto onRefilled = [this] {
        WaitWindow().Hide();
        Hide();
    };
    UserManager& user = *UserManager::Instance();
    WaitWindow().Show();
    (_isDailyLayout ? user.RefillDailyTickets() : user.RefillWeeklyTickets()).Run(this, onRefilled, RepairTickets);
}
