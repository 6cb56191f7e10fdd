/*
 * Shows the state of a trial run and, once it is over, its result. OnLateFrame reads the ball's
 * lifetime, the countdown and the thrown rider anew each frame, and the parts that set text or
 * play sounds compare with the value shown last. ShowResult is a task that OnStart launches; it
 * waits beside these frames for the end of the run, then for the button that restarts the scene.
 */
#include "devtools/course/CourseHud.h"

#include "devtools/course/CourseRun.h"
#include "level/run/Level.h"
#include "presentation/animation/AnimationPulse.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/windows/UIWindow.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/powerups/UICollectedTimeOrb.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(CourseHud, Component, Fill, Trail, Plenty, Little, DistanceLabel, CountdownLabel, KickLabel, ResultLabel,
          CountdownPulse, Controls, StartHint, KickHint, KickArrow, ThrustButton, KickButton, Result, Won, Lost, Best,
          Restart)

void CourseHud::OnStart() {
    Get<UIWindow>()->Show();
    // The destination is static, so each start of the scene must point it at the bar of its own
    // HUD.
    UICollectedTimeOrb::Destination = &Fill->Node();
    StartTask(ShowResult());
}

void CourseHud::OnLateFrame() {
    // Until a mode has been chosen there is no result to read the distance from.
    if (!GameModeManager::ModeOfRun()) return;
    ShowGauge();
    ShowCountdown();
    // After the end no rider is passed on, which hides the kick button and its hints.
    ShowKick(Vazi::IsRunOver() ? nullptr : Level::Instance()->Vazi->LastRagdoll.Get());
    Controls->SetActive(!Vazi::IsRunOver());
}

void CourseHud::ShowGauge() {
    constexpr float LittleShare = 0.25f;
    const Lifetime& lifetime = *Level::Instance()->Vazi->Lifetime;
    float front = lifetime.Transition() / lifetime.MaxLifetime();
    Fill->SetFillAmount(front);
    // The sprite changes below a quarter: 5 of 20 still counts as plenty, 4.9 does not.
    Fill->SetSprite(front < LittleShare ? Little : Plenty);
    // Taking the larger value keeps the trail from falling short of the present lifetime after a
    // gain.
    Trail->SetFillAmount(std::max(lifetime.Old(), lifetime.Current()) / lifetime.MaxLifetime());

    float distance = GameModeManager::CurrentResult()->Distance;
    int meters = int(std::lround(GameResult::DistanceFormula(distance)));
    // The text is set only when the rounded metre changes. Starting from -1 makes sure that 0
    // metres is drawn as well.
    if (std::exchange(_shownMeters, meters) != meters)
        DistanceLabel->SetText(GameResult::GetDisplayDistance(distance, false));
}

// 3, 2, 1, then a second of "GO!".
void CourseHud::ShowCountdown() {
    const LevelCountdown& countdown = Level::Instance()->Countdown;
    // -1 stands for no countdown at all, while 0 is the moment of "GO!".
    int count = countdown.IsRunning() || countdown.GoTime() ? countdown.TimeInt() : -1;
    // Without this the pulse and the sound would start again every frame. As the first value is 0,
    // an initial -1 passes through and hides the label.
    if (std::exchange(_shownCount, count) == count) return;
    StartHint->SetActive(count >= 0);
    CountdownLabel->Node().SetActive(count >= 0);
    if (count < 0) return;
    CountdownLabel->SetText(count > 0 ? std::to_string(count) : "GO!");
    CountdownPulse->Play();
    SoundManager::Instance()->PlaySound(count > 0 ? "SFX/UI/Countdown_Numbers" : "SFX/UI/Countdown_Go");
}

void CourseHud::ShowKick(const LunsaRagdoll* ragdoll) {
    // No ragdoll means that she still rides, so thrust is offered instead of the kick. The hints
    // ask whether a kick is left, the button whether one is possible right now.
    bool hasKick = ragdoll && ragdoll->HasKickLeft();
    ThrustButton->SetActive(!ragdoll);
    KickButton->Node().SetActive(ragdoll != nullptr);
    KickHint->SetActive(hasKick);
    KickArrow->SetActive(hasKick);
    if (!ragdoll) return;
    KickButton->Interactable = ragdoll->CanKick();
    KickLabel->SetText(std::to_string(ragdoll->KickCountLeft()));
    KickArrow->SetLocalRotation(ragdoll->KickAngle());
}

Task CourseHud::ShowResult() {
    while (!Vazi::IsRunOver()) co_await NextFrame();
    co_await RealSeconds(1.2f);  // to see the end, and to let go of the thrust

    const BaseMode& mode = *GameModeManager::ModeOfRun();
    const auto* course = Scenes::FindFirst<CourseRun>();
    Won->SetActive(mode.HasSucceeded());
    Lost->SetActive(!mode.HasSucceeded());
    // Read after the wait, because CourseRun settles it only when its own frame has noticed the
    // end.
    Best->SetActive(course && course->IsBest());
    // A won run is measured by its time, a lost one by how far it came.
    ResultLabel->SetText(mode.HasSucceeded() ? GameResult::GetResultTime(mode.Result->GameTime)
                                             : GameResult::GetDisplayDistance(mode.Result->Distance, false));
    Result->SetActive(true);

    while (!Input::IsButtonDown("Submit")) co_await NextFrame();
    Restart();
}

// Loading the scene again by its own name starts everything over, the shown values included.
void CourseHud::Restart() { Scenes::Load(Node().InScene()->Name()); }
