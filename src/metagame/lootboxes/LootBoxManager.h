#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/records/User.h"
#include "metagame/Manager.h"

namespace Backend::Request {
namespace AdBoost {
struct AdBoostLootBoxResponse;
}
namespace Level {
struct PlayedRun;
}
namespace LootBox {
struct GetLootBoxesResponse;
struct LootBoxGenerateFanChestResponse;
struct OpenFanChestResponse;
struct OpenLootBoxResponse;
struct StartUnlockingLootBoxResponse;
}  // namespace LootBox
}  // namespace Backend::Request

// The player's chests: those on his shelf, those that wait for him in levels (missions), and the one that fans
// fill. It outlives all scenes.
class LootBoxManager : public Singleton<LootBoxManager>, public IManager {
public:
    using Box = Data::Shared<Data::LootBox::LootBoxData>;
    using Mission = Data::Shared<Data::LootBox::LootBoxMissionData>;
    using FanChest = Data::Shared<Data::LootBox::FanChestData>;
    using StartUnlockingLootBoxResponse = Backend::Request::LootBox::StartUnlockingLootBoxResponse;
    using OpenLootBoxResponse = Backend::Request::LootBox::OpenLootBoxResponse;
    using AdBoostLootBoxResponse = Backend::Request::AdBoost::AdBoostLootBoxResponse;
    using LootBoxGenerateFanChestResponse = Backend::Request::LootBox::LootBoxGenerateFanChestResponse;
    using OpenFanChestResponse = Backend::Request::LootBox::OpenFanChestResponse;

    // The last two are named like their celebrations.
    enum class ChestType { Bronze, Silver, Gold, Crystal, Fan, Mystical, Event, Halloween, Christmas };
    // How a chest looks and sounds while it opens.
    struct UIChestData {
        ChestType Type{};
        std::vector<std::shared_ptr<Sprite>> ImageClosed, ImageFront, ImageBack;
        Vector3 GlowMaskPosition{0, 0, 0};
        std::string Sound;
    };

    std::vector<std::shared_ptr<Sprite>> LootBoxSprites;  // in a level, by rarity
    std::vector<UIChestData> ChestsData;

    Notice<> OnUnlockStarted;  // the reminders on the device are out of date

    // On the server's clock.
    DateTime LastAdStartTime;
    DateTime LastAdFanChestAvailableTime;
    DateTime LastFanChestAvailableTime;  // the wait for the next fan chest counts from here

    void Init() override;
    bool IsInitialized() const override;
    bool IsFeatureActive() const;
    static const Data::GameConfiguration::LootBoxConfig& Config();
    Data::User::Server& UserServer() const;
    void ClearLootBoxes();

    // ---- the shelf ----
    const Data::OrderedMap<int, Box>& LootBoxes() const { return _lootBoxes; }  // by slot
    static int TimeRemaining(const Box& data);                                  // milliseconds
    static int RemainingRezCost(const Box& data);
    bool HasCurrentlyOpeningLootBox() const;  // unlocking or ready
    bool IsUnlockingSomeLootBox() const;

    void TryRefreshLootBox();
    bool StartUnlockingLootBox(const Box& data, Answer<const StartUnlockingLootBoxResponse&> onSuccess,
                               FailureAnswer onFailure);
    bool OpenLootBox(const Box& data, bool withRez, Answer<const OpenLootBoxResponse&> onSuccess,
                     FailureAnswer onFailure);
    bool ApplyAdBoostLootBox(Answer<const AdBoostLootBoxResponse&> onSuccess, FailureAnswer onFailure);
    void UpdateGiveDrop(const Data::Shared<Data::LootBox::LootBoxDropData>& dropData);
    static void ConnectionFail(const FailureAnswer& onFailure);  // explains why, if somebody waits; never calls it

    // ---- missions ----
    Data::OrderedMap<std::string, Mission>& LootBoxMission() const;  // by id
    void TryCreateMission();
    float LootBoxDistance(const Data::LootBox::LootBoxMissionData& mission) const;
    std::vector<Mission> CurrentLevelLootBoxes(std::string_view levelGUID = {}) const;  // empty: the level in play
    Mission CurrentLevelLootBox(std::string_view levelGUID) const;
    bool HasMissionsForLevel(std::string_view guid) const { return CurrentLevelLootBox(guid) != nullptr; }

    // ---- chests in a run ----
    std::vector<Mission> LootBoxesAtCurrentDistance() const;
    bool CanSpawnLootBox() const;
    Data::LootBoxRarity CurrentLootBoxRarity() const;  // only while one can be spawned
    Mission LinkMissionToLootBox(Component& lootBox);  // none: this pickup stays hidden
    Component* ClosestLootBox() const;
    void Reset() { _lootBoxSpawned.clear(); }
    // With the distance that the backend has accepted.
    void CheckMissionResults(const std::string& levelGUID, const Backend::Request::Level::PlayedRun& results,
                             const std::vector<Box>& awardedLootBoxes, const std::vector<Mission>& newMissions);

    // ---- fan chests ----
    const Data::OrderedMap<std::string, FanChest>& FanChests() const { return _fanChests; }
    bool TryGenerateFanChest(bool fromAd, Answer<const LootBoxGenerateFanChestResponse&> onSuccess = {},
                             FailureAnswer onFailure = {});
    void ResetGenerateFanChestTimer();
    static int TimeReloadRemaining();  // milliseconds until the next one
    bool OpenFanChest(const FanChest& data, Answer<const OpenFanChestResponse&> onSuccess, FailureAnswer onFailure);
    Data::LootBoxRarity CurrentFanChestRarity() const;

    // ---- looks ----
    std::shared_ptr<Sprite> GetLootBoxSprite(Data::LootBoxRarity rarity) const;
    static std::string LootBoxRarityName(Data::LootBoxRarity rarity);  // a text key
    // That of events where the type has none.
    const UIChestData* FindEventChest(ChestType type) const;
    const UIChestData* FindEventChest(std::string_view typeName) const;

    void OnWake() override;
    void OnFrame() override;

private:
    // Seconds until a failed request goes out again.
    static constexpr float RetryLootBoxTimer = 5, RetryMissionTimer = 5, RetryFanChestTimer = 5;

    void ForgetOtherPlayer();
    void TakeLootBoxes(const Backend::Request::LootBox::GetLootBoxesResponse& response);
    void TakeFanChests(const LootBoxGenerateFanChestResponse& response);
    void StoreMission(const Mission& mission);
    bool WantsMission() const;
    void CountFailedAttempts(const std::string& levelGUID, float distance);
    static double MillisecondsToNextFanChest();

    Data::OrderedMap<int, Box> _lootBoxes;
    Data::OrderedMap<std::string, FanChest> _fanChests;
    float _retryMissionCreateTimer = 0;
    float _retryLootBoxRefreshTimer = 0;
    float _retryGenerateFanChestTimer = 0;
    bool _hasFetchedLootBoxOnce = false;
    std::vector<Ref<Component>> _lootBoxSpawned;  // they die with their patterns
    std::string _playerID;                        // whose the tables are
    bool _hasBeenSetUp = false;
};
