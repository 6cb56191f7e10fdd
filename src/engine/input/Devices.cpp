/*
 * Collects SDL's events as InputEvents and feeds them to Input once a frame. Poll translates them
 * through the Add overloads into Happened, and Read, which joins the loop's input phase, hands
 * them on and empties the list. While a recording plays, its events take the place of the
 * collected ones. Finger slots and opened pads last from event to event. Text entry and the
 * pointer's place are handled here too.
 */
#include "engine/input/Devices.h"

#include <cstdlib>

#include <SDL.h>

#include "engine/core/Loop.h"
#include "engine/input/InputBindings.h"
#include "engine/input/InputFile.h"
#include "engine/render/Window.h"

namespace engine {

namespace {
using Kind = InputEvent::Kind;
constexpr int FingerSlots = 11;

// The system's numbers of the fingers that are down, by slot. A new finger takes the lowest free one.
std::array<std::optional<SDL_FingerID>, FingerSlots> Fingers;
// Opened handles, owned here: ClosePad or Close gives them back.
std::vector<SDL_GameController*> Pads;
std::vector<InputEvent> Happened;  // since the last frame

// A place in the window's own measure, from the upper left, as shares from the lower left.
Vector2 Place(int x, int y) {
    // One by one, so that nothing is divided by zero without a window. At a height of 600, y = 150
    // becomes 0.75.
    int width = 1, height = 1;
    if (SDL_Window* window = SDL_GL_GetCurrentWindow()) SDL_GetWindowSize(window, &width, &height);
    return {float(x) / float(width), 1 - float(y) / float(height)};
}

void Add(std::vector<InputEvent>& events, const SDL_TouchFingerEvent& finger) {
    if (SDL_GetTouchDeviceType(finger.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;  // a touch pad moves the mouse
    auto slot = std::find(Fingers.begin(), Fingers.end(), finger.fingerId);
    // Only a finger going down may take a free slot. Moves and lifts of an unknown finger find
    // none and are dropped, as is a new finger when the slots are full.
    if (slot == Fingers.end() && finger.type == SDL_FINGERDOWN)
        slot = std::find(Fingers.begin(), Fingers.end(), std::nullopt);
    if (slot == Fingers.end()) return;
    *slot = finger.fingerId;
    Kind kind = finger.type == SDL_FINGERDOWN ? Kind::TouchDown
                : finger.type == SDL_FINGERUP ? Kind::TouchUp
                                              : Kind::TouchMove;
    // Frees the slot for the next finger; its index below is still the one of this finger.
    if (kind == Kind::TouchUp) slot->reset();
    events.push_back({kind, int(slot - Fingers.begin()), {finger.x, 1 - finger.y}});
}

bool IsForFullScreen(const SDL_Keysym& key) {
    if (key.scancode == SDL_SCANCODE_RETURN && key.mod & KMOD_ALT) return true;
    const InputBindings::Button* button = InputBindings::Get().Buttons.Find("FullScreen");
    return button && std::ranges::count(button->Keys, KeyCode(key.scancode));
}

// Keys count by their place. In a text field shortcuts go by the letters of the layout, if it has Latin ones.
int CodeOf(const SDL_Keysym& key) {
    bool isLetter = key.sym >= SDLK_a && key.sym <= SDLK_z;
    // Both SDL's letters and its scancodes run from A to Z without gaps, so the distance from "a"
    // carries over.
    return isLetter && SDL_IsTextInputActive() ? SDL_SCANCODE_A + key.sym - SDLK_a : key.scancode;
}

void Add(std::vector<InputEvent>& events, const SDL_KeyboardEvent& key) {
    if (IsForFullScreen(key.keysym)) {
        // Repeats and the release are swallowed as well, so that the game does not see part of
        // this key press.
        if (key.type == SDL_KEYDOWN && !key.repeat) Window::ToggleFullScreen();
        return;
    }
    events.push_back({key.type == SDL_KEYUP ? Kind::KeyUp
                      : key.repeat          ? Kind::KeyAgain
                                            : Kind::KeyDown,
                      CodeOf(key.keysym)});
}

void Add(std::vector<InputEvent>& events, const SDL_MouseButtonEvent& mouse) {
    // SDL counts left 1, middle 2, right 3; here right is 1 and middle 2. Buttons above these are
    // dropped.
    int button = mouse.button == SDL_BUTTON_LEFT ? 0 : mouse.button == SDL_BUTTON_RIGHT ? 1 : 2;
    if (mouse.button > SDL_BUTTON_RIGHT) return;
    events.push_back(
        {mouse.type == SDL_MOUSEBUTTONDOWN ? Kind::MouseDown : Kind::MouseUp, button, Place(mouse.x, mouse.y)});
}

// Most pad events name a pad by this instance id, which is not the index it was opened with.
SDL_JoystickID IdOf(SDL_GameController* pad) { return SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad)); }

// All pads play as one. Of each axis the strongest push counts, or a pad that only trembles would take the steering.
void Add(std::vector<InputEvent>& events, const SDL_ControllerAxisEvent& pushed) {
    // The sender counts with the value in its event, the others with their present state. If one
    // pad trembles at 200 while another holds -20000, the latter is passed on.
    int strongest = pushed.value;
    for (SDL_GameController* pad : Pads) {
        int push = SDL_GameControllerGetAxis(pad, SDL_GameControllerAxis(pushed.axis));
        if (IdOf(pad) != pushed.which && std::abs(push) > std::abs(strongest)) strongest = push;
    }
    bool isUpright = pushed.axis == SDL_CONTROLLER_AXIS_LEFTY || pushed.axis == SDL_CONTROLLER_AXIS_RIGHTY;
    // The lowest value, -32768, would fall slightly below -1. SDL's upright axes grow downwards,
    // so their sign is turned below.
    float value = std::max(float(strongest) / 32767, -1.f);
    events.push_back({Kind::PadAxis, pushed.axis, {}, isUpright ? -value : value});
}

// And a button is up when none of them holds it.
void Add(std::vector<InputEvent>& events, const SDL_ControllerButtonEvent& button) {
    bool isHeldElsewhere = std::ranges::any_of(Pads, [&](SDL_GameController* pad) {
        return IdOf(pad) != button.which && SDL_GameControllerGetButton(pad, SDL_GameControllerButton(button.button));
    });
    if (button.type == SDL_CONTROLLERBUTTONDOWN)
        events.push_back({Kind::PadDown, button.button});
    else if (!isHeldElsewhere)
        events.push_back({Kind::PadUp, button.button});
}

void ClosePad(SDL_JoystickID id) {
    std::erase_if(Pads, [&](SDL_GameController* pad) {
        // The id has to be read before the pad is closed.
        bool isGone = IdOf(pad) == id;
        if (isGone) SDL_GameControllerClose(pad);
        return isGone;
    });
}

// The library lets go of the keys when the window loses the focus, but not of the mouse's buttons. What the left one
// held is not clicked by that.
void ReleaseMouse(std::vector<InputEvent>& events) {
    const Vector2 place = Input::MousePosition() / Input::ScreenSize();
    // Goes ahead of the MouseUps, so that the press is called off before its button comes up.
    events.push_back({Kind::TouchCancel, Touch::Mouse, place});
    for (int button = 0; button < 3; ++button)
        if (Input::IsMouseHeld(button)) events.push_back({Kind::MouseUp, button, place});
}

void Add(std::vector<InputEvent>& events, const SDL_Event& event) {
    // Does not end the handling: the same event goes on to Window::Handle below.
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) ReleaseMouse(events);
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP: return Add(events, event.key);
        case SDL_TEXTINPUT: return events.push_back({Kind::Text, 0, {}, 0, event.text.text});
        case SDL_TEXTEDITING: return events.push_back({Kind::Unfinished, 0, {}, 0, event.edit.text});
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: return Add(events, event.tfinger);
        case SDL_MOUSEMOTION: return events.push_back({Kind::MouseMove, 0, Place(event.motion.x, event.motion.y)});
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: return Add(events, event.button);
        case SDL_MOUSEWHEEL: return events.push_back({Kind::Wheel, 0, {}, event.wheel.preciseY});
        // `which` is a device index here, but an instance id when a pad is removed.
        case SDL_CONTROLLERDEVICEADDED:
            if (SDL_GameController* pad = SDL_GameControllerOpen(event.cdevice.which)) Pads.push_back(pad);
            return;
        case SDL_CONTROLLERDEVICEREMOVED: return ClosePad(event.cdevice.which);
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: return Add(events, event.cbutton);
        case SDL_CONTROLLERAXISMOTION: return Add(events, event.caxis);
        default: return Window::Handle(event);
    }
}

void Poll() {
    for (SDL_Event event; SDL_PollEvent(&event);) Add(Happened, event);
}

const bool haveDevicesJoined = [] {
    Loop::Join(Loop::Phase::Input, -1, Devices::Read);
    return true;
}();
}  // namespace

// SDL announces pads that are already connected as added, so they are opened through Add like
// later ones.
void Devices::Open() { SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); }
void Devices::Close() {
    // The pads must be closed before their subsystem is shut down.
    for (SDL_GameController* pad : std::exchange(Pads, {})) SDL_GameControllerClose(pad);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void Devices::Read() {
    // Polls during playback too, since window events and pads coming or going still need handling;
    // only the collected input is replaced.
    Poll();
    if (InputFile::IsPlaying()) Happened = InputFile::Next();
    for (const InputEvent& event : Happened) {
        InputFile::Add(event);
        Input::Feed(event);
    }
    Happened.clear();
}

void Devices::Wait() {
    // The null pointer leaves the event in the queue for Poll. It waits 250 milliseconds at most,
    // and what Poll collects stays until the next Read.
    SDL_WaitEventTimeout(nullptr, 250);
    Poll();
}

void Devices::StartTyping(const Rect& caret) {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (!window) return;
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    // From pixels to the window's own measure. With 1200 pixels in a window 600 high the scale is
    // 0.5, and a caret whose top is at 200 from below gets y = 500 from above.
    float scale = float(height) / Window::PixelSize().y;
    SDL_Rect area{int(caret.Min.x * scale), height - int(caret.Max().y * scale), int(caret.Width() * scale),
                  int(caret.Height() * scale)};
    SDL_SetTextInputRect(&area);
    // Started only once, so this can be called again whenever the caret moves.
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}
void Devices::StopTyping() { SDL_StopTextInput(); }

void Devices::ShowPointer(Vector2 place) {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (!window) return;
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    if (std::getenv("WAYLAND_DISPLAY")) SDL_ShowCursor(SDL_DISABLE);  // there only a hidden arrow can be moved
    // The reverse of Place: shares from the lower left become window coordinates from the upper
    // left.
    SDL_WarpMouseInWindow(window, int(place.x * float(width)), int((1 - place.y) * float(height)));
    SDL_ShowCursor(SDL_ENABLE);
}

}  // namespace engine
