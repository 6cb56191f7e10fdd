#pragma once
#include "engine/core/Notice.h"
#include "foundation/Engine.h"

enum class CurrencyType { Rez, Ruvizaz, DailyTicket, WeeklyTicket };

enum class CurrencyUpdateReason {
    LevelPlayed,
    DailyReward,
    LootBoxReward,
    EventReward,
    OfferWallReward,
    TutorialGift,
    KelvanorGift,
    SupportGift,
    LootboxInstantOpen,
    Cheats,
    EquipmentUpgrade,
    PlayerLevelUp,
    PlayerParagonLevelUp,
    StartDailyEvent,
    StartWeeklyEvent,
    NaturalDailyTicketGain,
    NaturalWeeklyTicketGain,
    SessionResultAdBoost,
    DailyTicketAdBoost,
    WeeklyTicketAdBoost,
    RefillDailyTicket,
    RefillWeeklyTicket,
    UnlockSkinImmediately,
    ChallengeAccept,
    ChallengeReward,
    ObjectiveReward,
    AchievementReward,
    RefillObjective,
    PurchaseShopItem,
    ShopItemGoods,
    ChangeName = 31,
    LinkReward,
    LevelNotPlayed,
};

// The player's wallet. The backend owns every balance: what a reply reports is written here as it is, and
// nothing is ever added or taken off.
class Currencies {
public:
    static int GetCurrency(CurrencyType type);
    static int Rez() { return GetCurrency(CurrencyType::Rez); }
    static int Ruvizaz() { return GetCurrency(CurrencyType::Ruvizaz); }
    static int DailyTickets() { return GetCurrency(CurrencyType::DailyTicket); }
    static int WeeklyTickets() { return GetCurrency(CurrencyType::WeeklyTicket); }

    static void UpdateCurrency(CurrencyType type, int newAmount, CurrencyUpdateReason reason);

    // Only real changes.
    inline static Notice<CurrencyType, int /*difference*/, CurrencyUpdateReason> OnCurrencyUpdate;
};
