/*
 * Sets up the ball's tuning values on wake, and reads the ball and the loaded state from the
 * current level at each call.
 */
#include "simulation/run/GameManager.h"

#include "backend/user/GameConfigurationManager.h"
#include "engine/input/KeyCodes.h"
#include "level/run/Level.h"
#include "simulation/run/RunUi.h"

RECORD(GameplayValues, void, Values)
COMPONENT(GameManager, Component, (BaseGameplayValues, ShowNested), IsEditing, IsInGame)

void GameManager::OnWake() {
    Singleton::OnWake();
    // Take writes only into entries that exist, so the size must be right first; added entries
    // start at 1.
    BaseGameplayValues.Values.resize(Data::Equipment::StatsCount, 1.f);
    BaseGameplayValues.Take(GameConfigurationManager::Instance()->Equipment.BaseGameplayValues);
    StartingGameplayValues = CurrentGameplayValues = BaseGameplayValues;
}

void GameManager::OnFrame() {
    if (Input::IsKeyDown(KeyCode::Backspace)) RunUi::Current().ReturnToPatternEditor();
}

Vazi* GameManager::Vazi() const { return Level::Instance() ? Level::Instance()->Vazi.Get() : nullptr; }
bool GameManager::IsInGame() const { return Level::Instance() && Level::Instance()->LevelData; }

// Entries that are missing or not finite keep their earlier value in both sets.
void GameManager::SetCurrentGameplayValues(std::span<const float> values) {
    StartingGameplayValues.Take(values);
    CurrentGameplayValues.Take(values);
}
