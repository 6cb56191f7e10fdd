#pragma once
#include <map>

#include "app/script/ScriptedHand.h"
#include "app/soak/Beginner.h"
#include "app/soak/Watchdog.h"
#include "engine/core/Ref.h"
#include "engine/core/Time.h"

class Autopilot;

// Somebody who presses anything on every screen, in a world that misbehaves: services fail or come late, the clock
// jumps, the window changes its size, and the program may be killed. The same seed does the same.
class RandomPlayer {
public:
    // He goes on from the hour at which this player's last game has ended.
    RandomPlayer(uint64_t seed, std::shared_ptr<ManualClock> clock, int64_t frames);
    ~RandomPlayer();
    RandomPlayer(const RandomPlayer&) = delete;
    bool Advance();              // before each frame; false once the watchdog has found a fault
    bool HasFoundFault() const;  // also in what was logged since the last frame

private:
    using Act = Steps<> (RandomPlayer::*)();
    Steps<> Play();
    Steps<> FindRun();
    Act ChooseAct();
    void ChoosePilot();
    void MaybeKill();
    void LeaveOff() const;

    // ---- with his hands ----
    Steps<> PressControl();  // of those that can be pressed, one that he knows little
    Steps<> Obey();
    Steps<> PressAnywhere();
    Steps<> Buy();
    Steps<> Drag();
    Steps<> PressKey();
    Steps<> PressBack();
    Steps<> Type();
    Steps<> TurnWheel();
    Steps<> Press(Vector2 place);

    // ---- what happens to him ----
    Steps<> Prosper();
    Steps<> Resize();
    Steps<> JumpInTime();
    Steps<> LeaveForAWhile();
    Steps<> UpsetService();
    void CalmServices();

    static std::vector<const SceneObject*> UsableControls();
    Vector2 RandomPlace();
    template <class List>
    const auto& OneOf(const List& list) {
        return list[size_t(_random.Next(int(std::size(list))))];
    }

    SeededRandom _random;
    std::shared_ptr<ManualClock> _clock;
    int64_t _frame = 0, _lastFrame;
    Steps<> _steps;
    ScriptedHand _hand;
    Beginner _beginner;
    std::map<std::string, int> _presses;  // by the control's path
    Ref<Autopilot> _autopilot;
    bool _wasInRun = false;
    std::vector<std::string> _upset;  // services
    int64_t _calmAt = 0;
    Watchdog _watchdog;
};
