/*
 * Puts short functions in front of the singletons that the progression's managers share: the
 * user's record, statistics, inventory, translation and messages. Calls are passed straight on and
 * no state is kept here. Count and Deliver tolerate absent managers, while the functions for the
 * player do not test for one.
 */
#include "metagame/Meta.h"

#include "backend/user/FailurePopup.h"
#include "backend/user/UserManager.h"
#include "engine/ui/text/TextBlock.h"
#include "foundation/TimeHelper.h"
#include "metagame/MetaUi.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/localization/TranslationSystem.h"

namespace Meta {

// Needs a UserManager with a loaded user and server record, as nothing is tested on the way.
Data::User::Server& Player() { return *UserManager::Instance()->User->Server; }
const std::string& PlayerID() { return UserManager::Instance()->User->BackendPlayerID; }
void SavePlayer() { UserManager::Instance()->SaveLocal(); }
void ReloadPlayer() { UserManager::Instance()->Load(UserManager::Providers::Server); }
int64_t ServerNow() { return TimeHelper::ToMilliseconds(TimeHelper::ServerTimeUpdated()); }

// A reply may come while the game restarts and its scene's managers are gone. Signing in then loads all of it.
void Count(Data::Statistic::Stat stat, double increment) {
    if (PlayerStatsManager* statistics = PlayerStatsManager::Instance())
        statistics->UpdateStatsAndTutorials(stat, increment);
}

void Deliver(const std::vector<Data::User::EquipmentRewardData>& items,
             const std::vector<Data::User::SkinRewardData>& skins) {
    // Each manager is tested by itself, so skins still arrive when there is no inventory, and the
    // other way round.
    if (EquipmentManager* inventory = EquipmentManager::Instance())
        for (const auto& item : items) inventory->AddNewEquipment(item.Equipment);
    if (SkinsManager* wardrobe = SkinsManager::Instance())
        for (const auto& skin : skins) wardrobe->UpdateSkin(skin.Skin);
}

std::string Translate(std::string_view key) { return TranslationSystem::Instance().GetString(key); }
void ShowMessage(std::string_view key) { MetaUi::Current().ShowMessage(Translate(key)); }

// Recognises a message by its text, so it works only while the popup for a failure shows exactly
// what ToString gives.
bool IsShown(const Failure& failure) { return MetaUi::Current().IsMessageOpen(ToString(failure)); }

void PopupOnce(const Failure& failure) {
    if (!IsShown(failure)) Popup(failure);
}

}  // namespace Meta
