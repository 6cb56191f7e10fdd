/*
 * Turns the raw touches of each frame into one entry per slot, with joystick, swipe and release
 * flags, and passes a controller's pause press on to the run's UI. UpdateTouches marks the entries
 * as not updated, lets Apply renew those that still have a finger and then releases the rest, so
 * these steps must keep their order. The steering getters merge axes, mouse, on-screen buttons and
 * wheel when they are called. Distances are in inches where the screen's density is known, else in
 * shares of the screen.
 */
#include "simulation/input/InputManager.h"

#include "presentation/widgets/ButtonExtension.h"
#include "simulation/input/ActionButton.h"
#include "simulation/input/InputWheel.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/RunUi.h"

ENUMERATION(InputManager::SwipeDirections, Up, Down, Left, Right, None)
COMPONENT(InputManager, Component)

namespace {
constexpr int SecondHand = 1;  // the right mouse button: one pointer cannot be on wheel and button at once
// Each in inches, and as a share of the screen where its size is unknown.
constexpr float TouchSwipeMinLength = 0.7f, TouchSwipeMinRatio = 0.1f;
constexpr float TouchJoystickDeadZoneRadius = 0.05f, TouchJoystickDeadZoneRadiusRatio = 0.075f;
constexpr float TouchJoystickRadius = 0.2f, TouchJoystickRadiusRatio = 0.03f;

const InputWheel* ShownWheel() {
    const InputWheel* wheel = RunUi::Current().Controls().Wheel;
    return wheel && wheel->Node().IsActive() ? wheel : nullptr;
}
}  // namespace

void InputManager::OnWake() {
    Singleton::OnWake();
    for (int i = 0; i < MaxInputs; ++i) _inputs[size_t(i)].FingerId = i;
    _current.reserve(MaxInputs);
    _dpi = std::max(Input::DotsPerInch(), 0.f);
    _screen = Input::ScreenSize();
}

void InputManager::OnFrame() {
    UpdateTouches();
    UpdateController();
}

void InputManager::UpdateController() {
    // Reads Input directly, so the pause works even while SetPlayerEnabled(false) mutes the named
    // inputs.
    if (!Input::IsButtonDown("PauseController1") || GameManager::Instance()->IsEditing) return;
    RunUi::Current().PressPauseButton();
}

// ---- touches ----

void InputManager::UpdateTouches() {
    _current.clear();
    for (TouchInputEntry& entry : _inputs) entry.IsUpdated = false;
    for (Last& last : _last) last.Freshness = std::max(last.Freshness - 1, 0);
    for (const Touch& touch : Input::Touches()) {
        // An ended touch is not applied, so its entry stays not updated and the last loop releases
        // it.
        if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled) continue;
        if (touch.Slot < 0 || touch.Slot >= MaxInputs) {
            Log::ErrorOnce("Input ID too high: {}", touch.Slot);
            continue;
        }
        // A leap over half the screen is another finger under the old number.
        Last& last = _last[size_t(touch.Slot)];
        // Freshness is 2 when a slot is applied, 1 a frame later and 0 after that. Skipping the
        // leap lets the old touch end in this frame, and the next frame takes the finger as a new
        // touch with its own down position.
        if (last.Freshness >= 1 && glm::distance(last.Position, touch.Position) > _screen.x * 0.5f) continue;
        Apply(touch);
        last = {2, touch.Position};
    }
    for (TouchInputEntry& entry : _inputs) {
        // Released is set below, so JustReleased holds for one frame.
        bool hasEnded = !entry.IsUpdated && !entry.Released;
        entry.JustReleased = hasEnded;
        if (hasEnded) entry.JustTouched = false, entry.Released = true;
    }
}

void InputManager::Apply(const Touch& touch) {
    TouchInputEntry& entry = _inputs[size_t(touch.Slot)];
    entry.IsUpdated = true;
    entry.LatestPosition = touch.Position;
    // Read before Released is cleared, so it is true only in the frame the finger comes down.
    entry.JustTouched = entry.Released;
    if (entry.Released) {
        entry.TouchDownPosition = touch.Position;
        entry.TouchDownPositionRatio = touch.Position / _screen;
        entry.Released = false;
        entry.Joystick = {0, 0};
    } else {
        Vector2 way = entry.LatestPosition - entry.TouchDownPosition;
        UpdateSwipe(entry, way);
        entry.Joystick = JoystickOf(way);
    }
    entry.LatestPositionRatio = touch.Position / _screen;
    _current.push_back(&entry);
}

void InputManager::UpdateSwipe(TouchInputEntry& entry, Vector2 way) {
    bool isSwipe =
        _dpi > 0 ? glm::length(way / _dpi) > TouchSwipeMinLength
                 : entry.SwipeDirection == SwipeDirections::None && glm::length(way / _screen) > TouchSwipeMinRatio;
    if (!isSwipe) return;
    // The longer axis wins and a tie counts as horizontal: a way of (30, -50) is Down.
    if (std::abs(way.y) > std::abs(way.x)) {
        entry.SwipeDirection = way.y >= 0 ? SwipeDirections::Up : SwipeDirections::Down;
        entry.SwipeNormalizedVector = {0, way.y >= 0 ? 1 : -1};
    } else {
        entry.SwipeDirection = way.x >= 0 ? SwipeDirections::Right : SwipeDirections::Left;
        entry.SwipeNormalizedVector = {way.x >= 0 ? 1 : -1, 0};
    }
}

// The push grows from 0 at the edge of the dead zone to 1 one radius further out. At 200 dots per
// inch the dead zone is 10 pixels and the radius 40, so a way of 30 pixels gives (30 - 10) / 40 =
// 0.5.
Vector2 InputManager::JoystickOf(Vector2 way) const {
    float dead = _dpi > 0 ? _dpi * TouchJoystickDeadZoneRadius : _screen.x * TouchJoystickDeadZoneRadiusRatio;
    return Normalized(way) * std::clamp((glm::length(way) - dead) / GetTouchJoystickScreenPixelRadius(), 0.f, 1.f);
}

const InputManager::TouchInputEntry* InputManager::GetTouchInput(int finger) const {
    return finger >= 0 && finger < MaxInputs ? &_inputs[size_t(finger)] : nullptr;
}
Vector2 InputManager::GetTouchJoystick(int finger) const {
    const TouchInputEntry* entry = GetTouchInput(finger);
    return entry ? entry->Joystick : Vector2(0, 0);
}
InputManager::SwipeDirections InputManager::GetTouchSwipe(int finger) const {
    const TouchInputEntry* entry = GetTouchInput(finger);
    return entry ? entry->SwipeDirection : SwipeDirections::None;
}
float InputManager::GetTouchJoystickScreenPixelRadius() const {
    return _dpi > 0 ? _dpi * TouchJoystickRadius : _screen.x * TouchJoystickRadiusRatio;
}
// Where the stick is fully pushed, plus a tenth: 55 pixels at 200 dots per inch.
float InputManager::GetMaxScreenTouchJoystickDistance() const {
    constexpr float inches = TouchJoystickRadius + TouchJoystickDeadZoneRadius;
    constexpr float share = TouchJoystickRadiusRatio + TouchJoystickDeadZoneRadiusRatio;
    return (_dpi > 0 ? _dpi * inches : _screen.x * share) * 1.1f;
}

// ---- steering ----

float InputManager::AxisWithoutWheel(std::string_view name) const { return ShownWheel() ? 0 : _player.GetAxis(name); }

// A button counts as a full push while its value is above 0, so both together cancel out. The
// clamp keeps a key and a button for the same side at 1.
float InputManager::GetAxisX() const {
    float axis = AxisWithoutWheel("Horizontal");
    RunUi::TouchControls controls = RunUi::Current().Controls();
    if (controls.Left && controls.Left->Value() > 0) axis -= 1;
    if (controls.Right && controls.Right->Value() > 0) axis += 1;
    return std::clamp(axis, -1.f, 1.f);
}

Vector2 InputManager::GetWheelDirection() const {
    const InputWheel* wheel = ShownWheel();
    return wheel ? Vector2(std::cos(wheel->Angle()), std::sin(wheel->Angle())) : Vector2(0, 0);
}

// True for as long as an input is held, where HasPressedKick answers the press itself. Neither
// asks PlayerData.
bool InputManager::IsPressingSweat() const {
    const ButtonExtension* button = RunUi::Current().Controls().SweatPack;
    return Input::IsButtonHeld("Thrust") || Input::IsMouseHeld(SecondHand) || (button && button->IsPressed());
}

bool InputManager::HasPressedKick() const {
    const ButtonExtension* button = RunUi::Current().Controls().Kick;
    return Input::IsButtonDown("Thrust") || Input::IsMouseDown(SecondHand) || (button && button->IsDown());
}

void InputManager::UpdateKeyRepeat(float& keyRepeat, std::string_view action) const {
    // The value falls below 0 for one call per repeat: from 0.01 a frame of 0.02 s gives -0.01,
    // and the next call while held sets 0.15.
    if (_player.GetButtonDown(action))
        keyRepeat = 0.5f;
    else if (_player.GetButton(action))
        keyRepeat = keyRepeat >= 0 ? keyRepeat - Time::Delta() : 0.15f;
    else
        keyRepeat = 0;
}
