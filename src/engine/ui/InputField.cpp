/*
 * Lets one field at a time take keystrokes and edit its text with a caret and a selection. Focus
 * creates the Editing state and an element for the marks beside the label; Unfocus takes both away
 * and reports the end. OnFrame passes keystrokes to Take, and typing as well as deleting goes
 * through Replace, which updates the UTF-16 working copy and the UTF-8 _text together and
 * notifies. OnLateFrame then scrolls the label and places the marks by its character layout. The
 * methods for keys and places rely on _editing, so they need the focus first.
 */
#include "engine/ui/InputField.h"

#include <SDL_clipboard.h>
#include <unicode/brkiter.h>

#include "engine/core/Time.h"
#include "engine/data/TextFormat.h"
#include "engine/input/KeyCodes.h"
#include "engine/render/DrawList.h"
#include "engine/ui/Canvas.h"

namespace engine {

// Caret and selection, behind the letters.
class InputMarks : public Graphic {
public:
    InputMarks() { ReceivesPointer = false; }
    void Show(std::vector<Rect> selection, Rect caret) {
        // Called in each late frame of editing; only a real difference causes a new drawing.
        if (selection == _selection && caret == _caret) return;
        _selection = std::move(selection);
        _caret = caret;
        Recolored();
    }
    void Draw(DrawList& list) override {
        for (const Rect& part : _selection) list.AddRectangle(part, GetColor().WithAlpha(GetColor().A * 0.35f));
        // A caret without width is the hidden half of a blink.
        if (_caret.Size.x > 0) list.AddRectangle(_caret, GetColor());
    }

private:
    std::vector<Rect> _selection;
    Rect _caret;
};

// Lives from Focus to Unfocus. Places count UTF-16 units, from 0 before the first to the size of
// the text after the last.
struct InputField::Editing {
    std::u16string Text;
    size_t Caret = 0, Anchor = 0;  // the selection lies between them
    std::u16string Unfinished;     // of an input method, at the caret
    double CaretMoved = 0;
    Ref<InputMarks> Marks;
    Vector2 Home{0, 0};  // where the label stands while its text fits

    size_t Low() const { return std::min(Caret, Anchor); }
    size_t High() const { return std::max(Caret, Anchor); }
    void MoveTo(size_t place, bool selects) {
        Caret = std::min(place, Text.size());
        if (!selects) Anchor = Caret;
        // Blinking starts over, so the caret is visible right after a move.
        CaretMoved = Time::RealNow();
    }
};

}  // namespace engine

COMPONENT(engine::InputMarks, engine::Graphic)
COMPONENT(engine::InputField, engine::Selectable, (_text, Key("Text")), (Text, Ignored), SetText, CharacterLimit,
          MultiLine, ReadOnly, TextLabel, (Placeholder, OptionalReference), FocusOnEnable, OnChanged, OnEndEdit,
          OnSubmit, Focus, Unfocus)

namespace engine {

namespace {

constexpr float CaretWidth = 1.5f;
constexpr double BlinkTime = 0.5;  // seconds on, then as long off

Ref<InputField> FocusedField;

// The next place where a caret may stand: whole letters with their marks, or whole words.
size_t Next(const std::u16string& text, size_t from, int step, bool words) {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<icu::BreakIterator> places(
        words ? icu::BreakIterator::createWordInstance(icu::Locale::getRoot(), error)
              : icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), error));
    if (U_FAILURE(error)) return step < 0 ? from - std::min<size_t>(from, 1) : std::min(from + 1, text.size());
    const icu::UnicodeString shared(false, text.data(), int(text.size()));  // must outlive the search
    places->setText(shared);
    // Going right by words in "one two", the first boundary after 0 is 3, a blank, so the search
    // goes on to 4. Going left from 4 it passes 3 and ends at 0. Beyond either end ICU answers
    // DONE, which becomes 0 or the text's size.
    int place = step < 0 ? places->preceding(int(from)) : places->following(int(from));
    // Words begin with a letter, not with the blank between two.
    while (words && place > 0 && place < int(text.size()) && u_isspace(text[size_t(place)]))
        place = step < 0 ? places->previous() : places->next();
    return place == icu::BreakIterator::DONE ? (step < 0 ? 0 : text.size()) : size_t(place);
}

std::u16string Clean(std::string_view typed, bool multiLine) {
    std::u16string text = ToUtf16(typed);
    // Carriage returns go here, so a line break of two characters leaves one newline, and in a
    // single-line field one blank.
    std::erase_if(text, [&](char16_t c) { return c < u' ' && c != u'\n' && c != u'\t'; });
    if (!multiLine) std::replace(text.begin(), text.end(), u'\n', u' ');
    std::replace(text.begin(), text.end(), u'\t', u' ');
    return text;
}

}  // namespace

// Defined here because deleting _editing needs the complete Editing type.
InputField::InputField() = default;
InputField::~InputField() = default;

void InputField::OnWake() {
    if (TextLabel) TextLabel->SetMarkup(false);
    ShowText();
}

// The change handlers are not run for a text set this way. During editing the caret goes to the
// end and the selection is dropped.
void InputField::SetText(std::string text) {
    if (_text == text) return;
    _text = std::move(text);
    if (_editing) {
        _editing->Text = ToUtf16(_text);
        _editing->MoveTo(_editing->Text.size(), false);
    }
    ShowText();
}

// ---- focus -----------------------------------------------------------------------------------------------------

InputField* InputField::Focused() { return FocusedField; }

void InputField::Focus() {
    if (IsFocused() || !IsOn() || !IsInteractable() || !TextLabel) return;
    // The other field must finish first: its Unfocus clears FocusedField and would otherwise wipe
    // out the new entry.
    if (FocusedField) FocusedField->Unfocus();
    FocusedField = this;
    Pointers::Pressed().Add(this, &InputField::OnAnyPress);
    _editing = std::make_unique<Editing>();
    _editing->Text = ToUtf16(_text);
    _editing->MoveTo(_editing->Text.size(), false);
    _editing->Home = TextLabel->Rectangle().AnchoredPosition();

    SceneObject& label = TextLabel->Node();
    SceneObject* marks = SceneObject::Create("Caret", label.Parent());
    // Taking the label's index puts the marks before it, so they are drawn behind the letters.
    marks->SetSiblingIndex(label.SiblingIndex());
    _editing->Marks = marks->Add<InputMarks>();
    Input::TakeKeyboard(CaretOnScreen());
}

void InputField::Unfocus() {
    if (!IsFocused()) return;
    // Marks and Home are used before _editing goes, and _editing goes before ShowText, so that
    // unfinished input disappears from the label. The handlers come last and find the editing
    // already over.
    FocusedField = nullptr;
    Pointers::Pressed().RemoveAll(this);
    Input::ReleaseKeyboard();
    if (_editing->Marks) Destroy(&_editing->Marks->Node());
    if (TextLabel) TextLabel->Rectangle().SetAnchoredPosition(_editing->Home);
    _editing.reset();
    ShowText();
    OnEndEdit.Run(_text);
    EndEdit(_text);
}

void InputField::OnEnabled() {
    Selectable::OnEnabled();
    _wantsFocus = FocusOnEnable;
}

void InputField::OnDisabled() {
    Unfocus();
    Selectable::OnDisabled();
}

void InputField::OnFrame() {
    Selectable::OnFrame();
    // One attempt for each enabling: if Focus refuses, the wish is gone.
    if (std::exchange(_wantsFocus, false)) {
        Focus();
        if (_editing) _editing->Anchor = 0;  // typing replaces what was refused
    }
    if (IsFocused() && !IsInteractable()) Unfocus();
    // A stroke such as Tab can end the editing, so the focus is asked for before each one; those
    // left over are dropped.
    for (const Keystroke& stroke : Input::Typed())
        if (IsFocused()) Take(stroke);
}

void InputField::OnAnyPress(SceneObject* element) {
    if (!element || !element->IsBelow(&Node())) Unfocus();
}

// ---- keyboard --------------------------------------------------------------------------------------------------

void InputField::Replace(size_t from, size_t to, std::u16string_view with) {
    // The result is built first, so that an edit without effect, such as Backspace at the start,
    // neither moves the caret nor notifies. Replacing 1 to 3 of "hello" with "a" gives "halo" with
    // the caret at 2.
    std::u16string text = _editing->Text.substr(0, from);
    text += with;
    const size_t caret = text.size();
    text += _editing->Text.substr(to);
    if (ReadOnly || text == _editing->Text) return;
    _editing->Text = std::move(text);
    _editing->MoveTo(caret, false);
    _text = ToUtf8(_editing->Text);
    ShowText();
    OnChanged.Run(_text);
    Changed(_text);
}

void InputField::Take(const Keystroke& stroke) {
    switch (stroke.What) {
        case Keystroke::Kind::Text: return Type(stroke.Text);
        case Keystroke::Kind::Key: return PressKey(stroke.Key, stroke.Shift, stroke.Control);
        case Keystroke::Kind::Unfinished:
            if (ReadOnly) return;
            // Takes the place of the previous unfinished input. It is only shown, and enters the
            // text when it arrives as typed text.
            _editing->Unfinished = Clean(stroke.Text, false);
            return ShowText();
    }
}

void InputField::Type(std::string_view typed) {
    _editing->Unfinished.clear();
    std::u16string text = Clean(typed, MultiLine);
    if (CharacterLimit > 0) {
        // The selection will be replaced and so frees its room: with a limit of 10 and 9 units, 2
        // of them selected, 3 more fit.
        size_t kept = _editing->Text.size() - (_editing->High() - _editing->Low());
        size_t room = size_t(std::max(CharacterLimit - int(kept), 0));
        // A cut after the first half of a surrogate pair would leave half a character, so then the
        // whole pair is dropped.
        if (text.size() > room) text.resize(room > 0 && (text[room - 1] & 0xFC00) == 0xD800 ? room - 1 : room);
    }
    Replace(_editing->Low(), _editing->High(), text);
}

void InputField::PressKey(KeyCode key, bool shift, bool control) {
    if (!_editing->Unfinished.empty()) return;  // the keys belong to the input method
    Editing& e = *_editing;
    const bool selected = e.Caret != e.Anchor;
    switch (key) {
        // Without Shift a selection collapses to one of its ends and the caret goes no further:
        // from 2 to 5, Left gives 2 and Right gives 5.
        case KeyCode::Left: return e.MoveTo(selected && !shift ? e.Low() : Next(e.Text, e.Caret, -1, control), shift);
        case KeyCode::Right: return e.MoveTo(selected && !shift ? e.High() : Next(e.Text, e.Caret, 1, control), shift);
        case KeyCode::Up: return e.MoveTo(OnNextLine(-1), shift);
        case KeyCode::Down: return e.MoveTo(OnNextLine(1), shift);
        case KeyCode::Home: return e.MoveTo(0, shift);
        case KeyCode::End: return e.MoveTo(e.Text.size(), shift);
        // Without a selection Low and High are both the caret, and Next supplies the other end of
        // what is deleted.
        case KeyCode::Backspace: return Replace(selected ? e.Low() : Next(e.Text, e.Caret, -1, control), e.High(), {});
        case KeyCode::Delete: return Replace(e.Low(), selected ? e.High() : Next(e.Text, e.Caret, 1, control), {});
        case KeyCode::Return:
        case KeyCode::KeypadEnter:
            if (MultiLine) return Type("\n");
            return OnSubmit.IsEmpty() ? Unfocus() : OnSubmit.Run(_text);
        case KeyCode::Tab: return Unfocus();  // so that the keys steer the pointer again
        default: break;
    }
    if (!control) return;
    if (key == KeyCode::A) e.Anchor = 0, e.Caret = e.Text.size();
    // Cutting copies first, as Replace takes the selection away; in a read-only field it only
    // copies.
    if (key == KeyCode::C || key == KeyCode::X) Copy();
    if (key == KeyCode::X) Replace(e.Low(), e.High(), {});
    if (key == KeyCode::V)
        if (char* copied = SDL_GetClipboardText()) {
            // Pasted text goes through Type, so the limit and the removal of control characters
            // hold for it too. The string belongs to the caller and must be released with
            // SDL_free.
            Type(copied);
            SDL_free(copied);
        }
}

void InputField::Copy() const {
    const Editing& e = *_editing;
    if (e.Low() < e.High()) SDL_SetClipboardText(ToUtf8(e.Text.substr(e.Low(), e.High() - e.Low())).c_str());
}

// ---- places ----------------------------------------------------------------------------------------------------

Rect InputField::CaretPlace(size_t at) const {
    const auto& characters = TextLabel->Characters();
    const float height = TextLabel->Size() * 1.2f;
    Rect area = TextLabel->Rectangle().Local();
    // The place for a label without characters. Alignments count in rows of three from the top: 5
    // is column 2 of row 1, which gives 1 across, the right edge, and 0.5 in height.
    Vector2 place =
        area.Min + (area.Size - Vector2(0, height)) * Vector2(float(int(TextLabel->Alignment()) % 3) / 2,
                                                              1 - float(int(TextLabel->Alignment()) / 3) / 2);
    if (at < characters.size())
        place = characters[at].Corners[0];
    else if (!characters.empty()) {
        bool isNewLine = _editing->Text.ends_with(u'\n');
        // After a final newline the caret stands one height below the last character, at the side
        // that the alignment gives; otherwise right behind that character.
        place = isNewLine ? Vector2(place.x, characters.back().Corners[0].y - height) : characters.back().Corners[3];
    }
    return {{place.x - CaretWidth / 2, place.y}, {CaretWidth, height}};
}

size_t InputField::CharacterAt(Vector2 screenPoint) const {
    Vector2 point = TextLabel->Rectangle().FromScreen(screenPoint);
    const auto& characters = TextLabel->Characters();
    size_t nearest = 0;
    float least = 1e30f;
    for (size_t at = 0; at <= characters.size(); ++at) {
        // A caret 50 aside and 2 off in height measures 250, one straight above but 22 off
        // measures 2200. The last round stands for the place after the final character.
        Vector2 way = CaretPlace(at).Center() - point;
        float distance = std::abs(way.x) + std::abs(way.y) * 100;  // the right line comes first
        if (distance < least) least = distance, nearest = at;
    }
    return nearest;
}

size_t InputField::OnNextLine(int lines) const {
    // Upwards is positive, so a step of 1 line down subtracts. At size 20 the aim is 24 away, and
    // places less than 12 from it in height belong to that line; if there are none, the caret
    // stays.
    Vector2 wanted = CaretPlace(_editing->Caret).Center() + Vector2(0, -lines * TextLabel->Size() * 1.2f);
    size_t nearest = _editing->Caret;
    float least = 1e30f;
    for (size_t at = 0; at <= _editing->Text.size(); ++at) {
        Vector2 way = CaretPlace(at).Center() - wanted;
        if (std::abs(way.y) < TextLabel->Size() * 0.6f && std::abs(way.x) < least)
            least = std::abs(way.x), nearest = at;
    }
    return nearest;
}

Rect InputField::CaretOnScreen() const {
    const Canvas* canvas = Rectangle::Of(Node()).Canvas();
    const Camera* camera = canvas ? canvas->ViewingCamera() : nullptr;
    if (!camera) return {};
    Rect caret = CaretPlace(_editing->Caret);
    Vector2 low = camera->ToScreen(TextLabel->Node().ToWorld(caret.Min));
    return {low, camera->ToScreen(TextLabel->Node().ToWorld(caret.Max())) - low};
}

// ---- pointer ---------------------------------------------------------------------------------------------------

bool InputField::Handles(PointerEvent::Kind kind) const {
    using Kind = PointerEvent::Kind;
    return Selectable::Handles(kind) || kind == Kind::BeginDrag || kind == Kind::Drag || kind == Kind::EndDrag;
}

void InputField::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Focus();
    // Focus may have refused. The press sets caret and anchor together; OnDrag then moves only the
    // caret, which spans the selection.
    if (_editing) _editing->MoveTo(CharacterAt(event.Position), false);
}

void InputField::OnDrag(const PointerEvent& event) {
    if (_editing) _editing->MoveTo(CharacterAt(event.Position), true);
}

// ---- look ------------------------------------------------------------------------------------------------------

void InputField::ShowText() {
    std::string shown = _text;
    if (_editing && !_editing->Unfinished.empty()) {
        std::u16string text = _editing->Text;
        // Only the shown copy takes in the unfinished input, in place of the selection; _text
        // stays as it is.
        shown = ToUtf8(text.replace(_editing->Low(), _editing->High() - _editing->Low(), _editing->Unfinished));
    }
    if (TextLabel) TextLabel->SetText(shown);
    if (Placeholder) Placeholder->SetEnabled(shown.empty());
}

void InputField::OnLateFrame() {
    if (!_editing || !_editing->Marks || !TextLabel) return;
    ShowMarks();
    Input::TakeKeyboard(CaretOnScreen());
}

void InputField::ShowMarks() {
    const Editing& e = *_editing;
    Rectangle& label = TextLabel->Rectangle();
    // The label also holds the unfinished input, so the caret stands behind it.
    const size_t caret = e.Unfinished.empty() ? e.Caret : e.Low() + e.Unfinished.size();

    // A text larger than the field moves, no more than it must, so that the caret can be seen.
    if (const Rectangle* field = label.Node().Parent()->Rectangle()) {
        const Rect room = field->Local(), place = CaretPlace(caret);
        const int axis = MultiLine ? 1 : 0;
        // Where the caret would be in the field with the label at Home. In a room from 0 to 100, a
        // caret 1.5 wide at 130 gives a least shift of -130 and a most of -31.5, so 0 becomes
        // -31.5. At 40 the limits are -40 and 58.5, and a text at Home stays there.
        const float atHome = (label.Node().LocalPosition() - label.AnchoredPosition() + e.Home + place.Min)[axis];
        const float least = room.Min[axis] - atHome, most = room.Max()[axis] - atHome - place.Size[axis];
        // At the end of the text nothing lies beyond the caret: there it goes back as far as it can.
        Vector2 shift = caret >= e.Text.size() ? Vector2(0, 0) : label.AnchoredPosition() - e.Home;
        // A caret larger than the room makes least exceed most. As std::clamp needs its bounds in
        // order, most decides then.
        shift[axis] = std::clamp(shift[axis], std::min(least, most), most);
        label.SetAnchoredPosition(e.Home + shift);
    }

    // With the label's own rectangle the marks share its frame, in which CaretPlace and the
    // corners are given. This has to follow the scrolling, whose result it copies.
    Rectangle& marks = e.Marks->Rectangle();
    marks.SetPivot(label.Pivot());
    marks.SetAnchorMin(label.AnchorMin());
    marks.SetAnchorMax(label.AnchorMax());
    marks.SetSizeDelta(label.SizeDelta());
    marks.SetAnchoredPosition(label.AnchoredPosition());
    const TextStyle& style = TextLabel->Style() ? *TextLabel->Style() : TextStyle::Default();
    e.Marks->SetColor(style.Face * TextLabel->GetColor());

    std::vector<Rect> selection;
    const auto& characters = TextLabel->Characters();
    for (size_t at = e.Low(); at < std::min(e.High(), characters.size()); ++at) {
        const CharacterLayout& character = characters[at];
        selection.push_back({character.Corners[0], character.Corners[2] - character.Corners[0]});
    }
    // Shown for half a second after the last move, hidden for the next half, and so on: 1.2
    // seconds count as 0.2, which is shown.
    bool isShown = std::fmod(Time::RealNow() - e.CaretMoved, 2 * BlinkTime) < BlinkTime;
    e.Marks->Show(std::move(selection), isShown ? CaretPlace(caret) : Rect());
}

}  // namespace engine
