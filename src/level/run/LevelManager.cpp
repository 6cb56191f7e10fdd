/*
 * Loads and replaces the list of levels, answers look-ups in it, and ends a run once its mode is
 * over. The list comes from the local cache if there is one, otherwise from the built-in file; a
 * reply of the backend later replaces it, informs the listeners and renews the cache. ReadLevels
 * checks the JSON of all three sources. IsInitialized waits for two flags: UpdateDatabases sets
 * one, and handling a backend reply sets the other.
 */
#include "level/run/LevelManager.h"

#include <algorithm>

#include "backend/cache/LocalDataPersistor.h"
#include "backend/request/LevelRequests.h"
#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "level/patterns/PatternDatabase.h"
#include "level/run/Level.h"
#include "metagame/Meta.h"
#include "presentation/localization/TextEditing.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/RunUi.h"

ENUMERATION(LevelManager::PlayModes, Normal, Event, Challenge, ReplayEvent, ReplayChallenge, ReplayAnalytical)
ENUMERATION(LevelManager::FinishReasons, Quit, Restart, Other)
COMPONENT(LevelManager, Component, (CurrentLevel, OptionalReference), PlayMode, InPlay, IsGameLoading)

namespace {
const std::string LevelCache = "levels.json";

// A level that cannot be read is left out. Throws when none is left.
LevelList ReadLevels(const JsonTree& tree) {
    if (!tree.is_array()) throw JsonError("this is no list of levels");
    LevelList levels;
    for (const JsonTree& entry : tree) {
        // Errors are caught for each entry, so a bad level costs only itself: of three entries
        // with one unknown theme, two remain.
        try {
            auto level = Json::FromTree<std::shared_ptr<LevelData>>(entry);
            if (!level) throw JsonError("it is empty");
            // The theme is a plain number after reading and may lie outside the enumeration. As a
            // size_t, a negative one would become huge and be refused too.
            if (size_t(level->Theme) >= ThemeManager::ThemeCount) throw JsonError("its theme is unknown");
            levels.push_back(level);
        } catch (const JsonError& error) {
            Log::Error("The level {:?} is left out: {}", Json::Text(entry, "Name"), error.what());
        }
    }
    if (levels.empty()) throw JsonError("the list has no level");
    return levels;
}
}  // namespace

void LevelManager::OnWake() {
    Singleton::OnWake();
    Application::SetFrameRate(60);
}

void LevelManager::OnFrame() {
    const BaseMode* mode = GameModeManager::ModeOfRun();
    // InPlay is tested because the level stays up behind the results, where its mode may still say
    // that it is over.
    if (InPlay && mode && mode->IsOver() && !RunUi::Current().WillTutorialRestart()) EndGame(FinishReasons::Other);
}

bool LevelManager::HasMutator(Data::Event::Mutators mutator) {
    LevelManager* manager = Instance();
    // Outside an event there are no mutators, so the answer is false, as it is without a manager.
    if (!manager || !manager->CurrentEventData) return false;
    const auto& mutators = manager->CurrentEventData->Mutators;
    return std::ranges::find(mutators, mutator) != mutators.end();
}

// ---- the list of levels ----

void LevelManager::Init() {
    UpdateDatabases();
    auto& onNewHighScore = BackendClient::Current().OnNewHighScore;
    onNewHighScore.RemoveAll(this);  // a loading that is tried again comes here again
    onNewHighScore.Add(this, [](const std::string& board, const JsonTree&, int64_t rank) {
        if (board != Backend::LevelBoards) RunUi::Current().SetNewBestRank(rank);
    });
}

void LevelManager::UpdateDatabases() {
    PatternDatabase::Instance()->Initialize();
    // A list that is already there stays, so a repeated Init does not put cached levels over those
    // of the backend.
    if (_levelDatabase.empty()) LoadLevels();
    _patternsLoaded = true;
}

const LevelList& LevelManager::AllLevels() {
    // Loads on demand, so the levels can be asked for before Init. If loading fails, the list
    // stays empty and the next call tries again.
    if (_levelDatabase.empty()) LoadLevels();
    return _levelDatabase;
}

std::shared_ptr<LevelData> LevelManager::FindLevel(std::string_view id) {
    for (const auto& level : AllLevels())
        if (level->GUID == id) return level;
    return nullptr;
}

std::string LevelManager::TitleOf(std::string_view id) {
    const std::shared_ptr<LevelData> level = FindLevel(id);
    if (!level) return {};
    std::string key = "Level_" + level->Name;
    // Translation keys have no spaces: a level named "Ice Cave 2" is looked up as
    // "Level_IceCave2".
    ReplaceAll(key, " ", "");
    return Meta::Translate(key);
}

void LevelManager::LoadLevels() {
    if (LocalDataPersistor::Has(LevelCache))
        LoadLevelsDatabase();
    else
        LoadDefaultLevelsDatabase();
}

void LevelManager::LoadLevelsDatabase() {
    try {
        // ReadLevels throws before the assignment, so a broken cache leaves the list as it was and
        // the built-in levels take over.
        _levelDatabase = ReadLevels(Json::Parse(LocalDataPersistor::LoadLocal(LevelCache), LevelCache));
    } catch (const std::exception&) {
        Log::Warning("Error loading level from cache. Loading default..");
        LoadDefaultLevelsDatabase();
    }
}

void LevelManager::LoadDefaultLevelsDatabase() {
    try {
        _levelDatabase = ReadLevels(Json::Parse(Resources::ReadFile("Levels.json"), "Levels.json"));
    } catch (const std::exception& error) {
        // There is nothing further to fall back on. AllLevels may come here again and again with
        // an empty list, hence the message is logged once.
        Log::ErrorOnce("The built-in levels cannot be read: {}", error.what());
    }
}

void LevelManager::UpdateLevelsFromServerResponse(LevelList levels) {
    _levelDatabase = std::move(levels);
    // Walks a copy, because LevelsUpdated may register or unregister listeners, which would upset
    // a loop over _listeners itself. A listener that no longer exists is skipped.
    for (ILevelManagerListener* listener : std::vector(_listeners))
        if (listener) listener->LevelsUpdated();
    // LoadLevels prefers this cache to the built-in file, so the next start begins with these
    // levels.
    LocalDataPersistor::SaveLocal(Json::Serialize(_levelDatabase), LevelCache);
    _levelsLoaded = true;
}

void LevelManager::UpdateLevelsFromServerResponse(const JsonTree& levels) {
    try {
        // The reply is read in full before the list is touched; an unreadable one changes nothing
        // and reaches no listener.
        UpdateLevelsFromServerResponse(ReadLevels(levels));
    } catch (const JsonError& error) {
        Log::Error("The backend's levels cannot be read, so the local ones stay: {}", error.what());
        // Set on failure too: the local levels will do, and without the flag IsInitialized would
        // stay false after a bad reply.
        _levelsLoaded = true;
    }
}

std::shared_ptr<IRoutine> LevelManager::UpdateLevelsFromServer() {
    using Backend::Request::Level::GetLevelsResponse;
    return Backend::Request::Level::GetLevels().Run(
        this, [this](const GetLevelsResponse& reply) { UpdateLevelsFromServerResponse(reply.LevelsData); },
        [] { Log::Error("Error fetching levels from server."); });
}

void LevelManager::RegisterListener(ILevelManagerListener* listener) { _listeners.push_back(listener); }
void LevelManager::UnregisterListener(ILevelManagerListener* listener) { std::erase(_listeners, Ref(listener)); }

std::shared_ptr<PatternData> LevelManager::LoadPatternDataFromResources(const std::string& path) {
    return PatternLoader::Read(path);
}
