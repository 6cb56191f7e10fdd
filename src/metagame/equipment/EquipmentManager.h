/*
 * Declares the one place that screens ask about owned and worn items, their upgrades and their
 * looks. Questions are answered at once from the lists and the configuration, while changes that
 * need the backend return whether a request was sent and report the outcome through the answers
 * passed in. Init has to come first: it fills the lists, and OnFrame does nothing until then. The
 * sprite and colour lists are indexed by the number of the rarity or stat, so their order must
 * follow those enumerations.
 */
#pragma once
#include <span>

#include "backend/records/GameConfiguration.h"
#include "metagame/Manager.h"
#include "metagame/equipment/Equipment.h"

namespace Backend::Request::Equipment {
// Declared without their contents, since this header only refers to them; code that reads a reply
// needs the request header.
struct EquipmentResponse;
struct EquippedStateResponse;
struct UpgradeEquipmentResponse;
}  // namespace Backend::Request::Equipment

// The items that the player owns and wears, and what they make of the ball's values.
class EquipmentManager : public Singleton<EquipmentManager>, public IManager {
public:
    using Item = std::shared_ptr<Equipment>;
    using Stats = Data::Equipment::Stats;
    using StatCategory = Data::Equipment::StatCategory;
    using EquippedStateResponse = Backend::Request::Equipment::EquippedStateResponse;
    using EquipmentResponse = Backend::Request::Equipment::EquipmentResponse;
    using UpgradeEquipmentResponse = Backend::Request::Equipment::UpgradeEquipmentResponse;

    // How a stat is shown.
    struct StatInfo {
        std::shared_ptr<Sprite> SkillSprite, ColorSprite;  // large and small
        std::shared_ptr<Sprite> ModifierSprite;
        // Also the colour given for a stat that has no entry.
        Color StatColor = White;
        // A text key; GetStatDescription translates it on each call.
        std::string StatDescriptionId;
        StatCategory Category{};  // on whose panel of the profile; Substat: on neither
        int OrderPriority = 0;
    };

    // Can be shorter than EquipmentsData(), which also keeps records that this game has no
    // definition for.
    std::vector<Item> AllEquipment;      // each stays the same object while he owns it
    // Holds the same objects, not copies, so a change to an item shows in both lists.
    std::vector<Item> CurrentEquipment;  // those of them that are worn

    // By rarity.
    std::vector<std::shared_ptr<Sprite>> TorvekEquipmentSprites, LunsaEquipmentSprites;
    std::vector<std::shared_ptr<Sprite>> TorvekSelectedSprite, LunsaSelectedSprite;
    std::vector<std::shared_ptr<Sprite>> TorvekOutlineSprite, LunsaOutlineSprite;
    std::vector<Color> RarityColors;
    std::vector<std::shared_ptr<Sprite>> RandomEquipmentRaritySprites;
    std::shared_ptr<Sprite> RandomEquipmentSprite;
    std::vector<StatInfo> StatUIConfigs;  // by stat

    // Equipping, unequipping, upgrading and marking as seen do not raise it; whoever asks for
    // those learns of them through the answer.
    Notice<> OnEquipmentChanged;  // the lists were built anew, or an item has come

    void Init() override;
    bool IsInitialized() const override { return _isInitialized; }
    static const Data::GameConfiguration::EquipmentConfig& Config();
    static const Data::GameConfiguration::EquipmentUpgradeConfig& UpgradeConfig() { return Config().UpgradeConfig; }
    // Keyed by the item's id; entries may be null, so test them before use.
    static Data::OrderedMap<int, Equipment::Record>& EquipmentsData();

    // ---- owning ----
    void UpdateEquipment();
    void AddNewEquipment(const Equipment::Record& record);
    // Null if the player does not own the item or the game does not know it.
    Item GetEquipmentByID(int id) const;
    bool HasNewEquipment(StatCategory category) const;
    // The item must not be null, as with Equip, Unequip and UpgradeEquipment.
    void SetEquipmentSeen(const Item& item, Answer<const EquipmentResponse&> onSuccess);
    static StatCategory GetStatCategory(const Data::Equipment::EquipmentData& record);
    static bool IsTorvekEquipment(int id);
    static int TierLevelUnlock(Data::Equipment::Tier tier);

    // ---- wearing ----
    bool Equip(const Item& item, Answer<const EquippedStateResponse&> onSuccess, FailureAnswer onFailure);
    // Returns false, without calling either answer, if the player has no record of the item.
    bool Unequip(const Item& item, Answer<const EquipmentResponse&> onSuccess, FailureAnswer onFailure);
    Item GetEquipped(StatCategory category) const;
    Item GetTorvekEquipped() const { return GetEquipped(StatCategory::Stat); }
    Item GetLunsaEquipped() const { return GetEquipped(StatCategory::Powerup); }
    Data::Equipment::EquipmentLoadout CreateLoadout() const;
    // Sets the run's starting and current values.
    void ApplyEquipments() const { ApplyEquipments(CurrentEquipment); }
    // Takes any set of items, worn or not, so the effect of a choice can be set without equipping
    // it.
    void ApplyEquipments(std::span<const Item> items) const;
    void ApplyEquipments(std::span<const Data::Equipment::EquipmentData> records) const;

    // ---- upgrading ----
    bool UpgradeEquipment(const Item& item, Answer<const UpgradeEquipmentResponse&> onSuccess, FailureAnswer onFailure);
    int EquipmentUpgradeDuplicateCost(const Equipment& item) const;
    int EquipmentUpgradeRuvizazCost(const Equipment& item) const;
    bool HasEquipmentDuplicateCost(const Equipment& item) const;
    // Tests copies, price and balance but not the level cap; compare with MaxLevel() as well.
    bool IsUpgradeable(const Equipment& item) const;
    // Accepts null and answers false, for a slot that may be empty.
    bool CanUpgradeEquipment(const Item& item) const { return item && IsUpgradeable(*item); }
    // Without a category it looks through all items.
    Item GetReadyToUpgradeEquipment(std::optional<StatCategory> category = {}) const;
    bool HasUpgradedAnItem() const;

    // ---- upgrades that he has not looked at ----
    bool HasUnseenStatUpgrade() const { return _hasUnseenStatUpgrade; }
    // As of the last scan in OnFrame, so after a change it reads false until the next scan.
    bool HasUnseenPowerupUpgrade() const { return _hasUnseenPowerupUpgrade; }
    bool IsUnseenUpgrade(const Equipment& item) const;
    // Stores the item's present level, so a later level makes its upgrade count as unseen again.
    void SetUpgradeSeen(const Equipment& item);
    bool RefreshUpgradeCheck() const { return _refreshUpgradeCheck; }
    void SetRefreshUpgradeCheck(bool refresh);
    void TrueReset();

    // ---- looks; what the lists lack is no sprite, or white ----
    std::shared_ptr<Sprite> GetRarityEquipmentSprite(const Equipment& item) const;
    std::shared_ptr<Sprite> GetRaritySelectedSprite(const Equipment& item) const;
    std::shared_ptr<Sprite> GetRarityOutlineSprite(const Equipment& item) const;
    Color GetRarityColor(Data::Equipment::RarityType rarity) const;
    std::shared_ptr<Sprite> GetStatSprite(Stats stat, bool isLarge) const;
    std::shared_ptr<Sprite> GetStatModifierIcon(Stats stat) const { return InfoOf(stat).ModifierSprite; }
    Color GetStatColor(Stats stat) const { return InfoOf(stat).StatColor; }
    std::string GetStatDescription(Stats stat) const;
    int GetStatOrder(Stats stat) const { return InfoOf(stat).OrderPriority; }
    static std::string GetCategoryName(StatCategory category);

    void OnFrame() override;

private:
    // Never fails; a stat beyond the list gets an entry with default values.
    const StatInfo& InfoOf(Stats stat) const;
    // Replaces the record in the player's data and in the item, but does not save; the callers do
    // that once their changes are complete.
    Item Store(const Equipment::Record& record);
    void EquipLocally(const Equipment::Record& record);
    void UnequipLocally(const Equipment::Record& record);
    void ApplyUpgrade(const UpgradeEquipmentResponse& response, int ruvizazCost);

    // Starts lowered; the first UpdateEquipment raises it through the listener that Init adds.
    bool _refreshUpgradeCheck = false;
    // The balance at the last scan; a different one now sets off another.
    int _ruvizazLastRefresh = 0;
    // Keeps the listeners from being added twice and OnFrame from scanning too early.
    bool _isInitialized = false;
    bool _hasUnseenStatUpgrade = false, _hasUnseenPowerupUpgrade = false;
};
