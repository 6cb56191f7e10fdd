#include "simulation/run/GameManager.h"

#include "level/run/Level.h"

RECORD(GameplayValues, void, Values)
COMPONENT(GameManager, Component, (BaseGameplayValues, ShowNested), IsEditing, IsInGame)

void GameManager::OnWake() {
    Singleton::OnWake();
    BaseGameplayValues.Values.resize(Data::Equipment::StatsCount, 1.f);
    StartingGameplayValues = CurrentGameplayValues = BaseGameplayValues;
}

Vazi* GameManager::Vazi() const { return Level::Instance() ? Level::Instance()->Vazi.Get() : nullptr; }
bool GameManager::IsInGame() const { return Level::Instance() && Level::Instance()->LevelData; }

void GameManager::SetCurrentGameplayValues(std::span<const float> values) {
    for (size_t i = 0; i < std::min(values.size(), CurrentGameplayValues.Values.size()); ++i)
        if (std::isfinite(values[i])) StartingGameplayValues.Values[i] = CurrentGameplayValues.Values[i] = values[i];
}
