// Every event that the game tells analytics, with its parameters in their order.
#include "startup/analytics/GameAnalytics.h"

#include <fmt/ranges.h>

#include "backend/user/UserManager.h"
#include "engine/core/Application.h"
#include "level/patterns/Pattern.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "simulation/run/GameModeManager.h"
#include "startup/analytics/AnalyticsDispatcher.h"
#include "tutorial/TutorialManager.h"

using Data::Equipment::StatCategory;
using Data::Statistic::Stat;
using Data::Tutorial::TutorialSection;

namespace GameAnalytics {

// What a report needs to know of a run, gathered by NoteRun so that it can be sent later. The
// shared pointers keep the level, result and event alive until then. The result is shared with the
// mode, so later changes to it show up in the report, while the pattern name and the worn items
// stay as they were when noted.
struct RunFacts {
    std::shared_ptr<const LevelData> Level;
    std::shared_ptr<const GameResult> Result;  // the backend's reply completes it
    LevelManager::PlayModes PlayMode{};
    std::shared_ptr<const Data::Event::EventData> Event;  // or none
    int Seed = 0;
    std::optional<std::string> PatternName;  // where the ball was
    std::string BallItem, RiderItem;
};

namespace {

// One event, which is sent at the end of its life: `Report("Skin", "Unlock").Add("Rez", 20);`
class Report {
public:
    // Begins the event in the one shared dispatcher, so two Reports must not be alive together:
    // the second would replace the name and clear the parameters of the first.
    Report(std::string_view category, std::string_view action) {
        if (_dispatcher) _dispatcher->BeginEvent(category, action);
    }
    // A temporary Report is sent at the end of its statement, a named one at the closing brace of
    // its block. Helpers can therefore go on adding to a named one until then.
    ~Report() {
        if (_dispatcher) _dispatcher->EndEvent();
    }
    // A copy would send the same event again from its own destructor.
    Report(const Report&) = delete;

    template <class T>
    Report& Add(const std::string& name, const T& value) {
        if (!_dispatcher) return *this;
        // Enums travel by name. String literals end up in the std::string overload, because the
        // template one accepts arithmetic types only.
        if constexpr (std::is_enum_v<T>)
            _dispatcher->AddParameter(name, NameOf(value));
        else
            _dispatcher->AddParameter(name, value);
        return *this;
    }

private:
    // Looked up once per Report. Without a dispatcher the whole chain does nothing, though the
    // arguments given to Add are still evaluated.
    Analytics* _dispatcher = Analytics::Instance();
};

void SendEvent(std::string_view category, std::string_view action) {
    if (Analytics::Instance()) Analytics::Instance()->SendEvent(category, action);
}

// For what has to look something up first: scenes without analytics may lack the rest too.
bool IsAnybodyListening() { return Analytics::Instance() && UserManager::Instance(); }

// Follows the user manager and its user without a check, so both must exist before this is called.
const Data::User::Server& Player() { return *UserManager::Instance()->User->Server; }
// Packs two numbers into one: paragon level 2 with level 35 gives 2035. They can be told apart as
// long as Level stays below 1000.
int PlayerLevelValue() { return Player().ParagonLevel * 1000 + Player().Level; }
const char* CharacterName(bool isBall) { return isBall ? "Torvek" : "Lunsa"; }

// In the default rounding mode 2.5 gives 2 and 3.5 gives 4.
int Rounded(double value) { return int(std::nearbyint(value)); }  // halves to even
int DisplayDistance(double distance) { return Rounded(GameResult::DistanceFormula(distance)); }

// The caller names the enum, since the lists may hold plain integers. An empty list gives an empty
// string, which the dispatcher leaves out of an event but passes on as a user property.
template <class E, class List>
std::string JoinedNames(const List& values) {
    std::vector<std::string> names;
    for (auto value : values) names.push_back(NameOf(E(value)));
    return fmt::format("{}", fmt::join(names, ", "));
}

// ---- the present run ----

const LevelData* CurrentLevel() {
    // Null also when analytics or the user manager is absent, so callers need just this one test
    // before they read the player or the level.
    return IsAnybodyListening() && Level::Instance() ? Level::Instance()->LevelData.get() : nullptr;
}

// Needs a Level instance: call it only after CurrentLevel() has returned something. A level
// without a generator has no pattern.
const Pattern* CurrentPattern() {
    const LevelPatternGenerator* generator = Level::Instance()->PatternGenerator;
    return generator ? generator->Current() : nullptr;
}

// The lesson that the level teaches, or 0.
TutorialSection SectionOf(const LevelData& level) {
    const TutorialManager* tutorials = TutorialManager::Instance();
    return tutorials ? tutorials->GameTutorial.SectionOf(level.GUID) : TutorialSection{};
}
bool IsCompletedTutorial(const LevelData& level) {
    // The theme is tested first, so levels of other themes never count as completed tutorials, and
    // no section is looked up for them.
    return level.Theme == ThemeManager::ThemeType::Tutorial && TutorialBase::IsDone(SectionOf(level));
}

// An empty slot is reported as the word "None", because an empty text would be dropped from the
// event.
std::string WornItem(StatCategory category) {
    const EquipmentManager* inventory = EquipmentManager::Instance();
    const EquipmentManager::Item item = inventory ? inventory->GetEquipped(category) : nullptr;
    return item ? std::to_string(item->Id()) : "None";
}

void AddGameplayLevelParams(Report& report, const RunFacts& run) {
    const LevelData& level = *run.Level;
    const GameResult& result = *run.Result;
    // Event data alone is not enough; the play mode must be Event as well. Otherwise GameMode
    // comes from the level itself.
    bool isEvent = run.Event && run.PlayMode == LevelManager::PlayModes::Event;
    bool isChallenge = run.PlayMode == LevelManager::PlayModes::Challenge;

    report.Add("Name", level.Name)
        .Add("World", level.Theme)
        .Add("GameMode", isEvent ? run.Event->Mode : level.Mode)
        .Add("EventType", isChallenge ? "FriendChallenge"
                          : isEvent   ? NameOf(run.Event->Type)
                                      : "Regular")
        .Add("Seed", run.Seed)
        .Add("Checkpoints", result.CheckpointsReachedCount)
        .Add("Fans", int(result.Stats.ValueOr(int(Stat::FansHit), 0)))
        .Add("Distance", DisplayDistance(result.Distance))
        .Add("Time", Rounded(result.GameTime));
    // Difficulty and PatternId go together: a run noted without a current pattern sends neither.
    if (run.PatternName) report.Add("Difficulty", result.Difficulty).Add("PatternId", *run.PatternName);
    report.Add("Mutators", run.Event ? JoinedNames<Data::Event::Mutators>(run.Event->Mutators) : "None")
        .Add("EquipmentTorvek", run.BallItem)
        .Add("EquipmentLunsa", run.RiderItem);
}

// Uses the same formula and rounding as the run's own Distance, so the two numbers can be
// compared. 0 stands for no chest.
int DistanceOfFirstChest(const LevelData& level) {
    const LootBoxManager* chests = LootBoxManager::Instance();
    const LootBoxManager::Mission mission = chests ? chests->CurrentLevelLootBox(level.GUID) : nullptr;
    return mission ? DisplayDistance(chests->LootBoxDistance(*mission)) : 0;
}

void AddLootboxData(Report& report, const LevelData& level, const GameResult& result) {
    const auto& collected = result.LootBoxCollected;
    // Only the first chest collected is named, however many the run brought.
    report.Add("Lootbox", DistanceOfFirstChest(level))
        .Add("LootboxCollected", collected.empty() ? "None" : NameOf(collected.front()->Rarity));
}

const char* FinishState(Finish state, bool success) {
    // Success matters only for Other: Other with true gives "Success" and with false "Death",
    // while a run that was quit reports "Quit" either way.
    if (state == Finish::Other) return success ? "Success" : "Death";
    return state == Finish::Quit ? "Quit" : "Restart";
}

// Takes a temporary Report and hands it back, so the caller can add more in the same statement.
// The event leaves when that statement ends, so the returned reference must not be kept any
// longer.
Report& AddChallengeParams(Report&& report, const Data::Challenge::Entry& challenge) {
    // If the level is not found, the event still goes out, with only the seed and the challenge's
    // id.
    if (auto level = LevelManager::Instance() ? LevelManager::Instance()->FindLevel(challenge.LevelGUID) : nullptr)
        report.Add("World", level->Theme).Add("GameMode", level->Mode).Add("Name", level->Name);
    return report.Add("Seed", challenge.Seed).Add("ChallengeId", challenge.ChallengeID);
}

const char* ShortNameOf(CurrencyType currency) {
    // Indexed by the enum's value, so the order here must follow CurrencyType, and a new currency
    // needs a name at its own place.
    constexpr const char* Names[] = {"Rez", "Ruvizaz", "DTicket", "WTicket"};
    return Names[size_t(currency)];
}

}  // namespace

// ---- the service ----

bool IsInitialized() { return Analytics::Instance() && Analytics::Instance()->IsInitialized(); }

void EnableAnalyticsCollection(bool enable) {
    // The switch is set before the event is sent, so on acceptance collection is already on when
    // the Consent event reaches the providers. On refusal it is already off, and the service
    // decides what becomes of the event.
    if (Analytics::Instance()) Analytics::Instance()->EnableDataCollection(enable);
    Report("Consent", "Analytics").Add("Type", enable);
}

void LoadingStep(const std::string& step) { Report("Loading", "Step").Add("Name", step); }

void LoadingStepError(const std::string& step, const std::string& error, const std::string& message) {
    Report("Loading", "Error").Add("Name", step).Add("Type", error).Add("Message", message);
}

// ---- runs ----

std::shared_ptr<const RunFacts> NoteRun(const BaseMode* currentMode) {
    // Null means that there is nothing to report. LevelPlayed accepts it, so a caller can pass the
    // result on untested.
    if (!CurrentLevel() || !currentMode) return nullptr;
    const LevelManager& runs = *LevelManager::Instance();
    const Pattern* pattern = CurrentPattern();
    return std::make_shared<RunFacts>(RunFacts{
        .Level = Level::Instance()->LevelData,
        .Result = currentMode->Result,
        .PlayMode = runs.PlayMode,
        .Event = runs.CurrentEventData,
        .Seed = currentMode->Seed,
        .PatternName = pattern ? std::optional(pattern->Data->Name) : std::nullopt,
        .BallItem = WornItem(StatCategory::Stat),
        .RiderItem = WornItem(StatCategory::Powerup),
    });
}

void LevelPlayed(const RunFacts* run, Finish state, bool success, float xpEarned) {
    // Whether the tutorial is done is asked now and not when the run was noted. The first
    // completion is reported only if this call comes before its section is marked as done.
    if (!run || IsCompletedTutorial(*run->Level)) return;
    const GameResult& result = *run->Result;
    Report report("Level", "Played");
    AddGameplayLevelParams(report, *run);
    AddLootboxData(report, *run->Level, result);
    report.Add("Ruvizaz", Rounded(result.RuvizazCollected))
        .Add("Powerups", result.PowerupsCollected)
        .Add("Score", Rounded(result.Score))
        .Add("Status", FinishState(state, success))
        .Add("XpGain", Rounded(xpEarned));
}

// Notes the run and reports it at once, so pattern and equipment are those at the moment of the
// call. Unlike LevelPlayed, it does not pass over completed tutorials.
void VaziDeath(const BaseMode* currentMode) {
    std::shared_ptr<const RunFacts> run = NoteRun(currentMode);
    if (!run) return;
    Report report("Vazi", "Death");
    AddGameplayLevelParams(report, *run);
}

// ---- tutorials ----

void GameplayTutorialStart() {
    // Goes out only while the player's count of started games is 0, so it has to be called before
    // that count rises.
    if (!IsAnybodyListening() || Player().Stats.AllStats.ValueOr(int(Stat::GameStarted), 0) > 0) return;
    Report("Tutorial", "GameplayStart").Add("Type", "Tutorial");
}

void GameplayTutorialEnd() {
    // Has to be called before Game3 is marked as done; after that it stays silent.
    if (!IsAnybodyListening() || TutorialBase::IsDone(TutorialSection::Game3)) return;
    Report("Tutorial", "GameplayEnd").Add("Type", "Tutorial");
}

void TutorialStarted(TutorialSection section) {
    const LevelData* level = CurrentLevel();
    // The event carries the level's name, so without a current level nothing is sent. TutorialStep
    // below needs no level.
    if (level && !TutorialBase::IsDone(section)) Report("Tutorial", "LevelStart").Add("Name", level->Name);
}

void TutorialStep(TutorialSection section, const std::string& stepName) {
    if (IsAnybodyListening() && !TutorialBase::IsDone(section)) Report("Tutorial", "Step").Add("Name", stepName);
}

void TutorialPattern(const std::string& triggerName) {
    const LevelData* level = CurrentLevel();
    const GameResult* result = GameModeManager::CurrentResult();
    // The level is tested first because SectionOf and CurrentPattern rely on it. A missing pattern
    // gives an empty PatternId, which the dispatcher leaves out.
    if (!level || !result || TutorialBase::IsDone(SectionOf(*level))) return;
    Report("Tutorial", "Pattern")
        .Add("Name", level->Name)
        .Add("Distance", DisplayDistance(result->Distance))
        .Add("Time", Rounded(result->GameTime))
        .Add("PatternId", CurrentPattern() ? CurrentPattern()->Data->Name : "")
        .Add("TriggerName", triggerName);
}

// ---- progress ----

void XPUpdate(int amount, const std::string& reason) {
    Report("XP", "Debit_Credit").Add("Type", "Earn").Add("Quantity", amount).Add("Reason", reason);
}

void CurrencyUpdate(CurrencyType currency, int delta, CurrencyUpdateReason reason) {
    // The currency takes the category's place, as in "Rez_Debit_Credit". Quantity keeps its sign:
    // a delta of -20 is sent as "Spend" with -20, and a delta of 0 counts as "Earn".
    Report(ShortNameOf(currency), "Debit_Credit")
        .Add("Type", delta < 0 ? "Spend" : "Earn")
        .Add("Quantity", delta)
        .Add("Reason", reason);
    // The event has already been sent here, since its temporary Report ended with the statement
    // above; the balances follow it.
    UpdatePlayerCurrencyBalances();
}

void PlayerLevelUp() { Report("Player", "Level_Up").Add("NewLevel", PlayerLevelValue()); }

void LootboxUnlockStart(const Data::LootBox::LootBoxData& lootbox) {
    Report("Open_Lootbox", "Start").Add("Rarity", lootbox.Rarity);
}

void LootboxUnlockEnd(const Data::LootBox::LootBoxOpenedData& lootbox) {
    Report("Open_Lootbox", "End")
        .Add("Rarity", lootbox.Rarity)
        .Add("TimeStarted", float(lootbox.TimeStarted))
        .Add("TimeRemaining", int(lootbox.TimeRemaining / 1000))
        .Add("Time", int(lootbox.ActualUnlockTime / 1000))
        .Add("Type", lootbox.Origin);
}

void SkinUnlocked(int skinId, bool isTorvekSkin, int rezSpent) {
    Report("Skin", "Unlock").Add("Character", CharacterName(isTorvekSkin)).Add("Name", skinId).Add("Rez", rezSpent);
}

void EquipmentUpgraded(int equipmentId, StatCategory category, float newLevel, int ruvizazCost) {
    Report("Equipment", "Level_Up")
        .Add("Character", CharacterName(category == StatCategory::Stat))
        .Add("Equipment", equipmentId)
        .Add("NewLevel", int(newLevel))
        .Add("Ruvizaz", ruvizazCost);
}

void BuyInShop(const std::string& type, int ruvizazCost, int rezCost, const std::string& itemId, int amount) {
    // The empty action keeps the event's name to "BuyInShop" alone. An empty itemId drops out of
    // the parameters.
    Report("BuyInShop", "")
        .Add("Type", type)
        .Add("Ruvizaz", ruvizazCost)
        .Add("Rez", rezCost)
        .Add("ItemId", itemId)
        .Add("Amount", amount);
}

// ---- challenges ----

void ChallengeSent(const Data::Challenge::Entry& challenge) { AddChallengeParams({"Challenge", "Send"}, challenge); }

void ChallengeAcceptOrReject(const Data::Challenge::Entry& challenge) {
    AddChallengeParams({"Challenge", "Accept_Reject"}, challenge).Add("Status", challenge.State);
}

void ChallengeCompleted(const Data::Challenge::Entry& challenge) {
    if (!IsAnybodyListening()) return;
    const std::string& player = UserManager::Instance()->User->BackendPlayerID;
    // Status tells the outcome from this player's side. If he sent the challenge and is its
    // Winner, it is "WasNotBeaten"; if he received it and won, "Beaten". Any other Winner gives
    // "WasBeaten" or "NotBeaten".
    bool hasWon = challenge.Winner == player;
    const char* asSender = hasWon ? "WasNotBeaten" : "WasBeaten";
    const char* asReceiver = hasWon ? "Beaten" : "NotBeaten";
    AddChallengeParams({"Challenge", "End"}, challenge)
        .Add("Status", challenge.FromID == player ? asSender : asReceiver);
}

// ---- the menu ----

void AdClick(Data::AdBoost::AdContext context) { Report("Ad", "Click_Custom").Add("AdUnit", context); }
void RateThisAppShown() { SendEvent("RateThisAppPopup", "PopupShown"); }
void RateThisAppAccepted() { SendEvent("RateThisAppPopup", "Accepted"); }

// ---- what is known of the player ----

void SetUserId(const std::string& id) {
    if (Analytics::Instance()) Analytics::Instance()->ProvidersSetUserId(id);
}

void SetUserProperty(const std::string& name, const std::string& value) {
    if (Analytics::Instance()) Analytics::Instance()->ProvidersSetUserProperty(name, value);
}

// Meant for the moment of registration, where the dispatcher attaches it: it writes the running
// version as FirstAppVersion and sets FriendCount to 0, so a later call would overwrite both.
void InitializeUserProperties() {
    SetUserLevel();
    SetUserProperty("FirstAppVersion", Application::Version());
    UpdatePlayerCurrencyBalances();
    SetUserProperty("FriendCount", "0");
}

// Reads the player directly, so a signed-in user with server data must be there.
void SetUserLevel() { SetUserProperty("PlayerLevel", std::to_string(PlayerLevelValue())); }

void UpdatePlayerCurrencyBalances() {
    SetUserProperty("RezBalance", std::to_string(Currencies::Rez()));
    SetUserProperty("RuvizazBalance", std::to_string(Currencies::Ruvizaz()));
    SetUserProperty("DTicketBalance", std::to_string(Currencies::DailyTickets()));
    SetUserProperty("WTicketBalance", std::to_string(Currencies::WeeklyTickets()));
}

// Sends the whole list each time, not the difference, so a service that was unlinked disappears
// from the property.
void AddLinkedServices(const std::vector<int>& services) {
    SetUserProperty("LinkedServices", JoinedNames<SocialServices::Services>(services));
}

}  // namespace GameAnalytics
