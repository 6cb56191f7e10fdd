/*
 * Sets up the world of one run and takes it down again. Init passes the level's data to the ball,
 * the mode, the power-ups, the checkpoints and the pattern generator in turn, then puts the ball
 * at the entry of the first pattern and clones the theme's background; Clear undoes this.
 * LevelData tells whether a level is loaded, and the countdown moves on only while it is set.
 */
#include "level/run/Level.h"

#include "level/background/Background.h"
#include "level/patterns/PatternConnection.h"
#include "level/run/CheckpointManager.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameCamera.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(Level, Component, (Character, OptionalReference), (Vazi, OptionalReference),
          (PatternGenerator, OptionalReference), Countdown, VaziDistanceDone)

// There are none where a level is only tried out.
static void ForgetSpawnedLootBoxes() {
    if (LootBoxManager* lootBoxes = LootBoxManager::Instance()) lootBoxes->Reset();
}

void Level::OnWake() {
    Singleton::OnWake();
    Countdown.Vazi = Vazi;
}

void Level::OnFrame() {
    if (LevelData) Countdown.Update();
}

void Level::Init(std::shared_ptr<::LevelData> levelData, const Data::Event::EventData* eventData,
                 const PatternList& levelPatternsData) {
    LevelData = std::move(levelData);
    Character->SetActive(true);
    if (LevelManager::Instance()->HasOpponent()) GhostManager::Instance()->InitGhost();
    Vazi->Init(LevelData->CharacterFilters.get());
    ForgetSpawnedLootBoxes();

    // The mode has the seed for all that follows.
    GameModeManager& modes = *GameModeManager::Instance();
    if (eventData)
        modes.ChooseModeEvent(*eventData);
    else
        modes.ChooseMode(*LevelData);
    // Stops before the seed is read through the missing mode. No road has been created by then, so
    // after a Clear the generator has no current pattern, which is how a caller sees the failure.
    if (!modes.CurrentMode()) return Log::Error("The level {} has an unknown mode", LevelData->Name);
    PowerupManager::Instance()->InitializeRandom(modes.CurrentMode()->Seed, eventData);
    CheckpointManager::Instance()->InitNewGame(LevelData, levelPatternsData);
    PatternGenerator->Create(LevelData, eventData, levelPatternsData);

    Pattern* first = PatternGenerator->Current();
    if (!first) return;
    Vazi->SetStartingPosition(first->GetEntryPoint()->Node().Position());
    GenerateBackground();
}

void Level::Clear() {
    // From here on OnFrame leaves the countdown alone and Theme() gives its default value.
    LevelData = nullptr;
    Character->SetActive(false);
    Countdown.Reset();
    GameModeManager::Instance()->Clear();
    CheckpointManager::Instance()->Clear();
    ForgetSpawnedLootBoxes();
    PatternGenerator->Clear();
    DestroyBackground();
}

void Level::GenerateBackground() {
    // The old background goes first, so a second call does not stack two, and a theme without one
    // leaves the level with none.
    DestroyBackground();
    const Background* original = ThemeManager::Instance()->GetBackground(Theme());
    if (!original) return Log::WarningOnce("The theme {} has no background", NameOf(Theme()));
    _background = Clone(original, &Node());
    _background->Init(GameCamera::Instance());
}

void Level::DestroyBackground() {
    if (_background) Destroy(&_background->Node());
}

float Level::VaziDistanceDone() const {
    if (!Vazi) return 0;
    // Once there is a ragdoll, the distance follows it instead of the ball.
    Vector2 position = Vazi->LastRagdoll ? Vazi->LastRagdoll->Node().Position() : Vazi->Position();
    if (!PatternGenerator) return position.x;  // without a road the way is straight
    return PatternGenerator->TotalLengthToCurrentPattern(position);
}
