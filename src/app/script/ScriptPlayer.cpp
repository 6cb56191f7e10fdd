/*
 * Plays a script as nested coroutines: Advance resumes them once a frame, PlayAll picks the method
 * for each line's verb, and that method yields frames or further steps until it is done. Steps
 * that need an object mostly go through Until, which looks again each frame and leaves what it
 * found in _found for the code after it. A failure is thrown as the end of a sentence; Advance
 * puts the place and text of the line before it, saves a picture and ends the script.
 */
#include "app/script/ScriptPlayer.h"

#include <charconv>
#include <filesystem>
#include <ranges>

#include <fmt/ranges.h>

#include "app/Watch.h"
#include "app/script/LabelCheck.h"
#include "app/script/Phrasebook.h"
#include "app/script/ScreenObjects.h"
#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/input/InputEvent.h"
#include "engine/render/Window.h"
#include "presentation/windows/UIWindow.h"
#include "services/StandIn.h"

using namespace ScreenObjects;

namespace {

constexpr int TapFrames = 2, DragFrames = 15;
constexpr int LookFrames = 20;        // what has only just come up takes no key
constexpr int LongestSettling = 120;  // frames that a station waits for transitions to end

// A count of zero or less passes no frame at all.
Steps<> PassFrames(int count) {
    while (count-- > 0) co_yield Empty;
}

std::optional<float> AsNumber(std::string_view word) {
    float number = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The whole word must be used up, so "12" is a number but "12px" is not.
    if (error != std::errc() || end != word.data() + word.size()) return {};
    return number;
}

// The first whole number that a label in the object shows.
std::optional<float> NumberIn(const SceneObject& object) {
    // Digits inside tags do not count, and the first other character after a digit ends the
    // number: "<size=40>12 / 30</size>" gives 12. A label without digits leaves the search to the
    // next one.
    for (const TextBlock* label : object.GetAllInChildren<TextBlock>()) {
        std::string digits;
        bool isInTag = false;
        for (char letter : label->Text()) {
            isInTag = letter == '<' || (isInTag && letter != '>');
            if (!isInTag && letter >= '0' && letter <= '9')
                digits += letter;
            else if (!digits.empty())
                break;
        }
        if (!digits.empty()) return AsNumber(digits);
    }
    return {};
}

std::string WhyNoNumber(const SceneObject* object) {
    if (std::string why = WhyHidden(object); !why.empty()) return why;
    return NumberIn(*object) ? "" : "shows no number";
}

// The order decides the type: "true" becomes a bool, "7" a number, "7 lives" stays text, and no
// text at all means no argument.
Binding::Argument AsArgument(const std::string& text) {
    if (text.empty()) return {};
    if (text == "true" || text == "false") return text == "true";
    if (const std::optional<float> number = AsNumber(text)) return *number;
    return text;
}

}  // namespace

ScriptPlayer::ScriptPlayer(ScriptFile script) : _script(std::move(script)) {
    // The result is thrown away; the lookup is made for its exception, so that an unknown verb is
    // reported before the first frame and not in the middle of a run.
    for (const ScriptLine& line : _script.Lines) StepFor(line);
    _steps = PlayAll();
}

ScriptPlayer::Step ScriptPlayer::StepFor(const ScriptLine& line) {
    using P = ScriptPlayer;
    static const OrderedMap<std::string, Step> steps = {
        {"tap", &P::Tap},           {"hold", &P::Hold},          {"drag", &P::Drag},         {"scroll", &P::Scroll},
        {"type", &P::Type},         {"back", &P::Back},          {"use", &P::Use},           {"wait", &P::Wait},
        {"patience", &P::Patience}, {"read", &P::Read},          {"expect", &P::Expect},     {"picture", &P::Picture},
        {"may-cut", &P::MayCut},    {"call", &P::Call},          {"later", &P::Later},       {"resize", &P::Resize},
        {"key", &P::Event},         {"touch", &P::Event},        {"mouse", &P::Event},       {"wheel", &P::Event},
        {"pad", &P::Event},         {"service", &P::SetService}, {"remember", &P::Remember}, {"count", &P::Count},
    };
    if (const Step* step = steps.Find(line.Verb)) return *step;
    // A line that begins with a number belongs to a recording, and the number is its frame.
    if (AsNumber(line.Verb)) return &P::TimedEvent;
    throw std::runtime_error(fmt::format("{}: a script cannot \"{}\".", line.Place, line.Verb));
}

bool ScriptPlayer::Advance() {
    // Counted before the steps run, so they see 1 during the first call; TapUntil and TimedEvent
    // measure by this.
    ++_frame;
    try {
        return _steps.Next();
    } catch (const std::exception& error) {
        Log::Error("{}: {} {}: {}.", _line->Place, _line->Verb, _line->Rest, error.what());
        SavePictureAs("FAILED");
        return false;
    }
}

Steps<> ScriptPlayer::PlayAll() {
    for (const ScriptLine& line : _script.Lines) {
        // Some steps, such as Wait, read their words as they are called, others only when resumed.
        // So both fields are set before the call and stay as they are until the step has ended.
        _line = &line;
        _words = line.Words();
        co_yield (this->*StepFor(line))();
    }
    co_yield Empty;  // what the last step did has its frame
}

// ---- the player's hands ----------------------------------------------------------------------------

Steps<> ScriptPlayer::Tap() { return _words.size() > 1 && Word(1) == "until" ? TapUntil(Word(2)) : TapOnce(); }

Steps<> ScriptPlayer::TapUntil(std::string goal) {
    // Begun at frame 100 with a patience of 600, it gives up after frame 700. The limit is looked
    // at between taps, and each tap has its own patience in Until besides. If the goal shows from
    // the start, nothing is tapped.
    const int64_t lastFrame = _frame + _patience;
    while (!WhyHidden(Find(goal)).empty()) {
        if (_frame > lastFrame) throw std::runtime_error(goal + " " + WhyHidden(Find(goal)));
        co_yield TapOnce();
        co_yield PassFrames(TapFrames);  // he looks before he taps again
    }
}

Steps<> ScriptPlayer::TapOnce() {
    // A disabled control is waited for like a hidden one, until it can be used.
    co_yield PressAtRest(Word(0), WhyUnusable);
    co_yield PassFrames(TapFrames);
    co_yield _hand.Release();
}

Steps<> ScriptPlayer::Hold() {
    co_yield PressAtRest(Word(0), WhyUnusable);
    co_yield PassFrames(int(Number(1)));
    co_yield _hand.Release();
}

Steps<> ScriptPlayer::Drag() {
    // What is dragged need not be an enabled control, so it is enough that a touch reaches it.
    co_yield PressAtRest(Word(0), WhyUnreachable);
    const Canvas* canvas = _found->Root()->GetInChildren<Canvas>();
    const Vector2 start = MiddleOf(*_found);
    // The script gives the way in the canvas's units: at 2 pixels per unit, "0 100" moves 200
    // pixels. Without a canvas the numbers are pixels.
    const Vector2 way = Vector2(Number(1), Number(2)) * (canvas ? canvas->PixelsPerUnit() : 1);
    const int frames = _words.size() > 3 ? int(Number(3)) : DragFrames;
    // Each place is reckoned from the start and not from the last place, so rounding does not pile
    // up and the last frame ends at the full way. Of 15 frames, the third stands at a fifth.
    for (int frame = 1; frame <= frames; ++frame) co_yield _hand.MoveTo(start + way * float(frame) / float(frames));
    co_yield _hand.Release();
}

Steps<> ScriptPlayer::Scroll() {
    co_yield Until(Word(0), WhyHidden);
    ScrollView* list = _found->GetInParents<ScrollView>();
    if (!list) throw std::runtime_error("it stands in no list");
    const Rectangle& view = list->Viewport ? *list->Viewport : Rectangle::Of(list->Node());
    // The way that brings the object to the middle of the view. The two flags below count as 0 or
    // 1, so a list that scrolls in one direction is not moved in the other.
    const Vector2 way = view.Node().ToWorld(view.Local().Center()) - _found->Position();
    list->StopMovement();
    list->Content->Node().MoveInWorld(way * Vector2(list->Horizontal, list->Vertical));
    list->SetShare(list->Share());  // not beyond its ends
    co_yield Empty;
}

Steps<> ScriptPlayer::Type() {
    // The rest is taken unsplit, so quotes and double spaces inside it are typed as they stand.
    Input::Feed({.What = InputEvent::Kind::Text, .Typed = _line->Rest});
    co_yield Empty;
    if (Input::Typed().empty()) throw std::runtime_error("no field has the keyboard");
}

Steps<> ScriptPlayer::Back() {
    co_yield PassFrames(LookFrames);
    co_yield _hand.PressBack();
}

Steps<> ScriptPlayer::Use() {
    const std::optional<int64_t> tool = EnumerationOf<ScriptedHand::Tool>().Parse(Word(0));
    if (!tool) throw std::runtime_error("there are Touch, Mouse, Keys and Pad");
    _hand.Uses = ScriptedHand::Tool(*tool);
    // Without a yield the step takes no frame of its own; the device stays chosen until the next
    // "use".
    co_return;
}

Steps<> ScriptPlayer::Event() {
    // The verb is the first word of the event's own text, so it is put back before the rest.
    Input::Feed(_line->Verb + " " + _line->Rest);
    co_yield Empty;
}

// A line as a recording has it.
Steps<> ScriptPlayer::TimedEvent() {
    while (float(_frame) < *AsNumber(_line->Verb)) co_yield Empty;
    // No frame is yielded after the event, so lines with the same number can share a frame. A line
    // whose number has already passed is fed without waiting.
    Input::Feed(_line->Rest);
}

// As a player does, it waits until the object can be hit and has come to rest.
Steps<> ScriptPlayer::PressAtRest(std::string path, std::string (*whyNot)(const SceneObject*)) {
    // On a screen 1000 pixels high, a step of more than 2 pixels between two looks counts as
    // moving.
    constexpr float SlowestMove = 1.f / 500;  // of the screen's height, in a frame
    // This place lies off the screen, so the first look at an object elsewhere counts as a move,
    // and the press waits for a second look that finds it in the same place.
    Vector2 middle(-1, -1);
    co_yield Until(path, [&](const SceneObject* object) -> std::string {
        if (std::string why = whyNot(object); !why.empty()) return why;
        const Vector2 before = std::exchange(middle, MiddleOf(*object));
        const bool hasMoved = glm::distance(before, middle) > SlowestMove * Input::ScreenSize().y;
        return hasMoved || IsInMovingWindow(*object) ? "does not come to rest" : "";
    });
    co_yield _hand.Press(middle);
}

// ---- the player's eyes -----------------------------------------------------------------------------

Steps<> ScriptPlayer::Until(std::string path, std::function<std::string(SceneObject*)> whyNot) {
    // It looks before it waits, so an object that is ready costs no frame. The object is found
    // anew each time, for it may be made or replaced meanwhile. With a patience of 600 the 601st
    // look is the last. whyNot must cope with no object, as Find may return none.
    for (int waited = 0;; ++waited) {
        _found = Find(path);
        const std::string why = whyNot(_found);
        if (why.empty()) co_return;
        if (waited >= _patience) throw std::runtime_error(fmt::format("after {} frames, {} {}", waited, path, why));
        co_yield Empty;
    }
}

Steps<> ScriptPlayer::Wait() {
    if (AsNumber(Word(0))) return PassFrames(int(Number(0)));
    if (Word(0) != "gone") return Until(Word(0), WhyHidden);
    return Until(Word(1), [](const SceneObject* object) {
        const auto* window = object ? object->Get<UIWindow>() : nullptr;  // faded out, it may still swallow a key
        const bool isClosing = window && window->IsVisibleOrAnimating();
        return isClosing || WhyHidden(object).empty() ? "still shows" : "";
    });
}

Steps<> ScriptPlayer::Patience() {
    // It holds for the steps that follow, until changed again; with 0, an object must be right at
    // the first look.
    _patience = int(Number(0));
    co_return;
}

Steps<> ScriptPlayer::Read() {
    // The lambda runs after this method has returned, so it owns its phrases and wanted words;
    // they are also made once and not in each frame.
    return Until(Word(0), [phrases = Phrasebook(), wanted = WordsFrom(1)](const SceneObject* object) -> std::string {
        if (std::string why = WhyHidden(object); !why.empty()) return why;
        std::vector<std::string> texts;
        for (const TextBlock* label : object->GetAllInChildren<TextBlock>()) {
            if (phrases.IsSaid(wanted, label->Text())) return {};
            texts.push_back(label->Text());
        }
        return fmt::format("reads \"{}\"", fmt::join(texts, "\", \""));
    });
}

Steps<> ScriptPlayer::Remember() {
    // The first word is the name to remember, the second the path. Until ends only when a number
    // is there, so it can be taken without a test; a name used before gets the new value.
    co_yield Until(Word(1), WhyNoNumber);
    _remembered[Word(0)] = *NumberIn(*_found);
}

Steps<> ScriptPlayer::Count() {
    // The sum is worked out once, as the step begins, while the shown number is read in each frame
    // until they agree.
    return Until(Word(0), [wanted = SumFrom(1)](const SceneObject* object) -> std::string {
        if (std::string why = WhyNoNumber(object); !why.empty()) return why;
        const float shown = *NumberIn(*object);
        // A float holds whole numbers exactly up to 16,777,216, so up to there plain equality is
        // enough.
        return shown == wanted ? "" : fmt::format("shows {}, not {}", shown, wanted);
    });
}

Steps<> ScriptPlayer::Expect() {
    const Watch watch(Word(0));
    return Until(watch.Path(), [watch, wanted = WordsFrom(1)](const SceneObject* object) -> std::string {
        // Only a missing object is a reason to wait here; a hidden one can still be asked for its
        // value.
        if (!object) return WhyHidden(object);
        const std::string value = watch.ReadFrom(*object);
        // "1.0" thus meets "1". The first test is needed because two words that are no numbers
        // both give an empty optional, and those are equal: "on" would match "off".
        const bool isSameNumber = AsNumber(value) && AsNumber(value) == AsNumber(wanted);
        return value == wanted || isSameNumber ? "" : "has " + value;
    });
}

Steps<> ScriptPlayer::Picture() {
    const bool isAtOnce = _words.size() > 1 && Word(1) == "now";
    co_yield Empty;
    // After 120 frames the picture is taken even if something still moves, so an endless
    // transition cannot hold up the script. With "now", just the one frame above passes.
    for (int waited = 0; !isAtOnce && waited < LongestSettling && IsAnyTransitionPlaying(); ++waited) co_yield Empty;
    if (!isAtOnce) co_yield Empty;  // in which a window that has closed loses its content
    SavePictureAs(Word(0));
    CheckLabels();
}

Steps<> ScriptPlayer::MayCut() {
    _mayBeCut.push_back(Word(0));
    co_return;
}

void ScriptPlayer::CheckLabels() const {
    std::vector<SceneObject*> excused;
    // The paths are looked up anew for each picture, so they also excuse objects that were made
    // after the line was read.
    for (const std::string& path : _mayBeCut) std::ranges::copy(FindAll(path), std::back_inserter(excused));
    for (RichTextLabel* label : Scenes::FindAll<RichTextLabel>()) {
        const SceneObject& node = label->Node();
        if (!label->IsOn() || label->Alpha() <= 0 || !WhyHidden(&node).empty()) continue;
        if (node.GetInParents<InputField>()) continue;  // its text scrolls
        if (std::ranges::any_of(excused, [&](const SceneObject* object) { return node.IsBelow(object); })) continue;
        if (const std::string why = WhyUnreadable(*label); !why.empty())
            Log::ErrorOnce("{}: the label {} {}: {:?}", _script.Name, PathOf(node), why, label->Text());
    }
}

void ScriptPlayer::SavePictureAs(std::string_view name) const {
    if (PictureFolder.empty()) return;
    std::error_code failure;  // shows when the picture is written
    std::filesystem::create_directories(PictureFolder, failure);
    SavePicture(fmt::format("{}/{}-{}.png", PictureFolder, _script.Name, name));
}

// ---- what no player can do -------------------------------------------------------------------------

Steps<> ScriptPlayer::Call() {
    // It is enough that the object exists; unlike a tap, a call also reaches what is hidden.
    co_yield Until(Word(0), [](const SceneObject* object) { return object ? "" : WhyHidden(object); });
    if (!CallByName(*_found, Word(1), AsArgument(WordsFrom(2)))) throw std::runtime_error("it has no such operation");
    co_yield Empty;
}

Steps<> ScriptPlayer::Later() {
    // "later 90" moves the clock on by 5400. Without a clock the step just passes a frame.
    if (Clock) Clock->Advance(double(Number(0)) * 60);
    co_yield Empty;
}

Steps<> ScriptPlayer::SetService() {
    static const OrderedMap<std::string, StandIn::Behaviour> behaviours = {
        {"works", {}}, {"fails", {.Fail = "as the script says"}}, {"silent", {.Silent = true}}};
    const StandIn::Behaviour* behaviour = behaviours.Find(Word(1));
    if (!behaviour) throw std::runtime_error("a service works, fails or is silent");
    StandIn::Set(Word(0), *behaviour);
    co_return;
}

Steps<> ScriptPlayer::Resize() {
    Window::Resize(int(Number(0)), int(Number(1)));
    co_yield PassFrames(2);  // the canvases choose their scale, then their layouts follow
}

// ---- the words of the present line -----------------------------------------------------------------

const std::string& ScriptPlayer::Word(size_t index) const {
    // The reference holds until PlayAll splits the next line; steps that keep a word longer take a
    // copy.
    if (index >= _words.size()) throw std::runtime_error("the line ends too soon");
    return _words[index];
}

std::string ScriptPlayer::WordsFrom(size_t index) const {
    // An index past the end gives an empty text and does not throw, which lets "call" go without
    // an argument. Words are joined by single spaces, whatever stood between them.
    return fmt::to_string(fmt::join(std::span(_words).subspan(std::min(index, _words.size())), " "));
}

float ScriptPlayer::Number(size_t index) const {
    if (const std::optional<float> number = AsNumber(Word(index))) return *number;
    throw std::runtime_error(fmt::format("\"{}\" is no number", Word(index)));
}

float ScriptPlayer::SumFrom(size_t index) const {
    // A remembered name goes before a number; a word that is neither throws in Number.
    auto valueAt = [this](size_t at) { return _remembered.contains(Word(at)) ? _remembered.at(Word(at)) : Number(at); };
    // The term gathers a product with its sign, and + or - moves it to the sum and begins the next
    // at 1 or -1. With coins 100 and price 5, "coins - 6 * price" makes the sum 100 and the term
    // -1, then -6, then -30, and returns 70. Values and signs take turns as separate words, so
    // "6*5" is not understood.
    float sum = 0, term = valueAt(index);
    for (size_t at = index + 1; at < _words.size(); at += 2) {
        const std::string& sign = Word(at);
        if (sign != "+" && sign != "-" && sign != "*") throw std::runtime_error("a sum has +, - and *");
        if (sign != "*") sum += std::exchange(term, sign == "+" ? 1.f : -1.f);
        term *= valueAt(at + 1);
    }
    return sum + term;
}
