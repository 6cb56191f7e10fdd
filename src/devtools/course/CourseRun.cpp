/*
 * Sets up a run on the trial course, watches for its end and keeps the best one as a ghost.
 * OnStart takes the place of a level's usual start, and its order counts, since later steps use
 * the mode, the ball and the managers made ready before. OnFrame ends the run once, when the mode
 * says that it is over. The ghost is kept in a file and its merit in the preferences, and the two
 * are meant to belong to the same run.
 */
#include "devtools/course/CourseRun.h"

#include "backend/user/GameConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/input/KeyCodes.h"
#include "level/objects/ObjectBase.h"
#include "level/run/Level.h"
#include "presentation/audio/MusicManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ghosts/GhostManager.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/run/GameCamera.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(CourseMode, NoneMode, HasReachedGate)
COMPONENT(CourseRun, Component, Ball, Course, (FirstGhost, OptionalReference), MusicIntro, Music, HasEnded)

namespace {
constexpr auto GhostFile = "course_ghost.json", BestMerit = "Course_BestMerit";

// Farther is better; who arrives beats all who do not, and then faster is better.
float Merit(const CourseMode& mode) {
    // An arrival after 90 seconds is worth 99,910 and a run that ends at 4,000 is worth 4,000.
    // This holds as long as distances stay well below the constant.
    constexpr float BeyondAnyDistance = 100'000;
    return mode.HasSucceeded() ? BeyondAnyDistance - mode.Result->GameTime : mode.Result->Distance;
}
}  // namespace

// Null when some other mode is current, yet its callers here use the result unchecked, so the
// scene has to supply a CourseMode.
CourseMode* CourseMode::Current() { return dynamic_cast<CourseMode*>(GameModeManager::Instance()->CurrentMode()); }

void CourseRun::OnStart() {
    Level& level = *Level::Instance();
    level.LevelData = std::make_shared<LevelData>();
    LoadGhost();
    Ball->Init(nullptr);
    // Must come before the powerups, whose random numbers take their seed from the current mode.
    GameModeManager::Instance()->ChooseMode(*level.LevelData);
    CurrencyManager::Instance()->Init();
    PowerupManager::Instance()->Initialize();
    PowerupManager::Instance()->InitializeRandom(CourseMode::Current()->Seed, nullptr);
    // No pattern does this here, and crates, for one, prepare their orbs in Initialize.
    for (ObjectBase* object : Course->GetAllInChildren<ObjectBase>()) object->Initialize();
    GameCamera::Instance()->Initialize();
    TimeScaleManager::Instance()->Reset();
    GhostManager::Instance()->StartRecording();
    level.Countdown.StartGame();
    GhostManager::Instance()->PlayGhost();
    MusicManager::Instance()->PlayMusics(MusicIntro, Music);
}

void CourseRun::LoadGhost() {
    auto ghost = std::make_shared<Data::Level::GhostData>();
    // The player's own recording comes first, then the one supplied with the scene, then an empty
    // text.
    ghost->Ghost = Files::Read(GhostFile).value_or(FirstGhost ? FirstGhost->Text : "");
    ghost->ClientVersion = GameConfigurationManager::ClientVersion;
    GhostManager& ghosts = *GhostManager::Instance();
    // The ghost is stored under the same key by which the next line loads it, and both carry this
    // client's version.
    ghosts.UpdateGhost(GhostFile, ghost);
    ghosts.LoadGhost(GhostFile, [] {}, [](const Failure&) {}, false, false, ghost->ClientVersion);
    ghosts.InitGhost();
}

void CourseRun::OnFrame() {
    // The mode stays over in later frames, so the flag keeps the run from being judged and saved
    // again.
    if (!_hasEnded && CourseMode::Current()->IsOver()) EndRun();
    if (Input::IsKeyDown(KeyCode::Return)) Restart();
}

void CourseRun::EndRun() {
    _hasEnded = true;
    GhostManager& ghosts = *GhostManager::Instance();
    // The recording has to be closed before it is fetched and written below.
    ghosts.StopRecording();
    float merit = Merit(*CourseMode::Current());
    // A tie does not count as better, so the older ghost stays.
    _isBest = merit > Preferences::Number(BestMerit);
    // The merit is stored only after the ghost is written. If writing fails, the old merit stays
    // with the old ghost.
    if (_isBest && Files::Write(GhostFile, ghosts.GetLastRecording()->Write()))
        Preferences::SetNumber(BestMerit, merit);
}

void CourseRun::Restart() { Scenes::Load(Node().InScene()->Name()); }
