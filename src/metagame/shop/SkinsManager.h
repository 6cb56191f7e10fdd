#pragma once
#include "backend/records/Skins.h"
#include "metagame/Manager.h"

namespace Backend::Request {
struct Response;
namespace Skins {
struct UnlockSkinResponse;
}
}  // namespace Backend::Request

// Knows all skins, those that the player owns and those that he wears.
class SkinsManager : public Singleton<SkinsManager>, public IManager {
public:
    using Skin = Data::Shared<Data::Skins::SkinData>;
    using Definition = Data::Shared<Data::SkinConfigData>;
    using Inventory = Data::OrderedMap<int, Skin>;
    using UnlockSkinResponse = Backend::Request::Skins::UnlockSkinResponse;

    static constexpr int LunsaStartingSkinID = 2000;

    // Icons of a skin that is not drawn yet: by rarity, and of any.
    std::vector<std::shared_ptr<Sprite>> RandomBigLockedSkinRaritySprites, RandomBigSkinRaritySprites;
    std::vector<std::shared_ptr<Sprite>> RandomSkinRaritySprites;
    std::shared_ptr<Sprite> RandomSkinSprite;

    std::vector<std::string> TorvekInventorySkinNames, LunsaInventorySkinNames;  // as of the level's start
    Notice<> OnUpdateSkins;                                                      // what he owns or wears has changed

    void Init() override;
    bool IsInitialized() const override { return _isInitialized; }

    // ---- all skins ----
    Definition GetSkinConfigFromID(int id) const;
    std::vector<Definition> GetSkinsConfigDataFromCelebration(Data::CelebrationType celebration) const;
    std::string GetSkinCuteName(int id) const;
    static bool IsTorvekSkin(int id) { return id < LunsaStartingSkinID; }
    static int TorvekToLunsaSkinID(int id);
    static Color GetRarityColor(Data::SkinRarity rarity);
    static std::string GetRarityString(Data::SkinRarity rarity);

    // ---- owning ----
    Data::Skins::SkinsUserData& SkinsData() const;
    const Inventory& Skins() const { return SkinsData().Inventory; }
    Skin GetSkinDataFromID(int id) const;  // an empty record for one that he lacks
    void UpdateSkin(const Skin& skin);
    void UpdateSkins(Inventory skins);
    int GetSkinCost(int id) const { return GetSkinCost(GetSkinConfigFromID(id)); }
    int GetSkinCost(const Definition& skin) const;  // Rez for the copies that are missing
    bool IsCurrentShopSkin(int id) const;
    void UnlockSkin(int id, Answer<const UnlockSkinResponse&> onSuccess, FailureAnswer onFailure);

    // ---- wearing ----
    int DefaultTorvekSkinID() const;
    int DefaultLunsaSkinID() const;
    Definition CurrentTorvekSkinConfig() const { return GetSkinConfigFromID(SkinsData().TorvekCurrentSkin); }
    Definition CurrentLunsaSkinConfig() const { return GetSkinConfigFromID(SkinsData().LunsaCurrentSkin); }
    int CurrentTorvekSkinID() const;
    int CurrentLunsaSkinID() const;
    void SetSkin(int id, Answer<const Backend::Request::Response&> onSuccess, FailureAnswer onFailure);
    // Of an owned one other than the one worn, if there is one.
    std::string GetRandomTorvekSkinName(const std::string& worn) const;
    std::string GetRandomLunsaSkinName(const std::string& worn) const;

private:
    void OnStartLevel();

    bool _isInitialized = false;
};
