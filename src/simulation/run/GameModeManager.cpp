#include "simulation/run/GameModeManager.h"

#include "backend/user/GameConfigurationManager.h"

COMPONENT(GameModeManager, Component, NoneModeTemplate, DistanceModeTemplate, RaceModeTemplate, UseTest, DefaultMode,
          DefaultSeed, DefaultRaceDuration)

using Data::Event::Mode;

BaseMode* GameModeManager::CreateMode(Mode mode) {
    switch (mode) {
        case Mode::Survival: return Clone(NoneModeTemplate, &Node());
        case Mode::Timed: return Clone(DistanceModeTemplate, &Node());
        case Mode::Race: return Clone(RaceModeTemplate, &Node());
    }
    return nullptr;
}

void GameModeManager::ChooseMode(const LevelData& level) {
    _isEventRun = false;
    if (UseTest) return Begin(DefaultMode, DefaultSeed, float(DefaultRaceDuration), 0);
    const auto configuration = GameConfigurationManager::Instance();
    float duration = level.AdditionnalData.Number("RaceTotalDuration").value_or(0);
    if (duration <= 0) duration = configuration->Events.DefaultRaceTotalDuration;
    Begin(level.Mode, level.PatternsSeed, duration > 0 ? duration : 120,
          level.AdditionnalData.Number("RaceTotalDistance").value_or(0));
}

void GameModeManager::ChooseModeEvent(const Data::Event::EventData& event) {
    _isEventRun = true;
    const auto configuration = GameConfigurationManager::Instance();
    const auto& events = configuration->Events;
    Begin(event.Mode, event.LevelSeed, event.RaceTotal > 0 ? event.RaceTotal : events.DefaultRaceTotalDuration,
          event.RaceTotal > 0 ? event.RaceTotal : events.DefaultRaceTotalDistance);
}

void GameModeManager::Begin(Mode mode, int seed, float duration, float distance) {
    if (BaseMode* current = CurrentMode()) current->End();
    Clear();
    BaseMode* next = CreateMode(mode);
    if (!next) return;
    _activeModes.push_back(next);
    next->Seed = seed;
    if (auto* timed = dynamic_cast<DistanceMode*>(next)) timed->RaceTotalDuration = duration;
    if (auto* race = dynamic_cast<RaceMode*>(next)) race->RaceTotalDistance = distance;
    next->Init();
}

void GameModeManager::PushNewMode(Mode mode) {
    if (BaseMode* current = CurrentMode()) current->ForcePause = true;
    if (BaseMode* next = CreateMode(mode)) {
        _activeModes.push_back(next);
        next->Init();
    }
}

void GameModeManager::PopLastMode() {
    BaseMode* current = CurrentMode();
    if (!current) return;
    current->End();
    _activeModes.pop_back();
    Destroy(&current->Node());
    if (BaseMode* below = CurrentMode()) below->ForcePause = false;
}

void GameModeManager::Clear() {
    for (const Ref<BaseMode>& mode : _activeModes)
        if (mode) Destroy(&mode->Node());
    _activeModes.clear();
}
