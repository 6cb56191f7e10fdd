#include "devtools/course/CourseRun.h"

#include "engine/input/KeyCodes.h"
#include "level/objects/ObjectBase.h"
#include "level/run/Level.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameCamera.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(CourseRun, Component, Ball, Start, Course, TuningValues)
COMPONENT(CourseCheckpoint, Component, Banner, Reached, IsGoal)
COMPONENT(CourseHud, Component, Ball, Fill, Trail, DistanceLabel, CountdownLabel, MessageLabel, KickLabel, ThrustButton,
          KickButton)

namespace {
constexpr float MedalSlowness = 0.1f, MedalSlowSeconds = 0.6f;
bool IsWon = false;
BaseMode* Mode() { return GameModeManager::Instance()->CurrentMode(); }
}  // namespace

void CourseRun::OnStart() {
    IsWon = false;
    GameManager::Instance()->SetCurrentGameplayValues(TuningValues);
    Level& level = *Level::Instance();
    level.LevelData = std::make_shared<LevelData>();
    Ball->Init(nullptr);
    GameModeManager::Instance()->ChooseMode(*level.LevelData);
    PowerupManager::Instance()->Initialize();
    PowerupManager::Instance()->InitializeRandom(Mode()->Seed, nullptr);
    for (ObjectBase* object : Course->GetAllInChildren<ObjectBase>()) object->Initialize();
    Ball->SetStartingPosition(Start->Position());
    GameCamera::Instance()->Initialize();
    TimeScaleManager::Instance()->Reset();
    level.Countdown.StartGame();
}

void CourseRun::OnFrame() {
    if ((Mode()->IsOver() || IsWon) && Input::IsAnyDown() && !Input::IsKeyDown(KeyCode::Space)) Scenes::Load("course");
    if (Input::IsKeyDown(KeyCode::Return)) Scenes::Load("course");
}

void CourseCheckpoint::OnTriggerEntered(Collider& other) {
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (_isReached || !ball) return;
    _isReached = true;
    Banner->Sprite = Reached;
    if (ball->HealthModule->IsDead) ball->Recover();
    ball->ChangeLifetime(ball->Lifetime->MaxLifetime(), ChangeTypes::BonusCheckpoint, LevelObjectType::Other);
    TimeScaleManager::Instance()->Change(MedalSlowness, MedalSlowSeconds);
    SoundManager::Instance()->PlaySound("SFX/Game/CheckpointReached_Gold");
    IsWon |= IsGoal;
}

void CourseHud::OnLateFrame() {
    const Lifetime& lifetime = *Ball->Lifetime;
    Fill->SetFillAmount(lifetime.Transition() / lifetime.MaxLifetime());
    Trail->SetFillAmount(lifetime.Old() / lifetime.MaxLifetime());
    DistanceLabel->SetText(GameResult::GetDisplayDistance(Mode()->Result->Distance, false));

    const LevelCountdown& countdown = Level::Instance()->Countdown;
    CountdownLabel->SetText(countdown.IsRunning() ? std::to_string(int(std::ceil(countdown.TimeLeft()))) : "");

    LunsaRagdoll* ragdoll = Ball->LastRagdoll;
    ThrustButton->SetActive(!ragdoll);
    KickButton->SetActive(ragdoll != nullptr);
    if (ragdoll) KickLabel->SetText(std::to_string(ragdoll->KickCountLeft()));
    MessageLabel->SetText(IsWon ? "You made it!" : Mode()->IsOver() ? "Once more? Press any key" : "");
}
