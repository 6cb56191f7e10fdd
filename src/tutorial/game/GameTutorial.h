#pragma once
#include <map>
#include <optional>

#include "backend/records/Statistic.h"
#include "tutorial/TutorialBase.h"
#include "tutorial/dialogue/Dialogue.h"

class UIInGame;
class Vazi;

// The flying school: the scripts of its three levels, which cannot be lost until they have been won. It also gives
// the hints that come once, in any level, when the player first meets something.
class GameTutorial : public TutorialBase {
public:
    static constexpr Section LevelSections[] = {Section::Game1, Section::Game2, Section::Game3};

    // In seconds, where nothing else is said.
    float JoystickWaitTime = 3;             // of steering
    float JoystickDotRotationSpeed = 5;     // degrees per frame
    float SweatWaitTime = 3;                // of silence, until he is asked again
    float OrbWaitTime = 12;                 // without an orb, until the reminders begin
    float OrbLastLineWaitTime = 5;          // of silence between those
    float InGameMessageWaitTime = 3;        // until a message may be closed
    float RagdollAfterMessageWaitTime = 3;  // after the line about kicks, until the run may end
    float RagdollKickWaitTime = 3;          // after a kick, until its button is pointed at again
    float NearDeathPercent = 0.35f;         // share of the bar at which it is explained

    Section TutorialSection() const override { return Section::Game1; }
    bool CanStart() const override;  // a level of the school is loaded
    void Complete() override;

    void Init();
    void FindLevels();
    const std::map<Section, std::string>& TutorialLevels() const { return _tutorialLevels; }  // their GUIDs
    Section SectionOf(const std::string& levelGUID) const;                                    // 0: none

    // The run has failed and is about to begin anew: nobody may end it.
    bool WillRestart() const;
    void CompleteTutorial(const std::string& levelGUID);  // that level was won
    void GiveChest();                                     // of a level that is skipped

protected:
    Task StartRoutine() override;

private:
    using Stat = Data::Statistic::Stat;

    static ::Vazi& Vazi();
    static ::UIInGame& UIInGame();
    static void Say(TalkingPerson speaker, const std::string& text);
    static void Report(const std::string& step);
    Section CurrentSection() const;

    // ---- in GameTutorial.cpp ----
    void OnStartLevel();
    Task StartFirstGameTutorial();
    Task StartSecondGameTutorial();
    Task StartThirdGameTutorial();
    Task Death();
    void Reset();

    // ---- in GameTutorialSteps.cpp ----
    void LockControls();
    static void AllowControls(bool areAllowed);
    void ReleaseLifetime();
    static void ShowSweatFinger(bool isShown);
    static void HideWheelFinger();
    Task Intro();
    Task Sweat();
    Task WaitSweatButtonPress();
    Task Joystick();
    Task DotAnimation();
    Task CatchOrb();
    Task JoystickAgain();
    Task SweatAgain();
    Task TimeOrb();
    Task NearDeath();
    void ShowGaugeFilling(bool isShown);
    Task InGameMessage(std::string textID);
    static Task WaitForCountdown();
    Task ToVictory();
    Task SweatDescription();

    // ---- in GameTutorialHints.cpp; these tasks run on the dialogue manager ----
    void StartHints();
    Task CheckStat(Stat stat, std::function<void()> trigger, bool skipCurrentDialogue);
    static void ShowTorvekInGameDialogue(const std::string& text) { Say(TalkingPerson::Torvek, text); }
    Task RagdollTutorial();
    Task RagdollWaitTime();
    Task RagdollKickHighlight();

    std::map<Section, std::string> _tutorialLevels;
    std::optional<float> _realLifetimeDepletionRate;  // while the bar is held
    bool _isGaugeFilling = false;
};
