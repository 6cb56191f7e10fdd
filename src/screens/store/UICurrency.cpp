/*
 * Keeps a counter in step with one balance and moves it above a popup that asks for it. Each frame
 * UpdateValue compares the balance with _lastValue: a gain sends off particles, and
 * UpdateValueText leaves out what they still hold. UpdatePosition then picks the parent, either
 * the popup's anchor or the place remembered at the start. A click leads to where more can be had.
 */
#include "screens/store/UICurrency.h"

#include "metagame/Meta.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/widgets/UIParticleSpawner.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/shop/UIShop.h"
#include "startup/flow/LoadingFlowManager.h"

COMPONENT(UICurrency, Component, Currency, LabelValue, ParticleSpawner, ImageGetMoreButton, SetButtonIsActive)

void UICurrency::OnStart() {
    _lastValue = NothingShown;
    ParticleSpawner->OnParticleEnded = [this](int) { UpdateValueText(); };
}

void UICurrency::OnFrame() {
    UpdateValue();
    UpdatePosition();
}

// ---- the number ----

void UICurrency::UpdateValue() {
    const LoadingFlowManager* loading = LoadingFlowManager::Instance();
    // Until loading is complete _lastValue stays at NothingShown, so the first balance appears
    // without coins or sound.
    if (!loading || !loading->IsLoadingCompleted()) return;
    const int balance = CurrentValue();
    if (balance == _lastValue) return;
    // Behind a popup or a curtain nobody would see the coins.
    const PopupStack* popups = PopupStack::Instance();
    const bool isCovered = popups && !popups->IsScreenFree() && !IsCurrentlyOverPopup();
    // _lastValue keeps the old balance, so the whole gain flies in once the counter is uncovered.
    // Only the first number is written even behind a cover.
    if (isCovered && _lastValue != NothingShown) return;

    if (balance < _lastValue) {
        ParticleSpawner->Clear();  // coins still in the air may be spent already
    } else if (_lastValue != NothingShown) {
        ParticleSpawner->SpawnParticles(balance - _lastValue);
        PlayGainCurrencySound();
    }
    UpdateValueText();
    _lastValue = balance;
}

void UICurrency::UpdateValueText() {
    // With a balance of 130 and 20 still held by particles, the label shows 110. A balance that
    // drops below the held amount gives 0, not a negative number.
    const int landed = std::max(CurrentValue() - ParticleSpawner->HeldAmount(), 0);
    const auto& events = Meta::Config().Events;
    if (Currency == CurrencyType::DailyTicket)
        LabelValue->SetText(fmt::format("{}/{}", landed, events.MaxDailyEventTicket));
    else if (Currency == CurrencyType::WeeklyTicket)
        LabelValue->SetText(fmt::format("{}/{}", landed, events.MaxWeeklyEventTicket));
    else
        LabelValue->SetText(std::to_string(landed));
}

void UICurrency::PlayGainCurrencySound() {
    SoundManager& sounds = *SoundManager::Instance();
    if (Currency == CurrencyType::Ruvizaz) {
        sounds.StopSound(SoundIDs::UI::Currency_XP);
        sounds.PlaySound(SoundIDs::UI::Currency_Ruvizaz);
    } else {
        sounds.PlaySound(Currency == CurrencyType::Rez ? SoundIDs::UI::Currency_Rez : SoundIDs::UI::Currency_Tickets);
    }
}

// ---- above a popup ----

bool UICurrency::IsCurrentlyOverPopup() const {
    const PopupStack* popups = PopupStack::Instance();
    const PopupBase* popup = popups ? popups->GetCurrentPopup() : nullptr;
    if (!popup) return false;
    return (Currency == CurrencyType::Rez && popup->ShowRezCurrency) ||
           (Currency == CurrencyType::Ruvizaz && popup->ShowRuvizazCurrency);
}

SceneObject* UICurrency::AnchorOverPopup() const {
    if (!IsCurrentlyOverPopup()) return nullptr;
    const PopupStack& popups = *PopupStack::Instance();
    return Currency == CurrencyType::Rez ? popups.PositionRezCurrency : popups.PositionRuvizazCurrency;
}

void UICurrency::UpdatePosition() {
    // Taken once, before the first SetParent below; later the parent may be an anchor above a
    // popup.
    if (!_defaultParent) {
        _defaultParent = Node().Parent();
        _defaultPosition = Rectangle::Of(Node()).AnchoredPosition();
    }
    SceneObject* anchor = AnchorOverPopup();
    SceneObject* parent = anchor ? anchor : _defaultParent.Get();
    // The rest is needed only on a change of parent. At home this returns in nearly every frame.
    if (Node().Parent() == parent) return;
    ImageGetMoreButton->Get<Image>()->SetEnabled(!anchor || IsHomeShown());
    Node().SetParent(parent, Placement::KeepLocal);
    if (anchor)
        Node().SetPosition(anchor->Position());
    else
        Rectangle::Of(Node()).SetAnchoredPosition(_defaultPosition);
}

// ---- getting more ----

void UICurrency::OnPointerClick(const PointerEvent&) {
    // _defaultParent tells whether home is shown, even while the counter hangs above a popup.
    if (!ImageGetMoreButton->IsActive() || !IsHomeShown()) return;
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_Neutral);
    PopupStack* popups = PopupStack::Instance();
    PopupBase* asking = popups ? popups->GetCurrentPopup() : nullptr;
    // "You are short of…" leads there itself, and knows what for.
    if (auto* message = dynamic_cast<PopupMessage*>(asking); message && message->ConfirmAction)
        return message->OnOKPressed();
    if (asking) asking->Hide();
    const UIController& windows = *UIController::Instance();
    const bool isSold = Currency == CurrencyType::Ruvizaz || Currency == CurrencyType::Rez;
    // The popup is passed on although it is hidden by now; it is null if none was open.
    if (isSold && windows.ShopMenu) windows.ShopMenu->GetMore(Currency, asking);
    if (!isSold && windows.LevelsMenu) windows.LevelsMenu->OnEventTicketsPressed();
}
