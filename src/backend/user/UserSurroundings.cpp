#include "backend/user/UserSurroundings.h"

#include "engine/core/Log.h"
#include "foundation/Engine.h"

void UserSurroundings::ShowFailure(const std::string& text) { Log::Info("Failure: {}", text); }
void UserSurroundings::ShowLevelUp(const Data::User::LevelUpData& levelUp, bool) {
    Log::Info("Level {} is reached", levelUp.Level + levelUp.ParagonLevel);
}
void UserSurroundings::ShowOneTimeOffer(const Data::Shop::ShopItemInfo& offer) {
    Log::Info("Offered once: {}", offer.ShortCode);
}
