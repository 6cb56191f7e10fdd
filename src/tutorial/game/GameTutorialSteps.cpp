// The steps that the scripts of the flying school are made of.
#include "level/run/Level.h"
#include "metagame/Meta.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/animation/containers/AnimationContainerSequence.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "presentation/widgets/UITemplateSpawner.h"
#include "screens/main/run/UIActionButton.h"
#include "screens/main/run/UIInGame.h"
#include "screens/main/run/UILifetime.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/input/InputWheel.h"
#include "simulation/run/GameResult.h"
#include "simulation/run/TimeScaleManager.h"
#include "tutorial/dialogue/DialogueManager.h"
#include "tutorial/game/GameTutorial.h"

namespace {
bool IsNobodySpeaking() { return DialogueManager::Instance()->IsGameDialogueCompleted(); }

Task PlayToItsEnd(AnimationUnit* animation) {
    animation->Play(true);
    while (animation->IsPlaying()) co_await NextFrame();
}
}  // namespace

// ---- what they switch ----

void GameTutorial::LockControls() {
    // The rate in force is put aside and 0 takes its place, so the bar stands still until
    // ReleaseLifetime. This may be called only once per release: a second call would put the 0
    // aside as if it were the real rate.
    _realLifetimeDepletionRate = std::exchange(Vazi().CurrentLifetimeDepletionRate, 0.f);
    AllowControls(false);
}

void GameTutorial::AllowControls(bool areAllowed) {
    Vazi().CanUseSweatPack = areAllowed;
    UIInGame().CanShowMovementControls = areAllowed;
    UIInGame().ActionButtons->CanShowActionControl = areAllowed;
}

// Does nothing when no rate is held, so it can be called again, or without LockControls before it,
// and the present rate stays as it is.
void GameTutorial::ReleaseLifetime() {
    if (_realLifetimeDepletionRate) Vazi().CurrentLifetimeDepletionRate = *_realLifetimeDepletionRate;
    _realLifetimeDepletionRate.reset();
}

// Both animations are stopped before the finger is switched, so that a fade begun at the end of
// Joystick cannot run on over a finger that SweatAgain has just brought back.
void GameTutorial::ShowSweatFinger(bool isShown) {
    const UIActionButton& button = *UIInGame().ActionButtons;
    button.FingerFadeAnimation->Stop();
    button.SweatFingerAnimation->Stop();
    button.SweatFingerAnimation->Node().SetActive(isShown);
    if (isShown) button.SweatFingerAnimation->Play(true);
}

void GameTutorial::HideWheelFinger() {
    const InputWheel& wheel = *UIInGame().Wheel;
    wheel.FingerFadeAnimation->Stop();
    wheel.FingerAnimation->Stop();
    wheel.FingerAnimation->Node().SetActive(false);
    wheel.DotContainer->SetActive(false);
}

// The gauge can only toggle its animation, so _isGaugeFilling remembers which way it stands.
// Asking for true, true and then false toggles twice: the second true changes nothing.
void GameTutorial::ShowGaugeFilling(bool isShown) {
    if (std::exchange(_isGaugeFilling, isShown) != isShown) UIInGame().LifetimeGauge->ToggleFillAnimation();
}

// ---- the first level ----

Task GameTutorial::Intro() {
    Report("intro_dialogue");
    co_await Seconds(1);
    Say(TalkingPerson::Torvek, "TutorialGame_Intro1_T");
    co_await WaitForInGameDialogueOrInput();
}

// The bar begins to drain only once the sweat button has been pressed, or the step skipped. The
// finger and the highlight on Torvek are left on when this ends; Joystick takes them away.
Task GameTutorial::Sweat() {
    Report("sweat");
    AllowControls(true);
    UIInGame().HighlightTorvek->Node().SetActive(true);
    ShowSweatFinger(true);
    Say(TalkingPerson::Torvek, "TutorialGame_HoldSweat_T");
    co_await WaitSweatButtonPress();
    ReleaseLifetime();
    co_await WaitForInGameDialogue();
}

Task GameTutorial::WaitSweatButtonPress() {
    while (!Vazi().CommandSweatPack && !SkipTutorialStepButtonPressed()) co_await NextFrame();
}

Task GameTutorial::Joystick() {
    Report("joystick");
    // This highlight is also the flag that DotAnimation loops on. It has to be on before that task
    // starts, or the circling would end at once; switching it off further down is what ends it.
    UIInGame().HighlightWheel->Node().SetActive(true);
    StartAlongside(DotAnimation());
    Say(TalkingPerson::Torvek, "TutorialGame_HoldWheel_T");

    // Only frames in which he steers are counted, and a pause does not set the count back: two
    // seconds of turning, a rest and one more second make up the 3. The direction is read before
    // the frame passes, so that a change within that frame shows.
    for (float steered = 0; steered < JoystickWaitTime && !SkipTutorialStepButtonPressed();) {
        const Vector2 direction = Vazi().CommandDirection;
        co_await NextFrame();
        const bool isTurning = Vazi().CommandMovementAxisX != 0 || Vazi().CommandDirection != direction;
        if (isTurning || UIInGame().Wheel->IsHeldByKeys()) steered += Time::Delta();
    }

    UIInGame().HighlightWheel->Node().SetActive(false);
    UIInGame().HighlightTorvek->Node().SetActive(false);
    // This is the finger that Sweat put on the sweat button. It fades out first and is then
    // switched off, as ShowSweatFinger stops a fade that is still running.
    co_await PlayToItsEnd(UIInGame().ActionButtons->FingerFadeAnimation);
    ShowSweatFinger(false);
    co_await WaitForInGameDialogue();
}

// A finger comes down on the wheel and circles it, to and fro.
Task GameTutorial::DotAnimation() {
    const InputWheel& wheel = *UIInGame().Wheel;
    wheel.DotContainer->SetActive(true);
    wheel.FingerAnimation->Node().SetActive(true);
    wheel.FingerAnimation->Play(true);

    float angle = 0, step = JoystickDotRotationSpeed;
    while (UIInGame().HighlightWheel->Node().IsActiveSelf()) {
        // The circling waits until the finger has finished coming down. At 5 degrees per frame the
        // angle climbs from 0 to 360 in 72 frames, the step turns to -5, and 72 frames later it is
        // back at 0 and turns again.
        if (!wheel.FingerAnimation->IsPlaying()) {
            angle += step;
            if (angle >= 360 || angle <= 0) step = -step;
        }
        wheel.DotContainer->SetLocalRotation(angle);
        // Taken after the rotation is set, so that the finger sits where the dot is in this frame
        // and not in the last.
        wheel.Finger->SetPosition(wheel.Dot->Position());
        co_await NextFrame();
    }
    co_await PlayToItsEnd(wheel.FingerFadeAnimation);
    HideWheelFinger();
}

Task GameTutorial::CatchOrb() {
    Say(TalkingPerson::Lunsa, "TutorialGame_CatchOrb_L");
    co_await WaitForInGameDialogue();
}

Task GameTutorial::JoystickAgain() {
    Report("joystickAgain");
    Say(TalkingPerson::Lunsa, "TutorialGame_Sweat10_L");
    Say(TalkingPerson::Lunsa, "TutorialGame_Sweat11_L");
    Say(TalkingPerson::Lunsa, "TutorialGame_Sweat12_L");
    co_await WaitForInGameDialogue();
}

Task GameTutorial::SweatAgain() {
    Report("sweatAgain");
    DialogueManager::Instance()->ClearInGameDialogue();
    co_await WaitForInGameDialogue();
    ShowSweatFinger(true);

    // Silence adds up here across the lines of others: speech halts the count without clearing it.
    // Only asking again sets it to 0, so at least 3 seconds of quiet lie between two reminders.
    float silence = 0;
    while (!Vazi().CommandSweatPack && !SkipTutorialStepButtonPressed()) {
        co_await NextFrame();
        if (IsNobodySpeaking()) silence += Time::Delta();
        if (silence < SweatWaitTime) continue;
        silence = 0;
        Say(TalkingPerson::Torvek, "TutorialGame_HoldSweat_T");
    }
    ShowSweatFinger(false);
}

// Up to the first gate, the two take turns to ask for orbs when he catches none.
Task GameTutorial::TimeOrb() {
    if (!Result()) co_return;
    auto orbsCaught = [] { return Result()->Stats[int(Stat::OrbCollected)]; };
    // Two clocks run side by side: withoutOrb since the count of orbs last changed, and silence
    // since somebody last spoke. A reminder needs both to be full.
    double orbs = orbsCaught();
    float withoutOrb = 0, silence = 0;
    bool isTorveksTurn = true;

    while (Result()->CheckpointsReachedCount == 0 && !SkipTutorialStepButtonPressed()) {
        co_await NextFrame();
        // The result may be gone once the frame has passed. It is checked before the lambda and
        // the loop condition use it again.
        if (!Result()) co_return;
        // The exchange hands back the count of the last frame, which is compared with the present
        // one; a difference starts the clock anew.
        withoutOrb = std::exchange(orbs, orbsCaught()) == orbsCaught() ? withoutOrb + Time::Delta() : 0;
        silence = IsNobodySpeaking() ? silence + Time::Delta() : 0;
        // If he catches nothing and nobody speaks, the first reminder comes after 12 seconds. A
        // reminder does not reset withoutOrb, so the next one follows after 5 seconds of silence,
        // until an orb is caught and the 12 seconds begin again.
        if (withoutOrb < OrbWaitTime || silence < OrbLastLineWaitTime) continue;

        if (isTorveksTurn)
            Say(TalkingPerson::Torvek, "TutorialGame_Orb1_T");
        else
            Say(TalkingPerson::Lunsa, "TutorialGame_Orb2_L");
        isTorveksTurn = !isTorveksTurn;
    }
}

// ---- the second and the third ----

Task GameTutorial::WaitForCountdown() {
    // The countdown counts as over only when its "go" has passed as well, so no line is spoken
    // over it.
    const LevelCountdown& countdown = Level::Instance()->Countdown;
    while (countdown.IsRunning() || countdown.GoTime()) co_await NextFrame();
}

Task GameTutorial::ToVictory() {
    co_await WaitForCountdown();
    Say(TalkingPerson::Torvek, "TutorialMenu_MenuC20_T");
    co_await WaitForInGameDialogue();
}

Task GameTutorial::SweatDescription() {
    co_await WaitForCountdown();
    if (LootBoxManager::Instance()->CurrentLevelLootBoxes().empty()) co_return;  // it is home already
    Say(TalkingPerson::Torvek, "TutorialGame_Sweat4_T");
    Say(TalkingPerson::Lunsa, "TutorialGame_Sweat5_L");
    Say(TalkingPerson::Torvek, "TutorialGame_Sweat6_T");
    co_await WaitForInGameDialogue();
}

// ---- in all three ----

Task GameTutorial::NearDeath() {
    // With a maximum of 100 the wait ends when 35 or less is left. The gauge animation is switched
    // on before the message opens and off after it closes, so it runs for as long as the message
    // is up.
    const Lifetime& lifetime = *Vazi().Lifetime;
    while (lifetime.Current() > NearDeathPercent * lifetime.MaxLifetime()) co_await NextFrame();
    Report("near_death");
    ShowGaugeFilling(true);
    co_await InGameMessage("TutorialGame_Time");
    ShowGaugeFilling(false);
}

// The game stands still behind it. He cannot close it by the press that he was about to make anyway.
Task GameTutorial::InGameMessage(std::string textID) {
    ::UIInGame& hud = UIInGame();
    const bool hasFallenBefore = User().Stats.AllStats.ValueOr(int(Stat::RagdollCreated), 0) > 0;
    // Someone who has fallen before starts with the whole wait behind him and may close the
    // message from the next frame on; anyone else starts at 0 and has to wait 3 seconds.
    float waited = hasFallenBefore ? InGameMessageWaitTime : 0;
    hud.OpenInGameMessage(Meta::Translate(textID));
    hud.InGameMessageButton->Interactable = false;
    // The label's delay is what remains of the wait, 0 or 3 seconds, so the invitation to tap
    // comes when a tap begins to count.
    hud.LabelTapAnywhereAnimationFade->StartDelayIn = InGameMessageWaitTime - waited;
    hud.LabelTapAnywhereAnimationFade->Play(true);

    while (!SkipTutorialStepButtonPressed()) {
        co_await NextFrame();
        if (TimeScaleManager::IsPauseMenuOpened()) continue;  // what is pressed there is not meant for it
        // Real time is used because the game stands still meanwhile. Time spent in the pause menu
        // is left out by the line above.
        waited += Time::RealDelta();
        const bool mayClose = waited >= InGameMessageWaitTime;
        hud.InGameMessageButton->Interactable = mayClose;
        // Either the message has already been switched off, or something is pressed now. Before
        // the wait is over neither ends the loop; only the skip button does.
        if (mayClose && (!hud.InGameMessage->IsActiveSelf() || Input::IsAnyDown())) break;
    }
    hud.InGameMessage->SetActive(false);
}
