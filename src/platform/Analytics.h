#pragma once
#include <cstdint>
#include <memory>
#include <string>

class BaseMode;
namespace Data::Challenge {
struct Entry;
}
namespace Data::Equipment {
enum class StatCategory;
}
namespace Data::LootBox {
struct LootBoxData;
struct LootBoxOpenedData;
}  // namespace Data::LootBox
namespace Data::Tutorial {
enum class TutorialSection : int64_t;
}

// The door through which every floor tells analytics what happens. The events are put together in
// startup/analytics; in a scene without its dispatcher nothing is told. The wallet, experience, level-ups and the
// account need no call: their notices say it.
namespace GameAnalytics {

// ---- runs: level, event and equipment are those of the present one ----
// Noted when a run ends: by the time the backend says what it has earned, its level may be gone.
struct RunFacts;
std::shared_ptr<const RunFacts> NoteRun(const BaseMode* currentMode);  // none: no run, or nobody listens

enum class Finish { Quit, Restart, Other };  // Other: the mode was over
void LevelPlayed(const RunFacts* run, Finish state, bool success, float xpEarned);
void VaziDeath(const BaseMode* currentMode);

// ---- boxes, items and the shop, once the backend has confirmed it ----
void LootboxUnlockStart(const Data::LootBox::LootBoxData& lootbox);
void LootboxUnlockEnd(const Data::LootBox::LootBoxOpenedData& lootbox);
void SkinUnlocked(int skinId, bool isTorvekSkin, int rezSpent);
void EquipmentUpgraded(int equipmentId, Data::Equipment::StatCategory category, float newLevel, int ruvizazCost);
void BuyInShop(const std::string& type, int ruvizazCost, int rezCost, const std::string& itemId, int amount);

// ---- challenges ----
void ChallengeSent(const Data::Challenge::Entry& challenge);
void ChallengeAcceptOrReject(const Data::Challenge::Entry& challenge);  // with its state after the answer
void ChallengeCompleted(const Data::Challenge::Entry& challenge);

// ---- tutorials: nothing is told of a section that is completed ----
void GameplayTutorialStart();
void GameplayTutorialEnd();
void TutorialStarted(Data::Tutorial::TutorialSection section);
void TutorialStep(Data::Tutorial::TutorialSection section, const std::string& stepName);
// The ball has passed a marked spot of the present level; "End_Pattern" for the exit of a pattern.
void TutorialPattern(const std::string& triggerName);

// ---- the menu ----
void RateThisAppShown();
void RateThisAppAccepted();

}  // namespace GameAnalytics
