/*
 * Turns input events into lines of text and back. One table of forms serves both ways: Parse tries
 * the forms that share the line's first word, and Read takes the line apart by the parts of the
 * form, while ToText writes the same parts out. Codes appear as the names listed in the
 * enumerations.
 */
#include "engine/input/InputEvent.h"

#include "engine/core/Registry.h"
#include "engine/data/Json.h"

ENUMERATION(engine::KeyCode, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, One,
            Two, Three, Four, Five, Six, Seven, Eight, Nine, Zero, Return, Escape, Backspace, Tab, Space, F1, F2, F3,
            F4, F5, F6, F7, F8, F9, F10, F11, F12, Insert, Home, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
            KeypadEnter, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9, Keypad0,
            LeftControl, LeftShift, LeftAlt, LeftMeta, RightControl, RightShift, RightAlt, RightMeta)
ENUMERATION(engine::MouseButton, Left, Right, Middle)
ENUMERATION(engine::PadButton, A, B, X, Y, Back, Guide, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up,
            Down, Left, Right, StickUp, StickDown, StickLeft, StickRight, LeftTrigger, RightTrigger)
ENUMERATION(engine::PadAxis, LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger)

namespace engine {

namespace {
using Kind = InputEvent::Kind;

// The parts of a line: %c a code with a name, %n a slot, %p a place, %v a value, %t the rest as text.
struct Form {
    Kind What;
    std::string_view Text;
};
// ToText relies on finding a row for every Kind, so a new Kind needs one here. Forms with the same
// first word must differ in a fixed word, by which Read tells them apart.
constexpr Form Forms[] = {
    {Kind::KeyDown, "key down %c"},
    {Kind::KeyUp, "key up %c"},
    {Kind::KeyAgain, "key again %c"},
    {Kind::TouchDown, "touch %n down %p"},
    {Kind::TouchMove, "touch %n move %p"},
    {Kind::TouchUp, "touch %n up %p"},
    {Kind::TouchCancel, "touch %n cancel %p"},
    {Kind::MouseDown, "mouse down %c %p"},
    {Kind::MouseMove, "mouse move %p"},
    {Kind::MouseUp, "mouse up %c %p"},
    {Kind::Wheel, "wheel %v"},
    {Kind::Text, "text %t"},
    {Kind::Unfinished, "unfinished %t"},
    {Kind::PadDown, "pad down %c"},
    {Kind::PadUp, "pad up %c"},
    {Kind::PadAxis, "pad axis %c %v"},
};

// The same name means different codes: Left is 0 for the mouse, 13 on the pad and 80 on the
// keyboard. Kinds without a code also end in the default, but their forms have no %c to ask for
// it.
const EnumInfoTable& NamesFor(Kind what) {
    switch (what) {
        case Kind::MouseDown:
        case Kind::MouseUp: return EnumerationOf<MouseButton>();
        case Kind::PadDown:
        case Kind::PadUp: return EnumerationOf<PadButton>();
        case Kind::PadAxis: return EnumerationOf<PadAxis>();
        default: return EnumerationOf<KeyCode>();
    }
}

// The space after the word stays in the text, and at the end the word is empty.
std::string_view NextWord(std::string_view& text) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    std::string_view word = text.substr(0, text.find(' '));
    text.remove_prefix(word.size());
    return word;
}

float ReadNumber(std::string_view& text) {
    std::string_view word = NextWord(text);
    std::optional<double> number = ParseNumber(word);
    // Checked as a float, since a number such as 1e300 is finite as a double but not after the
    // conversion.
    if (!number || !std::isfinite(float(*number))) throw std::runtime_error(fmt::format("\"{}\" is no number", word));
    return float(*number);
}

int ReadSlot(std::string_view& text) {
    float slot = ReadNumber(text);
    // The range takes in the virtual finger, 11, and the mouse, 12.
    if (slot < 0 || slot > 12) throw std::runtime_error("touches have the numbers 0 to 12");
    return int(slot);
}

int ReadCode(std::string_view& text, const EnumInfoTable& names) {
    std::string_view word = NextWord(text);
    std::optional<int64_t> number = names.Parse(word);
    if (!number) throw std::runtime_error(fmt::format("there is no {} \"{}\"", names.Name, word));
    return int(*number);
}

// False when the text is of another form.
bool Read(std::string_view text, const Form& form, InputEvent& event) {
    // Starts afresh, because a form that did not fit may have left values: "touch 1 up 0 0" first
    // sets the slot under the form for down.
    event = {form.What};
    for (std::string_view rest = form.Text; !rest.empty();) {
        // Only a different fixed word gives false; a bad name or number throws, so that the reason
        // reaches the user. For %t just one space is dropped, and any further ones belong to the
        // text.
        std::string_view part = NextWord(rest);
        if (part == "%c")
            event.Code = ReadCode(text, NamesFor(form.What));
        else if (part == "%n")
            event.Code = ReadSlot(text);
        else if (part == "%p")
            event.Place.x = ReadNumber(text), event.Place.y = ReadNumber(text);
        else if (part == "%v")
            event.Value = ReadNumber(text);
        else if (part == "%t")
            event.Typed = text.substr(std::min<size_t>(1, text.size())), text = {};
        else if (NextWord(text) != part)
            return false;
    }
    if (std::string_view more = NextWord(text); !more.empty())
        throw std::runtime_error(fmt::format("\"{}\" is too much", more));
    return true;
}
}  // namespace

// The text must not begin with a space, or its first word is empty and fits no form.
InputEvent InputEvent::Parse(std::string_view text) {
    InputEvent event{};
    for (const Form& form : Forms)
        if (text.substr(0, text.find(' ')) == form.Text.substr(0, form.Text.find(' ')) && Read(text, form, event))
            return event;
    throw std::runtime_error(fmt::format("\"{}\" is no input event", text));
}

std::string InputEvent::ToText() const {
    const Form& form = *std::find_if(std::begin(Forms), std::end(Forms), [&](const Form& f) { return f.What == What; });
    std::string text;
    for (std::string_view rest = form.Text; !rest.empty();) {
        std::string_view part = NextWord(rest);
        // An empty Typed leaves a space at the end, which Parse reads back as empty text.
        if (!text.empty()) text += ' ';
        if (part == "%c")
            text += NamesFor(What).ToText(Code);
        else if (part == "%n")
            text += std::to_string(Code);
        else if (part == "%p")
            text += NumberText(Place.x) + " " + NumberText(Place.y);
        else if (part == "%v")
            text += NumberText(Value);
        else if (part == "%t")
            text += Typed;
        else
            text += part;
    }
    return text;
}

}  // namespace engine
