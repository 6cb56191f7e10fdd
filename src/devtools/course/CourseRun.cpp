#include "devtools/course/CourseRun.h"

#include "backend/user/GameConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/input/KeyCodes.h"
#include "level/objects/ObjectBase.h"
#include "level/run/Level.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/powerups/UICollectedTimeOrb.h"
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
constexpr auto GhostFile = "course_ghost.json", BestDistance = "Course_BestDistance";
constexpr float MedalSlowness = 0.1f, MedalSlowSeconds = 0.6f;
bool IsWon = false;
BaseMode* Mode() { return GameModeManager::Instance()->CurrentMode(); }
}  // namespace

void CourseRun::OnStart() {
    IsWon = false;
    GameManager::Instance()->SetCurrentGameplayValues(TuningValues);
    Level& level = *Level::Instance();
    level.LevelData = std::make_shared<LevelData>();
    LoadGhost();
    Ball->Init(nullptr);
    GameModeManager::Instance()->ChooseMode(*level.LevelData);
    PowerupManager::Instance()->Initialize();
    PowerupManager::Instance()->InitializeRandom(Mode()->Seed, nullptr);
    for (ObjectBase* object : Course->GetAllInChildren<ObjectBase>()) object->Initialize();
    Ball->SetStartingPosition(Start->Position());
    GameCamera::Instance()->Initialize();
    TimeScaleManager::Instance()->Reset();
    GhostManager::Instance()->StartRecording();
    level.Countdown.StartGame();
    GhostManager::Instance()->PlayGhost();
}

void CourseRun::LoadGhost() {
    auto recording = Files::Read(GhostFile);
    if (!recording) return;
    auto ghost = std::make_shared<Data::Level::GhostData>();
    ghost->Ghost = *recording;
    ghost->ClientVersion = GameConfigurationManager::ClientVersion;
    GhostManager& ghosts = *GhostManager::Instance();
    ghosts.UpdateGhost(GhostFile, ghost);
    ghosts.LoadGhost(GhostFile, [] {}, [](const Failure&) {}, false, false, ghost->ClientVersion);
    ghosts.InitGhost();
}

void CourseRun::EndRun() {
    _hasEnded = true;
    GhostManager& ghosts = *GhostManager::Instance();
    ghosts.StopRecording();
    float distance = Mode()->Result->Distance;
    if (!ghosts.GetLastRecording() || distance <= Preferences::Number(BestDistance)) return;
    Preferences::SetNumber(BestDistance, distance);
    Files::Write(GhostFile, ghosts.GetLastRecording()->Write());
}

void CourseRun::OnFrame() {
    if (!_hasEnded && (Mode()->IsOver() || IsWon)) EndRun();
    if (_hasEnded && Input::IsAnyDown() && !Input::IsKeyDown(KeyCode::Space)) Scenes::Load("course");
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

void CourseHud::OnStart() { UICollectedTimeOrb::Destination = &Fill->Node(); }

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
