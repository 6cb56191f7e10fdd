/*
 * Reads and writes the balances in the record of the signed-in player and tells listeners of
 * changes. Both public methods find the balance through AmountOf, so UserManager must exist and
 * have a record. Nothing is saved to the file here.
 */
#include "backend/user/Currencies.h"

#include "backend/user/UserManager.h"

ENUMERATION(CurrencyType, Rez, Ruvizaz, DailyTicket, WeeklyTicket)
ENUMERATION(CurrencyUpdateReason, LevelPlayed, DailyReward, LootBoxReward, EventReward, OfferWallReward, TutorialGift,
            KelvanorGift, SupportGift, LootboxInstantOpen, Cheats, EquipmentUpgrade, PlayerLevelUp,
            PlayerParagonLevelUp, StartDailyEvent, StartWeeklyEvent, NaturalDailyTicketGain, NaturalWeeklyTicketGain,
            SessionResultAdBoost, DailyTicketAdBoost, WeeklyTicketAdBoost, RefillDailyTicket, RefillWeeklyTicket,
            UnlockSkinImmediately, ChallengeAccept, ChallengeReward, ObjectiveReward, AchievementReward,
            RefillObjective, PurchaseShopItem, ShopItemGoods, ChangeName, LinkReward, LevelNotPlayed)

namespace {
// Points into the present record. UserManager replaces that record when the backend's data comes,
// so the pointer must not be kept. It is null for a value outside the enumeration.
int* AmountOf(CurrencyType type) {
    Data::User::CurrencyData& wallet = UserManager::Instance()->User->Server->Currencies;
    switch (type) {
        case CurrencyType::Rez: return &wallet.Rez;
        case CurrencyType::Ruvizaz: return &wallet.Ruvizaz;
        case CurrencyType::DailyTicket: return &wallet.DailyTicket;
        case CurrencyType::WeeklyTicket: return &wallet.WeeklyTicket;
    }
    return nullptr;
}
}  // namespace

int Currencies::GetCurrency(CurrencyType type) {
    if (const int* amount = AmountOf(type)) return *amount;
    Log::Warning("Unknown currency type: {}", int(type));
    return 0;
}

void Currencies::UpdateCurrency(CurrencyType type, int newAmount, CurrencyUpdateReason reason) {
    int* amount = AmountOf(type);
    if (!amount) return;
    // Taken before the write, and told after it, so listeners that read the balance find the new
    // one. From 120 to 100 they get -20; an equal amount tells nothing.
    int difference = newAmount - *amount;
    *amount = newAmount;
    if (difference != 0) OnCurrencyUpdate(type, difference, reason);
}
