/*
 * Writes to the log what a player would be shown. The header declares these logging functions
 * pure, so a derived class must still override them and reaches these bodies only by their
 * qualified names.
 */
#include "backend/user/UserSurroundings.h"

#include "engine/core/Log.h"
#include "foundation/Engine.h"
#include "presentation/localization/TranslationSystem.h"

std::string UserSurroundings::Translate(const std::string& key) const {
    return TranslationSystem::Instance().GetString(key);
}

void UserSurroundings::ShowFailure(const std::string& text) { Log::Info("Failure: {}", text); }
// Logs the sum: level 50 with paragon level 3 gives 53.
void UserSurroundings::ShowLevelUp(const Data::User::LevelUpData& levelUp, bool) {
    Log::Info("Level {} is reached", levelUp.Level + levelUp.ParagonLevel);
}
void UserSurroundings::ShowOneTimeOffer(const Data::Shop::ShopItemInfo& offer) {
    Log::Info("Offered once: {}", offer.ShortCode);
}
void UserSurroundings::PostAchievement(const std::string& name) { Log::Info("Achievement: {}", name); }
