/*
 * Keeps one State of what is pressed, touched and typed, and answers questions about it. Feed puts
 * events into Coming; once a frame the function joined to the input phase forgets the last frame's
 * marks, swaps the two lists, applies what arrived in order, and then lets bound keys and pad
 * buttons move the pointer. The questions only read the result, so a fed event shows no earlier
 * than the next input step. Names of axes and buttons are looked up in InputBindings.
 */
#include "engine/input/Input.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/input/Devices.h"
#include "engine/input/InputBindings.h"
#include "engine/render/Window.h"

namespace engine {

namespace {
using Kind = InputEvent::Kind;
constexpr float StickPressed = 0.5f;  // from here on a stick or trigger counts as a button
constexpr float PointerSpeed = 0.8f;  // screen heights per second, when keys or a pad move the mouse

// The two marks last one frame. A tap that fits between two frames leaves IsHeld false with both
// marks set.
struct Press {
    bool IsHeld = false, WentDown = false, WentUp = false;
};

struct State {
    std::array<Press, 512> Keys;
    std::array<Press, 3> Mouse;
    std::array<Press, 32> Pad;
    // The last value of each axis stays until another event changes it; StartFrame leaves it
    // alone.
    std::array<float, 6> PadAxes{};
    std::vector<Touch> Touches;
    Vector2 MousePlace{0, 0};  // share of the window
    float Wheel = 0;
    bool AnyDown = false;

    std::optional<Vector2> VirtualPlace;  // while the virtual finger is down
    bool PointerIsPressed = false;        // by a key or the pad
    bool KeyboardIsTaken = false;
    // Kept apart from Keys, which get no presses of them while an input field has the keyboard,
    // though shortcuts still need them.
    std::array<bool, 8> Modifiers{};
    std::vector<Keystroke> Typed;

    // ApplyTouch also puts back here what has to wait, so the list being applied must be the other
    // one.
    std::vector<InputEvent> Coming;   // for the next frame
    std::vector<InputEvent> Arrived;  // while they are applied; the two lists take turns and keep their memory
    float DotsPerInch = 0;

    void StartFrame();
    void Apply(const InputEvent& event);
    void MovePointerByButtons();

private:
    bool IsControlHeld() const;
    void ApplyKey(const InputEvent& event);
    void ApplyTouch(const InputEvent& event);
    void ApplyMouse(const InputEvent& event);
    void ApplyPadAxis(PadAxis axis, float value);
    void SetPadButton(int button, bool down);
    void Change(Press& press, bool down);
};
State& All() {
    static State state;
    return state;
}

// A negative code turns into a huge size_t, so one comparison covers both ends; any code outside
// the array reads as a press that never happened.
template <size_t N>
const Press& At(const std::array<Press, N>& presses, int code) {
    static const Press none;
    return size_t(code) < N ? presses[size_t(code)] : none;
}

bool IsOver(const Touch& touch) { return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled; }

Vector2 ToPixels(Vector2 share) { return share * Input::ScreenSize(); }

void State::StartFrame() {
    auto forget = [](Press& press) { press.WentDown = press.WentUp = false; };
    std::for_each(Keys.begin(), Keys.end(), forget);
    std::for_each(Mouse.begin(), Mouse.end(), forget);
    std::for_each(Pad.begin(), Pad.end(), forget);
    // Ended touches have had their frame and go now. This must come before the phases are reset,
    // or they would stay on as Stationary.
    std::erase_if(Touches, IsOver);
    for (Touch& touch : Touches) touch.Phase = TouchPhase::Stationary;
    Typed.clear();
    Wheel = 0;
    AnyDown = false;
}

void State::Apply(const InputEvent& event) {
    switch (event.What) {
        case Kind::KeyDown:
        case Kind::KeyUp:
        case Kind::KeyAgain: return ApplyKey(event);
        case Kind::TouchDown:
        case Kind::TouchMove:
        case Kind::TouchUp:
        case Kind::TouchCancel: return ApplyTouch(event);
        case Kind::MouseDown:
        case Kind::MouseMove:
        case Kind::MouseUp: return ApplyMouse(event);
        case Kind::Wheel: Wheel += event.Value; return;
        case Kind::Text:
            // With a shortcut the layouts of some scripts also send its letter.
            if (KeyboardIsTaken && !IsControlHeld()) Typed.push_back({Keystroke::Kind::Text, event.Typed});
            return;
        case Kind::Unfinished:
            if (KeyboardIsTaken) Typed.push_back({Keystroke::Kind::Unfinished, event.Typed});
            return;
        case Kind::PadDown:
        case Kind::PadUp: return SetPadButton(event.Code, event.What == Kind::PadDown);
        case Kind::PadAxis: return ApplyPadAxis(PadAxis(event.Code), event.Value);
    }
}

// Only a change counts: a second down while held leaves no new mark. The other mark is not
// cleared, so down and up in one frame show as both.
void State::Change(Press& press, bool down) {
    if (press.IsHeld == down) return;
    press.IsHeld = down;
    (down ? press.WentDown : press.WentUp) = true;
    AnyDown |= down;
}

bool IsForEverybody(KeyCode key) { return key == KeyCode::Escape || (key >= KeyCode::F1 && key <= KeyCode::F12); }

// The modifiers are in their order: control, shift, alt and meta on the left, then the same on the right. Control and
// alt together are AltGr on some systems, and that types.
bool State::IsControlHeld() const { return (Modifiers[0] || Modifiers[4]) && !Modifiers[2] && !Modifiers[6]; }

void State::ApplyKey(const InputEvent& event) {
    auto key = KeyCode(event.Code);
    bool down = event.What != Kind::KeyUp;
    bool isModifier = key >= KeyCode::LeftControl && key <= KeyCode::RightMeta;
    // LeftControl is 224, so it has index 0, and RightAlt, 230, has index 6.
    if (isModifier) Modifiers[size_t(key) - size_t(KeyCode::LeftControl)] = down;
    // Only presses are kept from the others. Releases go on to Change, which ignores them when the
    // key does not count as held.
    if (KeyboardIsTaken && down && !IsForEverybody(key)) {
        if (!isModifier)
            Typed.push_back({Keystroke::Kind::Key, {}, key, Modifiers[1] || Modifiers[5], IsControlHeld()});
        return;
    }
    // A repeat is no press: a key still held when the field lets go of the keyboard does not go
    // down anew.
    if (event.What != Kind::KeyAgain && size_t(key) < Keys.size()) Change(Keys[size_t(key)], down);
}

// In each frame a touch shows one phase. What follows too quickly waits for the next frame, so that a
// short tap is seen to begin and to end.
void State::ApplyTouch(const InputEvent& event) {
    auto touch = std::find_if(Touches.begin(), Touches.end(), [&](const Touch& t) { return t.Slot == event.Code; });
    bool isKnown = touch != Touches.end();
    bool isUp = event.What == Kind::TouchUp || event.What == Kind::TouchCancel;
    // Once one event of a slot waits, the later ones wait too, or they would overtake it. With
    // down, up, down in one frame, the first frame shows Began, the second Ended, and the third
    // Began again.
    bool othersWait =
        std::any_of(Coming.begin(), Coming.end(), [&](const InputEvent& e) { return e.Code == event.Code; });
    if (othersWait || (isKnown && (IsOver(*touch) || (touch->Phase == TouchPhase::Began && isUp))))
        return Coming.push_back(event);

    Vector2 place = ToPixels(event.Place);
    // A down for a slot that is already touching counts as a move. A move or an up for an unknown
    // slot does nothing, which is how mouse moves without the left button leave no touch.
    if (event.What == Kind::TouchDown && !isKnown) {
        Touches.push_back({event.Code, place, TouchPhase::Began});
        AnyDown |= event.Code != Touch::VirtualFinger;
    } else if (isKnown) {
        if (isUp)
            touch->Phase = event.What == Kind::TouchUp ? TouchPhase::Ended : TouchPhase::Cancelled;
        else if (touch->Phase == TouchPhase::Stationary && place != touch->Position)
            touch->Phase = TouchPhase::Moved;
        // A touch that began in this frame takes the new place too, but keeps its phase.
        touch->Position = place;
    }
}

void State::ApplyMouse(const InputEvent& event) {
    MousePlace = event.Place;
    if (event.What != Kind::MouseMove && size_t(event.Code) < Mouse.size())
        Change(Mouse[size_t(event.Code)], event.What == Kind::MouseDown);
    // Moves have the code 0, which is also Left, so they pass here along with the left button's
    // own events.
    if (event.Code != int(MouseButton::Left)) return;
    // The left button is a finger, for all that reads touches alone.
    Kind kind = event.What == Kind::MouseDown ? Kind::TouchDown
                : event.What == Kind::MouseUp ? Kind::TouchUp
                                              : Kind::TouchMove;
    ApplyTouch({kind, Touch::Mouse, event.Place});
}

// Each event sets both directions of the left stick, so a jump from -0.8 to 0.7 releases StickLeft
// and presses StickRight at once. Exactly 0.5 does not press yet. The right stick only stores its
// value.
void State::ApplyPadAxis(PadAxis axis, float value) {
    if (size_t(axis) >= PadAxes.size()) return;
    PadAxes[size_t(axis)] = value;
    switch (axis) {
        case PadAxis::LeftX:
            SetPadButton(int(PadButton::StickLeft), value < -StickPressed);
            return SetPadButton(int(PadButton::StickRight), value > StickPressed);
        case PadAxis::LeftY:
            SetPadButton(int(PadButton::StickDown), value < -StickPressed);
            return SetPadButton(int(PadButton::StickUp), value > StickPressed);
        case PadAxis::LeftTrigger: return SetPadButton(int(PadButton::LeftTrigger), value > StickPressed);
        case PadAxis::RightTrigger: return SetPadButton(int(PadButton::RightTrigger), value > StickPressed);
        default: return;
    }
}

void State::SetPadButton(int button, bool down) {
    if (size_t(button) < Pad.size()) Change(Pad[size_t(button)], down);
}

// Whoever has no mouse reaches every button of the screen all the same.
void State::MovePointerByButtons() {
    // Runs after the frame's events, so Axis and IsButtonDown already see them.
    Vector2 push(Input::Axis("PointerHorizontal"), Input::Axis("PointerVertical"));
    if (push != Vector2(0, 0)) {
        Vector2 size = Input::ScreenSize();
        // The push is in screen heights but places are shares, so the horizontal part is scaled by
        // the window's shape. At 1920 by 1080, a full push for a second covers 0.8 of the height
        // or 0.45 of the width, 864 pixels either way.
        Vector2 way = push * PointerSpeed * Time::RealDelta() * Vector2(size.y / size.x, 1);
        Apply({Kind::MouseMove, 0, glm::clamp(MousePlace + way, Vector2(0, 0), Vector2(1, 1))});
        Devices::ShowPointer(MousePlace);
    }
    // Apply is called directly, so the press works in this same frame. After a quick tap the
    // release below follows at once, and ApplyTouch keeps the touch's end for the next frame.
    if (Input::IsButtonDown("PointerPress")) {
        PointerIsPressed = true;
        Apply({Kind::MouseDown, int(MouseButton::Left), MousePlace});
    }
    // Its key is never seen to go up when the press has given the keyboard to an input field.
    if (PointerIsPressed && !Input::IsButtonHeld("PointerPress")) {
        PointerIsPressed = false;
        Apply({Kind::MouseUp, int(MouseButton::Left), MousePlace});
    }
}

const bool hasInputJoined = [] {
    Loop::Join(Loop::Phase::Input, 0, [] {
        State& all = All();
        all.StartFrame();
        // Arrived was emptied at the end of the last round, so Coming starts empty and collects
        // for the next frame. Without that clear, old events would come back with the swap.
        std::swap(all.Coming, all.Arrived);
        for (const InputEvent& event : all.Arrived) all.Apply(event);
        all.Arrived.clear();
        all.MovePointerByButtons();
    });
    return true;
}();

void TellMissing(std::string_view kind, std::string_view name) {
    // Without any, the file could not be read, and that has been said.
    if (!InputBindings::Get().Buttons.empty()) Log::ErrorOnce("input.json has no {} {}", kind, name);
}

// Whether any of the bound keys and buttons has this flag.
bool IsAny(std::string_view name, bool Press::* flag) {
    const InputBindings::Button* button = InputBindings::Get().Buttons.Find(name);
    if (!button) {
        TellMissing("button", name);
        return false;
    }
    // The flag is a pointer to a member, so the same search serves for both going down and being
    // held.
    return std::any_of(button->Keys.begin(), button->Keys.end(),
                       [&](KeyCode key) { return At(All().Keys, int(key)).*flag; }) ||
           std::any_of(button->Pad.begin(), button->Pad.end(),
                       [&](PadButton pad) { return At(All().Pad, int(pad)).*flag; });
}
}  // namespace

// The span looks into the list itself, so it should not be kept beyond the frame.
std::span<const Touch> Input::Touches() { return All().Touches; }

// The first call finds no earlier place and feeds a down, later ones feed moves. Pixels become a
// share of the window here, as events carry shares.
void Input::HoldVirtualFinger(Vector2 position) {
    Vector2 place = position / ScreenSize();
    Kind kind = std::exchange(All().VirtualPlace, place) ? Kind::TouchMove : Kind::TouchDown;
    Feed({kind, Touch::VirtualFinger, place});
}
// Taking the place out makes a second release do nothing.
void Input::ReleaseVirtualFinger() {
    if (auto place = std::exchange(All().VirtualPlace, {})) Feed({Kind::TouchUp, Touch::VirtualFinger, *place});
}

Vector2 Input::MousePosition() { return ToPixels(All().MousePlace); }
float Input::MouseWheel() { return All().Wheel; }
bool Input::IsMouseDown(int button) { return At(All().Mouse, button).WentDown; }
bool Input::IsMouseHeld(int button) { return At(All().Mouse, button).IsHeld; }
bool Input::IsMouseUp(int button) { return At(All().Mouse, button).WentUp; }

bool Input::IsKeyDown(KeyCode key) { return At(All().Keys, int(key)).WentDown; }
bool Input::IsKeyHeld(KeyCode key) { return At(All().Keys, int(key)).IsHeld; }
bool Input::IsAnyDown() { return All().AnyDown; }

float Input::Axis(std::string_view name) {
    const InputBindings::Axis* axis = InputBindings::Get().Axes.Find(name);
    if (!axis) {
        TellMissing("axis", name);
        return 0;
    }
    State& all = All();
    // One that went down and up between two frames has its frame too.
    auto counts = [](const Press& press) { return press.IsHeld || press.WentDown; };
    auto isHeld = [&](const std::vector<KeyCode>& keys, const std::vector<PadButton>& buttons) {
        return std::any_of(keys.begin(), keys.end(), [&](KeyCode key) { return counts(At(all.Keys, int(key))); }) ||
               std::any_of(buttons.begin(), buttons.end(),
                           [&](PadButton pad) { return counts(At(all.Pad, int(pad))); });
    };
    // Both sides held cancel out to 0; several keys of one side still count as 1.
    float value = float(isHeld(axis->Positive, axis->PadPositive)) - float(isHeld(axis->Negative, axis->PadNegative));
    if (axis->Wheel) value += all.Wheel;
    for (PadAxis pad : axis->Pad) {
        float push = all.PadAxes.at(size_t(pad));
        // Beyond the dead zone the whole value counts, without rescaling: with a zone of 0.2, a
        // push of 0.19 adds nothing and 0.3 adds 0.3.
        if (std::abs(push) > axis->DeadZone) value += push;
    }
    // Keys, wheel and sticks add up, so a key with a stick at 0.6 makes 1.6 and is cut to 1.
    return std::clamp(value, -1.f, 1.f);
}
bool Input::IsButtonDown(std::string_view name) { return IsAny(name, &Press::WentDown); }
bool Input::IsButtonHeld(std::string_view name) { return IsAny(name, &Press::IsHeld); }

Vector2 Input::ScreenSize() { return Window::PixelSize(); }
float Input::DotsPerInch() { return All().DotsPerInch; }
void Input::SetDotsPerInch(float dots) { All().DotsPerInch = dots; }

void Input::TakeKeyboard(const Rect& caret) {
    State& all = All();
    // Only the first call forgets the keys, so that none stays held for the others; a further call
    // just passes on the new caret. Modifiers are kept, so a control key already down still makes
    // shortcuts.
    if (!std::exchange(all.KeyboardIsTaken, true)) all.Keys = {};
    Devices::StartTyping(caret);
}
void Input::ReleaseKeyboard() {
    if (std::exchange(All().KeyboardIsTaken, false)) Devices::StopTyping();
}
std::span<const Keystroke> Input::Typed() { return All().Typed; }

void Input::Feed(const InputEvent& event) { All().Coming.push_back(event); }
void Input::Feed(std::string_view event) { Feed(InputEvent::Parse(event)); }
// The whole State starts anew, including waiting events and DotsPerInch, which is 0 again. No key
// shows as having gone up.
void Input::Clear() { All() = {}; }

}  // namespace engine
