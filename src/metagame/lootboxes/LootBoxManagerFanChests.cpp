// A fan chest fills with the fans that runs topple. Some time after it was opened comes the next.
#include "backend/request/LootBoxRequests.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/rules/LootBoxRules.h"
#include "platform/Analytics.h"

// Called every frame without an ad, and by callers with one. True means only that a request went
// out. An ad skips the retry timer and the server's wait, but a fan chest still in the table
// blocks both ways.
bool LootBoxManager::TryGenerateFanChest(bool fromAd, Answer<const LootBoxGenerateFanChestResponse&> onSuccess,
                                         FailureAnswer onFailure) {
    if (!_hasFetchedLootBoxOnce || !_fanChests.empty() || !IsFeatureActive()) return false;
    bool isWaiting = !fromAd && _retryGenerateFanChestTimer > 0;
    if (isWaiting || !UserManager::BackendIsAvailable()) {
        _retryGenerateFanChestTimer -= Time::RealDelta();
        return false;
    }
    // The timer is left untouched here, so the wait is checked afresh on each frame until it is
    // over.
    if (!fromAd && MillisecondsToNextFanChest() > 0) return false;

    // Held until the reply; TakeFanChests then zeroes it, and from there on the filled table is
    // what stops further requests.
    _retryGenerateFanChestTimer = Meta::Held;
    auto take = [this](const LootBoxGenerateFanChestResponse& response) {
        TakeFanChests(response);
        Meta::SavePlayer();
    };
    auto retry = [this] { _retryGenerateFanChestTimer = RetryFanChestTimer; };
    Backend::Request::LootBox::GenerateFanChest(fromAd).Match(this, take, retry).Match(onSuccess, onFailure).Run();
    return true;
}

bool LootBoxManager::OpenFanChest(const FanChest& data, Answer<const OpenFanChestResponse&> onSuccess,
                                  FailureAnswer onFailure) {
    // The ID is looked up again because progress is counted on the stored record, and the caller's
    // may be out of date. With a total of 100, progress 99 is refused and 100 opens.
    const FanChest* stored = data ? _fanChests.Find(data->ID) : nullptr;
    if (!stored || Config().FanChestTotal > float((*stored)->Progress)) return false;
    auto open = [this](const OpenFanChestResponse& response) {
        TakeFanChests(response);
        Meta::Count(Data::Statistic::Stat::FanChest);
        UpdateGiveDrop(response.DropData);
        if (response.OpenData) GameAnalytics::LootboxUnlockEnd(*response.OpenData);
    };
    Backend::Request::LootBox::OpenFanChest(data->ID).Match(this, open).Match(onSuccess, onFailure).Run();
    return true;
}

void LootBoxManager::TakeFanChests(const LootBoxGenerateFanChestResponse& response) {
    // Each reply replaces the table as a whole, so an opened chest goes by being absent from it.
    // Null entries are skipped, which lets CheckMissionResults add fans without testing.
    _fanChests.clear();
    for (const auto& [id, chest] : response.FanChests)
        if (chest) _fanChests[id] = chest;
    LastAdFanChestAvailableTime = TimeHelper::FromMilliseconds(double(response.LastAdFanChestAvailableTime));
    LastFanChestAvailableTime = TimeHelper::FromMilliseconds(double(response.LastFanChestAvailableTime));
    ResetGenerateFanChestTimer();
}

double LootBoxManager::MillisecondsToNextFanChest() {
    int64_t elapsedTicks = TimeHelper::ServerTimeUpdated() - Instance()->LastFanChestAvailableTime;
    // With a reload time of 60000 ms and 45000 ms gone, 15000 are left; once the time is over the
    // result turns negative.
    return Config().FanChestReloadTimeMS - double(elapsedTicks) / DateTime::TicksPerMillisecond;
}

// The wait goes by the server's clock, so that it also ends while the game sleeps.
void LootBoxManager::ResetGenerateFanChestTimer() { _retryGenerateFanChestTimer = 0; }

int LootBoxManager::TimeReloadRemaining() {
    // Clamped while still a double, since converting a value beyond the range of int is undefined.
    // An overdue chest gives 0.
    return int(std::clamp<double>(MillisecondsToNextFanChest(), 0, std::numeric_limits<int>::max()));
}

Data::LootBoxRarity LootBoxManager::CurrentFanChestRarity() const {
    return Rules::FanChestRarity(Config(), UserServer().Level);
}
