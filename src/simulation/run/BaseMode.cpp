/*
 * Advances a run's result while its mode is active, and decides when the run is over. Each frame
 * the base updates the result first; then the timed mode kills the ball once time is up, and the
 * race mode looks at newly reached checkpoints.
 */
#include "simulation/run/BaseMode.h"

#include "level/run/CheckpointManager.h"
#include "level/run/Level.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

COMPONENT(BaseMode, Component, Seed, IsOver)
COMPONENT(NoneMode, BaseMode)
COMPONENT(DistanceMode, BaseMode, RaceTotalDuration, TimeRemaining)
COMPONENT(RaceMode, BaseMode, RaceTotalDistance)

void BaseMode::Init() {
    IsActive = true;
    Node().SetActive(true);
    // The clock gives a seed only if none is set, so a chosen seed must be assigned before Init.
    if (Seed == NoSeed) Seed = int(uint32_t(Clock::Current().Monotonic() / 1'000'000));
    Result->Init();
}

void BaseMode::End() {
    Node().SetActive(false);
    IsActive = false;
}

void BaseMode::OnFrame() {
    if (IsActive && !ForcePause && !IsOver()) Result->Update();
}

// Death alone does not end the run: until the ragdoll has stopped moving, IsOver stays false and
// the result keeps counting.
bool BaseMode::IsCompletelyDead() const {
    GameManager* game = GameManager::Instance();
    if (!game || !game->IsInGame()) return false;
    const Vazi* ball = game->Vazi();
    return ball && ball->IsDead() && ball->LastRagdoll && ball->LastRagdoll->HasStoppedMoving;
}

void DistanceMode::OnFrame() {
    BaseMode::OnFrame();
    Vazi* ball = GameManager::Instance()->Vazi();
    // Running out of time ends nothing by itself. The run is over only when the killed ball's
    // ragdoll lies still.
    if (IsActive && IsTimeUp() && ball) ball->TryKill();
}

std::string DistanceMode::TextToShow() const {
    return IsActive && TimeRemaining() < RaceTotalDuration ? GameResult::GetDisplayTime(TimeRemaining()) : "";
}

void RaceMode::Init() {
    BaseMode::Init();
    _hasSucceeded = false;
    _lastCheckpointCount = 0;
}

static bool IsOnEndPattern() {
    const Level* level = Level::Instance();
    const Pattern* pattern = level && level->PatternGenerator ? level->PatternGenerator->Current() : nullptr;
    return pattern && level->LevelData && pattern->Data->Id == level->LevelData->EndPattern;
}

void RaceMode::OnFrame() {
    BaseMode::OnFrame();
    const CheckpointManager* checkpoints = CheckpointManager::Instance();
    // Only a change of the count is examined, so being on the end pattern without a new checkpoint
    // wins nothing.
    if (!checkpoints || checkpoints->CheckpointsReachedCount() == _lastCheckpointCount) return;
    _lastCheckpointCount = checkpoints->CheckpointsReachedCount();
    _hasSucceeded = IsOnEndPattern();
    // The ball touches the gate a little before its middle, where the race is as long as it says.
    if (_hasSucceeded) Result->Distance = std::max(Result->Distance, FinishLine());
}

std::string RaceMode::TextToShow() const {
    return IsActive && Result->GameTime > 0 ? GameResult::GetDisplayTime(Result->GameTime) : "";
}

double RaceMode::GetBestScore(double previous) const {
    if (!_hasSucceeded) return previous;
    // A previous best of 0 means none yet; a plain minimum would keep that 0 for good. With 62
    // before and 58.5 now, the best becomes 58.5.
    return previous == 0 ? Result->GameTime : std::min(previous, double(Result->GameTime));
}
