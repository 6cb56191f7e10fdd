/*
 * Keeps one reusable entry for each of 13 touch slots and answers questions about touches and
 * steering. Callers poll it: Inputs() and the touch getters show the state of the last OnFrame,
 * while the axis and button getters read the input at the time of the call. The named inputs go
 * through PlayerData, one switch that silences them together; the getters for sweat and kick go
 * past it.
 */
#pragma once
#include <array>

#include "foundation/Singleton.h"

// Touches as joysticks and swipes, and everything that steers the ball.
class InputManager : public Singleton<InputManager> {
public:
    enum class SwipeDirections { Up, Down, Left, Right, None };
    static constexpr int MaxInputs = 13;
    // The last valid index, as slots run from 0 to 12.
    static constexpr int MouseInput = 12;

    // An entry belongs to a slot, not to one finger: a new touch restarts its down position and
    // joystick. After the release both stay as they last were, so check Released first.
    struct TouchInputEntry {
        bool JustTouched = false, JustReleased = false, Released = false;
        int FingerId = 0;
        Vector2 Joystick{0, 0};  // each part from -1 to 1
        SwipeDirections SwipeDirection = SwipeDirections::None;
        Vector2 SwipeNormalizedVector{0, 0};
        Vector2 TouchDownPosition{0, 0}, LatestPosition{0, 0};            // pixels
        Vector2 TouchDownPositionRatio{0, 0}, LatestPositionRatio{0, 0};  // shares of the screen
        bool IsUpdated = false;
    };
    // Switches the named axes and buttons, not the screen's controls.
    struct PlayerData {
        bool Enabled = true;
        bool GetButtonDown(std::string_view name) const { return Enabled && Input::IsButtonDown(name); }
        bool GetButton(std::string_view name) const { return Enabled && Input::IsButtonHeld(name); }
        float GetAxis(std::string_view name) const { return Enabled ? Input::Axis(name) : 0; }
    };

    // The pointers lead into this manager's own entries. The next OnFrame empties and refills the
    // list, so do not keep it.
    const std::vector<TouchInputEntry*>& Inputs() const { return _current; }  // updated in this frame
    const PlayerData& GetPlayerData() const { return _player; }
    void SetPlayerEnabled(bool enabled) { _player.Enabled = enabled; }
    bool HasTouchInput(int finger) const { return GetTouchInput(finger) && !GetTouchInput(finger)->Released; }
    // Null for a finger outside 0 to 12; GetTouchJoystick and GetTouchSwipe then give zero and
    // None.
    const TouchInputEntry* GetTouchInput(int finger) const;
    Vector2 GetTouchJoystick(int finger) const;
    SwipeDirections GetTouchSwipe(int finger) const;
    float GetTouchJoystickScreenPixelRadius() const;
    float GetMaxScreenTouchJoystickDistance() const;

    // While the wheel is shown keys and stick turn it instead, see InputWheel: it always gives a full
    // direction, which they could only cancel.
    float GetAxisX() const;
    // Unlike the other axes this one also answers while the wheel is shown.
    float GetAxisY() const { return _player.GetAxis("Vertical"); }
    float GetJoystickAxisX() const { return AxisWithoutWheel("HorizontalController1"); }
    float GetJoystickAxisY() const { return AxisWithoutWheel("VerticalController1"); }
    // Only the direction is left; how far the stick is pushed is lost.
    Vector2 GetControllerJoystickDirection() const { return Normalized({GetJoystickAxisX(), GetJoystickAxisY()}); }
    Vector2 GetWheelDirection() const;
    bool IsPressingSweat() const;
    bool HasPressedKick() const;

    bool PressedLeft() const { return _player.GetButtonDown("MoveLeft"); }
    bool PressedRight() const { return _player.GetButtonDown("MoveRight"); }
    bool PressedUp() const { return _player.GetButtonDown("MoveUp"); }
    bool PressedDown() const { return _player.GetButtonDown("MoveDown"); }
    bool IsPressingLeft() const { return PressedLeft() || _player.GetButton("MoveLeft"); }
    bool IsPressingRight() const { return PressedRight() || _player.GetButton("MoveRight"); }
    bool IsPressingUp() const { return PressedUp() || _player.GetButton("MoveUp"); }
    bool IsPressingDown() const { return PressedDown() || _player.GetButton("MoveDown"); }
    bool PressedSubmit() const { return _player.GetButtonDown("Submit"); }
    bool PressedCancel() const { return _player.GetButtonDown("Cancel"); }
    bool PressedPause() const { return _player.GetButtonDown("Pause"); }
    bool PressedBack() const { return _player.GetButtonDown("Back"); }
    // 0.5 s after the press, then every 0.15 s, `keyRepeat` starts anew.
    void UpdateKeyRepeat(float& keyRepeat, std::string_view action) const;

    void OnWake() override;
    void OnFrame() override;

private:
    void UpdateTouches();
    static void UpdateController();
    float AxisWithoutWheel(std::string_view name) const;
    void Apply(const Touch& touch);
    void UpdateSwipe(TouchInputEntry& entry, Vector2 way);
    Vector2 JoystickOf(Vector2 way) const;

    float _dpi = 0;  // 0: not known; then shares of the screen count
    // Not zero before OnWake, since positions are divided by it.
    Vector2 _screen{1, 1};
    PlayerData _player;
    std::array<TouchInputEntry, MaxInputs> _inputs;
    // Points into _inputs, whose fixed size keeps the addresses stable.
    std::vector<TouchInputEntry*> _current;
    // Where a slot was last applied, to tell a moving finger from another one under the same
    // number.
    struct Last {
        int Freshness = 0;
        Vector2 Position{0, 0};
    };
    std::array<Last, MaxInputs> _last;
};
