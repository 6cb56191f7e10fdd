#include "metagame/shop/SkinsManager.h"

#include "backend/request/EquipmentRequests.h"
#include "backend/user/Currencies.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/rules/PriceRules.h"
#include "metagame/shop/ShopManager.h"
#include "platform/Analytics.h"

COMPONENT(SkinsManager, Component, RandomBigLockedSkinRaritySprites, RandomBigSkinRaritySprites,
          RandomSkinRaritySprites, RandomSkinSprite, IsInitialized)

static_assert(SkinsManager::LunsaStartingSkinID == Rules::FirstRiderSkin);

using Data::SkinRarity;

namespace {

std::string AnotherOf(const std::vector<std::string>& names, const std::string& worn) {
    if (names.size() <= 1) return worn;
    std::vector<std::string> others = names;
    std::erase(others, worn);
    return others.empty() ? worn : others[size_t(Random::Range(0, int(others.size())))];
}

// The three rarities that skins share with items.
std::optional<Data::Equipment::RarityType> AsItemRarity(SkinRarity rarity) {
    if (rarity < SkinRarity::Common || rarity > SkinRarity::Epic) return {};
    return Data::Equipment::RarityType(rarity);
}

}  // namespace

void SkinsManager::Init() {
    if (!std::exchange(_isInitialized, true)) MetaRun::Current().OnStartLevel(this, [this] { OnStartLevel(); });
}

// ---- all skins ----

SkinsManager::Definition SkinsManager::GetSkinConfigFromID(int id) const {
    return Meta::Config().Skins.SkinsData.ValueOr(id, nullptr);
}

std::vector<SkinsManager::Definition> SkinsManager::GetSkinsConfigDataFromCelebration(
    Data::CelebrationType celebration) const {
    std::vector<Definition> skins;
    for (const auto& [id, skin] : Meta::Config().Skins.SkinsData)
        if (skin && skin->Celebration == celebration) skins.push_back(skin);
    return skins;
}

std::string SkinsManager::GetSkinCuteName(int id) const { return Meta::Translate("Skin_" + std::to_string(id)); }
int SkinsManager::TorvekToLunsaSkinID(int id) { return Rules::RiderSkinFor(id); }

Color SkinsManager::GetRarityColor(SkinRarity rarity) {
    if (rarity == SkinRarity::ShopExclusive) return {1, 192 / 255.f, 0, 1};
    auto shared = AsItemRarity(rarity);
    return shared ? EquipmentManager::Instance()->GetRarityColor(*shared) : White;
}

std::string SkinsManager::GetRarityString(SkinRarity rarity) {
    if (rarity == SkinRarity::ShopExclusive) return Meta::Translate("Skin_Rarity_ShopExclusive");
    return Meta::Translate("UIEquipment_" + NameOf(AsItemRarity(rarity).value_or(Data::Equipment::RarityType::Common)));
}

// ---- owning ----

Data::Skins::SkinsUserData& SkinsManager::SkinsData() const { return Meta::Player().Skins; }

SkinsManager::Skin SkinsManager::GetSkinDataFromID(int id) const {
    Skin owned = Skins().ValueOr(id, nullptr);
    return owned ? owned : std::make_shared<Data::Skins::SkinData>(Data::Skins::SkinData{.SkinID = id});
}

void SkinsManager::UpdateSkin(const Skin& skin) {
    if (!skin || skin->SkinID <= 0) return;
    SkinsData().Inventory[skin->SkinID] = skin;
    OnUpdateSkins();
}

void SkinsManager::UpdateSkins(Inventory skins) {
    SkinsData().Inventory = std::move(skins);
    OnUpdateSkins();
}

int SkinsManager::GetSkinCost(const Definition& skin) const {
    if (!skin) return 0;
    Skin owned = Skins().ValueOr(skin->ID, nullptr);
    return Rules::SkinPrice(Meta::Config().Skins, skin->Rarity, owned ? owned->Copies : 0, IsCurrentShopSkin(skin->ID));
}

bool SkinsManager::IsCurrentShopSkin(int id) const { return id == ShopManager::Instance()->CurrentSkinID(); }

void SkinsManager::UnlockSkin(int id, Answer<const UnlockSkinResponse&> onSuccess, FailureAnswer onFailure) {
    auto unlock = [this, id](const UnlockSkinResponse& response) {
        Currencies::UpdateCurrency(CurrencyType::Rez, response.RezBalance, CurrencyUpdateReason::UnlockSkinImmediately);
        if (!response.Skin) return Meta::ReloadPlayer();
        SkinsData().Inventory[id] = response.Skin;
        GameAnalytics::SkinUnlocked(id, IsTorvekSkin(id), response.RezSpent);
        OnUpdateSkins();
    };
    Backend::Request::Skins::UnlockSkinRequest(id, GetSkinCost(id))
        .Match(this, unlock)
        .Match(onSuccess, onFailure)
        .Run();
}

// ---- wearing ----

int SkinsManager::DefaultTorvekSkinID() const { return Meta::Config().Skins.DefaultTorvekSkinID; }
int SkinsManager::DefaultLunsaSkinID() const { return Meta::Config().Skins.DefaultLunsaSkinID; }

int SkinsManager::CurrentTorvekSkinID() const {
    Definition worn = CurrentTorvekSkinConfig();
    return worn ? worn->ID : DefaultTorvekSkinID();
}

int SkinsManager::CurrentLunsaSkinID() const {
    Definition worn = CurrentLunsaSkinConfig();
    return worn ? worn->ID : DefaultLunsaSkinID();
}

void SkinsManager::SetSkin(int id, Answer<const Backend::Request::Response&> onSuccess, FailureAnswer onFailure) {
    auto wear = [this, id] {
        int& worn = IsTorvekSkin(id) ? SkinsData().TorvekCurrentSkin : SkinsData().LunsaCurrentSkin;
        worn = id;
        OnUpdateSkins();
    };
    Backend::Request::Skins::SetSkinRequest(id).Match(this, wear).Match(onSuccess, onFailure).Run();
}

void SkinsManager::OnStartLevel() {
    TorvekInventorySkinNames.clear();
    LunsaInventorySkinNames.clear();
    for (const auto& [id, owned] : Skins())
        if (Definition skin = GetSkinConfigFromID(id))
            (IsTorvekSkin(id) ? TorvekInventorySkinNames : LunsaInventorySkinNames).push_back(skin->TextureName);
}

std::string SkinsManager::GetRandomTorvekSkinName(const std::string& worn) const {
    return AnotherOf(TorvekInventorySkinNames, worn);
}

std::string SkinsManager::GetRandomLunsaSkinName(const std::string& worn) const {
    return AnotherOf(LunsaInventorySkinNames, worn);
}
