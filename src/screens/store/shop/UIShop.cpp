/*
 * Runs the shop window: a carousel of sections, the tabs and title that follow it, and the dots
 * that announce news. Sections are created at the first shop update and refreshed at each later
 * one; until then the frame update only handles the shop button. Dots are worked out from the last
 * state the player saw, which is stored when the shop is hidden. Popups that lack currency enter
 * through GetMore, which leads to the right section and can bring the popup back once the balance
 * has grown.
 */
#include "screens/store/shop/UIShop.h"

#include "backend/user/UserManager.h"
#include "foundation/EnumInfo.h"
#include "metagame/lootboxes/DailyRewardManager.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "presentation/widgets/CarouselScrollView.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/shop/ShopNews.h"
#include "screens/store/shop/UIShopItem.h"
#include "screens/store/shop/UIShopSection.h"
#include "screens/store/shop/goods/DailyRewardsShopItemVisual.h"
#include "simulation/run/GameManager.h"
#include "tutorial/TutorialManager.h"

ENUMERATION(ShopSection, Special, Variable, Chests, Rez, Ruvizaz)
RECORD(ShopSectionVisual, void, ShopSection, Sprite, Button)
COMPONENT(UIShop, UIWindow, (ButtonShop, OptionalReference), (NotificationShopButton, OptionalReference),
          CarouselShopSections, LabelShopSection, ImageShopSection, ShopSectionTemplate, ShopSectionVisuals,
          AnimationSectionTitle, PanelVariableShopTime, LabelVariableShopTimer, HorizontalLayout, NotificationSpecial,
          NotificationVariable, NotificationRez, NotificationRuvizaz, ScrollToSpecialSection, ScrollToVariableSection,
          ScrollToChestsSection, ScrollToRezSection, ScrollToRuvizazSection)

namespace {
bool CanClaimDailyReward() { return DailyRewardManager::Instance()->CanClaim(); }
}  // namespace

void UIShop::OnStart() {
    ShopManager& shop = *ShopManager::Instance();
    shop.OnUpdateShop.Add(this, &UIShop::OnShopUpdated);
    shop.OnConsumePurchasedGoods.Add(this, &UIShop::OnGoodsDelivered);
}

void UIShop::OnFrame() {
    if (ButtonShop) ButtonShop->OverrideIsPressedDown = IsVisible();
    if (_shopSections.empty()) return;
    if (IsVisible()) {
        UpdateFocusedSection();
        UpdateVariableShopTimer();
    }
    // Also runs while the shop is hidden, because the dot on the shop button is seen from outside.
    UpdateNotifications();
}

void UIShop::OnLateFrame() {
    UIWindow::OnLateFrame();
    // Done late, so that layout changes made during this frame's update are already counted.
    HoldSectionInPlace();
}

// An offer that comes or goes moves all sections behind it. The strip makes up for that.
void UIShop::HoldSectionInPlace() {
    UIShopSection* section = IsVisible() ? GetCurrentSection() : nullptr;
    if (!section) return;
    // Without this the position read below could still be the one from before the change.
    Canvas::SettleLayouts();
    const float x = section->Node().LocalPosition().x;
    // Both values are recorded before any return, so the next frame compares with this one. If an
    // offer in front widens the row and the section goes from 800 to 1100, the shift is 300 and
    // the strip moves by -300, leaving the section where the player saw it.
    const float shift = x - std::exchange(_heldSectionX, x);
    const bool wasHeld = std::exchange(_heldSection, section) == section;
    // When another section has become current, the difference is the distance between two sections
    // and not a movement, so it must not be corrected.
    if (!wasHeld || shift == 0 || section->Section() == ShopSection::Special) return;
    SceneObject& strip = HorizontalLayout->Node();
    strip.SetLocalPosition(strip.LocalPosition() - Vector2(shift, 0));
}

void UIShop::OnHide() {
    if (!_hasOpenedShop) return;
    // This popup was waiting for the player to buy currency in the shop; leaving ends the wait.
    // The exchange makes sure it is stopped only once.
    if (PopupBase* asking = std::exchange(_askingHere, nullptr)) PopupStack::Instance()->StopWaiting(asking);
    // Stored before the refresh, since the dots are worked out against the last state.
    UserManager::Instance()->UpdateLastShopState(ShopManager::Instance()->CurrentShopState());
    RefreshNotifications();
    UpdateNotifications();
}

void UIShop::Back() { UIController::Instance()->LevelsMenu->ScrollToFirstLootBoxLevel(); }

// ---- sections ----

void UIShop::OnShopUpdated() {
    if (_shopSections.empty()) CreateSections();
    for (UIShopSection* section : _shopSections) section->Refresh();
    RefreshNotifications();
}

void UIShop::CreateSections() {
    ShopSectionTemplate->Node().SetActive(false);
    for (ShopSection kind : EnumInfo<ShopSection>::Values()) {
        // The section is then missing altogether, so GetSection returns null for it and callers
        // must check.
        if (kind == ShopSection::Variable && !ShopManager::Config().IsVariableShopActive) continue;
        UIShopSection* section = Clone(ShopSectionTemplate, ShopSectionTemplate->Node().Parent());
        section->Node().SetName(NameOf(kind));
        section->Node().SetActive(true);
        section->Init(kind);
        _shopSections.push_back(section);
    }
}

// A pack gives double only once.
void UIShop::OnGoodsDelivered() {
    // Null as long as no sections have been created.
    if (UIShopSection* packs = GetSection(ShopSection::Rez)) packs->UpdateItemsLayout();
}

UIShopSection* UIShop::GetSection(ShopSection section) const {
    for (UIShopSection* each : _shopSections)
        if (each->Section() == section) return each;
    return nullptr;
}

UIShopSection* UIShop::GetCurrentSection() const {
    const CarouselScrollViewItem* current = CarouselShopSections->CurrentItem();
    return current ? current->Get<UIShopSection>() : nullptr;
}

UIShopSection* UIShop::GetFocusedSection() const {
    const CarouselScrollViewItem* focused = CarouselShopSections->GetFocusedItem();
    return focused ? focused->Get<UIShopSection>() : nullptr;
}

void UIShop::ResetClaimTime() {
    for (const UIShopSection* section : _shopSections)
        for (const UIShopItem* card : section->ShopItems())
            if (auto* gift = dynamic_cast<DailyRewardsShopItemVisual*>(card->ShopItem.get())) gift->ResetClaimTime();
}

void UIShop::UpdateFocusedSection() {
    UIShopSection* focused = GetFocusedSection();
    // Everything below happens once per change of section, so the title animation is not restarted
    // in each frame.
    if (!focused || focused == _lastFocusedItem) return;
    AnimationSectionTitle->Play();
    // The text key is built from the enumerator's name, for example UIShop_SectionRez; renaming an
    // enumerator means renaming its key.
    LabelShopSection->Text = "UIShop_Section" + NameOf(focused->Section());
    for (const ShopSectionVisual& tab : ShopSectionVisuals) {
        tab.Button->OverrideIsPressedDown = tab.ShopSection == focused->Section();
        if (tab.Button->OverrideIsPressedDown) ImageShopSection->SetSprite(tab.Sprite);
    }
    PanelVariableShopTime->SetActive(focused->Section() == ShopSection::Variable);
    // A dot goes out when the player moves on from a section, not on arrival. Special keeps its
    // dot while the daily reward is unclaimed.
    if (_lastFocusedItem) {
        const ShopSection seen = _lastFocusedItem->Section();
        SetNews(seen, seen == ShopSection::Special && CanClaimDailyReward());
    }
    _lastFocusedItem = focused;
}

void UIShop::UpdateVariableShopTimer() {
    if (!_lastVariableShopTimerUpdate.IsDue()) return;
    const double seconds = SecondsUntil(ShopManager::Instance()->NextEquipmentShopUpdateTime());
    // The time may pass before the new equipment has arrived; the countdown then stays at zero
    // instead of going negative.
    LabelVariableShopTimer->SetText(FormatCountdown(std::max(seconds, 0.0)));
}

// ---- dots ----

void UIShop::RefreshNotifications() {
    const std::optional<ShopNews::State>& last = UserManager::Instance()->User->LastShopState;
    const ShopNews::State& current = ShopManager::Instance()->CurrentShopState();
    SetNews(ShopSection::Special, CanClaimDailyReward() || ShopNews::HasNewOffers(last, current));
    SetNews(ShopSection::Variable, ShopNews::HasNewEquipment(last, current));
    SetNews(ShopSection::Ruvizaz, ShopNews::HasWeekendBegun(last, current));
}

void UIShop::UpdateNotifications() {
    NotificationSpecial->SetActive(HasNews(ShopSection::Special));
    NotificationVariable->SetActive(HasNews(ShopSection::Variable));
    NotificationRez->SetActive(HasNews(ShopSection::Rez));
    NotificationRuvizaz->SetActive(HasNews(ShopSection::Ruvizaz));
    const bool hasAnyNews = std::ranges::any_of(_notifications, std::identity());
    // The daily reward is asked for again here because it can become claimable between two
    // refreshes of the dots.
    if (NotificationShopButton) NotificationShopButton->SetActive(hasAnyNews || CanClaimDailyReward());
}

// ---- ways in ----

void UIShop::ScrollToVariableSection() {
    StartTask(ScrollToSection(ShopSection::Variable));
    TutorialManager::Instance()->StartOn(this, TutorialManager::Section::Shop);
}

Task UIShop::ScrollToSection(ShopSection section) {
    // Remembered before Show changes it, as the carousel call at the end depends on how the player
    // came in.
    const bool wasVisible = IsVisible();
    if (!wasVisible) {
        Show();
        // One frame for the cards to find their places, one for the sections.
        co_await NextFrame();
        co_await NextFrame();
    }
    // The section may not exist, when the variable shop is switched off or the catalogue has not
    // come; the shop then opens without scrolling.
    if (const UIShopSection* target = GetSection(section))
        CarouselShopSections->MoveCarouselToItem(target->CarouselScrollViewItem, nullptr, wasVisible ? 1 : 2);
}

void UIShop::ShowNotEnoughRezAndGoToShop(std::string_view message) {
    const TranslationSystem& texts = TranslationSystem::Instance();
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    PopupMessage& popup = *popups.PopupMessage;
    popup.ShowRezCurrency = true;
    // During a run or before the shop is unlocked there is no way there, so the player gets a
    // plain message with its own text and no button leading to the shop.
    const bool isWithinReach = !GameManager::Instance()->IsInGame() && ShopManager::Instance()->IsShopUnlocked();
    if (!isWithinReach) return popup.Show(texts.GetString("Common_NotEnoughRezYet"));
    popup.ShowCloseButton = true;
    // The current popup is looked up before Show runs, so it is the one that lacked the Rez and
    // not this message. Shop and popup are held as Ref because either may be gone by the time the
    // player answers.
    popup.Show(texts.GetString(message), [shop = Ref(this), asking = Ref(popups.GetCurrentPopup())] {
        if (shop) shop->GetMore(CurrencyType::Rez, asking);
    });
    popup.SetOkButtonText(texts.GetString("UIShop_GoToShop"));
}

void UIShop::GetMore(CurrencyType currency, PopupBase* asking) {
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    const PopupBase* withoutPrice[] = {popups.PopupMessage, popups.PopupConfirmation, popups.PopupLevelUp.Get()};
    // These popups have no price of their own to return to, so they are not made to wait.
    if (asking && !std::ranges::count(withoutPrice, asking)) {
        // An offer that comes only once is not refused by a walk through the menus.
        if (IsVisible() && asking != popups.PopupOneTimeOffer.Get()) _askingHere = asking;
        // Compares with the balance at the moment of leaving, not with the price: starting from
        // 40, any balance above 40 fulfils the condition, even if it is still too little.
        popups.SendTo(this, asking, [currency, before = Currencies::GetCurrency(currency)] {
            return Currencies::GetCurrency(currency) > before;
        });
    }
    // Anything other than Rez leads to the Ruvizaz section.
    currency == CurrencyType::Rez ? ScrollToRezSection() : ScrollToRuvizazSection();
}
