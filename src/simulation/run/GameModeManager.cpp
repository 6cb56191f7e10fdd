/*
 * Builds the mode of a run from a template and keeps modes on a stack. Begin ends the current
 * mode, clears the stack, pushes the new mode, loads its seed and limits, and only then runs Init.
 * PushNewMode instead pauses the mode below until PopLastMode removes the new one.
 */
#include "simulation/run/GameModeManager.h"

#include "backend/user/GameConfigurationManager.h"
#include "simulation/run/GameManager.h"

COMPONENT(GameModeManager, Component, NoneModeTemplate, DistanceModeTemplate, RaceModeTemplate, UseTest, DefaultMode,
          DefaultSeed, DefaultRaceDuration)

using Data::Event::Mode;

void GameModeManager::CountStat(Data::Statistic::Stat stat, int amount) {
    GameResult* result = CurrentResult();
    if (result && !GameManager::Instance()->IsEditing) result->IncrementStat(stat, amount);
}

BaseMode* GameModeManager::CreateMode(Mode mode) {
    switch (mode) {
        case Mode::Survival: return Clone(NoneModeTemplate, &Node());
        case Mode::Timed: return Clone(DistanceModeTemplate, &Node());
        case Mode::Race: return Clone(RaceModeTemplate, &Node());
    }
    return nullptr;
}

// A timed run without a duration would be over in its first frame.
static float UsableDuration(float wanted) {
    constexpr float LastResort = 120;
    float usual = GameConfigurationManager::Instance()->Events.DefaultRaceTotalDuration;
    // With nothing wanted and a usual duration of 90, the run gets 90 seconds; if neither is
    // positive, it gets 120.
    return wanted > 0 ? wanted : usual > 0 ? usual : LastResort;
}

void GameModeManager::ChooseMode(const LevelData& level) {
    if (UseTest) return Begin(DefaultMode, [&] { SetModeData(DefaultSeed, float(DefaultRaceDuration), 0); });
    Begin(level.Mode, [&] { LoadModeData(level); });
}

void GameModeManager::ChooseModeEvent(const Data::Event::EventData& event) {
    Begin(event.Mode, [&] { LoadModeDataEvent(event); });
}

void GameModeManager::Begin(Mode mode, const std::function<void()>& loadData) {
    if (BaseMode* current = CurrentMode()) current->End();
    Clear();
    BaseMode* next = CreateMode(mode);
    // The stack is already empty here, so a mode that cannot be created leaves the run without
    // one.
    if (!next) return;
    _activeModes.push_back(next);
    // The data goes to the mode on top, so the push must come first. Init comes after, since it
    // makes up a seed if none is set by then.
    loadData();
    next->Init();
}

void GameModeManager::LoadModeData(const LevelData& level) {
    SetModeData(level.PatternsSeed, UsableDuration(level.AdditionnalData.Number("RaceTotalDuration").value_or(0)),
                level.AdditionnalData.Number("RaceTotalDistance").value_or(0));
}

void GameModeManager::LoadModeDataEvent(const Data::Event::EventData& event) {
    float usualDistance = GameConfigurationManager::Instance()->Events.DefaultRaceTotalDistance;
    // RaceTotal serves both kinds: a timed mode takes it as seconds, a race as distance, and
    // SetModeData drops the one that does not fit.
    SetModeData(event.LevelSeed, UsableDuration(event.RaceTotal),
                event.RaceTotal > 0 ? event.RaceTotal : usualDistance);
}

void GameModeManager::SetModeData(int seed, float duration, float distance) {
    BaseMode* mode = CurrentMode();
    if (!mode) return;
    mode->Seed = seed;
    if (auto* timed = dynamic_cast<DistanceMode*>(mode)) timed->RaceTotalDuration = duration;
    if (auto* race = dynamic_cast<RaceMode*>(mode)) race->RaceTotalDistance = distance;
}

void GameModeManager::PushNewMode(Mode mode) {
    BaseMode* next = CreateMode(mode);
    // Checked before the mode below is paused, so that a failed creation leaves that one running.
    if (!next) return;
    if (BaseMode* current = CurrentMode()) current->ForcePause = true;
    _activeModes.push_back(next);
    next->Init();
}

void GameModeManager::PopLastMode() {
    BaseMode* current = CurrentMode();
    if (!current) return;
    current->End();
    // It must leave the stack before the last step, where CurrentMode has to give the mode
    // underneath.
    _activeModes.pop_back();
    Destroy(&current->Node());
    if (BaseMode* below = CurrentMode()) below->ForcePause = false;
}

void GameModeManager::Clear() {
    for (const Ref<BaseMode>& mode : _activeModes)
        if (mode) Destroy(&mode->Node());
    _activeModes.clear();
}
