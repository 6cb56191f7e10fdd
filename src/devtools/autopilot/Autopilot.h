#pragma once
#include <array>

#include "devtools/autopilot/OrbLine.h"
#include "simulation/input/KeyTurn.h"

class Vazi;

// How well somebody plays.
struct Pilot {
    std::string_view Name;
    float LateBy = 0;       // seconds between what happens and what he sees
    float AimError = 0;     // degrees, as a standard deviation
    float Oversteer = 0;    // share of the ball's drift that he aims against
    bool UsesKeys = false;  // instead of the stick
    float ThrustShare = 1;  // of the time
    bool IsBlind = false;   // holds right

    static std::span<const Pilot> All();  // the best first
    static const Pilot* Find(std::string_view name);
};

// Plays whatever run there is, through the stick and the thrust key as a person would.
class Autopilot : public Component {
public:
    // One for all scenes. The same pilot and seed make the same mistakes.
    static Autopilot& Engage(const Pilot& pilot, int seed = 1);
    const OrbLine& Line() const { return _line; }

    void OnFrame() override;
    void OnDisabled() override { LetGo(); }

private:
    struct Sight {
        Vector2 Position{0, 0}, Velocity{0, 0};
        bool IsHeld = true;  // by a countdown
    };

    void NoteProgress(float distance);
    Sight See(const Vazi& ball);
    void ChangeMood();
    Vector2 Aim(const Sight& sight) const;
    void Steer(Vector2 direction);
    Vector2 TurnByKeys(Vector2 direction);
    void Press(bool isPressed);
    void LetGo();

    const Pilot* _pilot = nullptr;
    OrbLine _line;
    SeededRandom _random{1};
    std::array<Sight, 32> _sights;  // of the last frames, in a ring
    size_t _seen = 0;               // in this run
    float _moodLeft = 0;            // seconds
    float _farthest = 0, _stalledFor = 0;
    float _error = 0;
    bool _wantsThrust = true;
    // Of who uses keys.
    Vector2 _arrows{0, 0}, _wheel{1, 0};
    float _sinceArrows = 0;  // seconds since he changed them
    KeyTurn _keyTurn;
    bool _isPressed = false;
};
