/*
 * Tests how touches, the wheel and keys reach the UI controls, and what the controls make of them.
 * A test builds a small scene on the fixture's canvas, runs the loop for a frame, and then acts
 * through Hand or through lines given to Input::Feed. The outcome is read from the controls' own
 * state, from counters hung on their notices, and from a shared record that Listener objects write
 * into. InputFieldTest extends ControlsTest with a text field and helpers for typing. Input and
 * the loop are global, so the fixture clears them after each test.
 */
#include "engine/ui/Controls.h"

#include <gmock/gmock.h>

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Window.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Layout.h"
#include "support/GameContent.h"

using namespace engine;
using namespace std::string_literals;
using testing::ElementsAre;

namespace {

// One record shared by the listeners of a test, so that it also shows the order in which different
// objects were told. It outlives a test and is therefore emptied in SetUp.
std::vector<std::string> Heard;

// Tells what reaches it.
class Listener : public Component, public PointerHandler {
public:
    // The kinds this object claims. A kind that is left out goes on to an object further up the
    // tree, as with the card and the window in EachKindOfEventGoesToTheNearestThatHandlesIt.
    std::vector<PointerEvent::Kind> Kinds;
    bool Handles(PointerEvent::Kind kind) const override {
        return std::find(Kinds.begin(), Kinds.end(), kind) != Kinds.end();
    }
    void OnPointerDown(const PointerEvent&) override { Heard.push_back(Node().Name() + " down"); }
    void OnPointerUp(const PointerEvent&) override { Heard.push_back(Node().Name() + " up"); }
    void OnPointerClick(const PointerEvent&) override { Heard.push_back(Node().Name() + " click"); }
};

class ControlsTest : public testing::Test {
protected:
    // The window gets the size that Hand::Screen assumes, and there must be a camera because
    // Hand::PlaceOf asks Camera::Main() for pixels.
    void SetUp() override {
        Heard.clear();
        UseGameContent();
        Window::Resize(1920, 1080);
        SceneObject::Create("Camera")->Add<Camera>();
        canvas = SceneObject::Create("Canvas");
        canvas->Add<Canvas>();
    }
    // A test may end with a finger still down, as
    // AFingerThatStaysStillPressesWhatWasHiddenMeanwhile does. Clearing the input keeps that touch
    // out of the next test.
    void TearDown() override {
        Input::Clear();
        Loop::Clear();
    }

    // Place and size are in canvas units, counted from the middle of the parent. The Image alone
    // is enough to be hit by a pointer: the shade in TheFrontCanvasIsHitFirst has nothing else and
    // still blocks a tap.
    static SceneObject* Make(SceneObject* parent, Vector2 place, Vector2 size, const char* name = "element") {
        SceneObject* object = SceneObject::Create(name, parent);
        object->Add<Image>();
        object->Rectangle()->SetSizeDelta(size);
        object->Rectangle()->SetAnchoredPosition(place);
        return object;
    }
    // Fits notices without arguments; those that pass a value, such as Toggle::Changed, are
    // subscribed to by hand. The counter is captured by reference, so it has to live as long as
    // the notice may fire.
    static void Count(Notice<>& notice, int& count) {
        notice.AddForever([&count] { ++count; });
    }

    // A list 100 units high with 500 units of content that begins at its top.
    ScrollView* MakeList() {
        SceneObject* view = Make(canvas, {0, 0}, {200, 100}, "list");
        SceneObject* content = Make(view, {0, 50}, {200, 500}, "content");
        // With the pivot on its upper edge, the content's y is the place of its top: 50 is the top
        // of the view, whose frame runs from -50 to 50. Scrolling down raises y, up to 50 + (500 -
        // 100) = 450.
        content->Rectangle()->SetPivot({0.5f, 1});
        return view->Add<ScrollView>([&](ScrollView& s) { s.Content = content->Rectangle(), s.Horizontal = false; });
    }

    SceneObject* canvas = nullptr;
    Hand hand;
};

}  // namespace

COMPONENT(Listener, Component)

// ---- pointers ----------------------------------------------------------------------------------------------------

TEST_F(ControlsTest, ADragOnAButtonScrollsTheListAndIsNoClick) {
    ScrollView* list = MakeList();
    // The content's middle lies at 50 - 250 = -200 in the view, so 200 above it puts the row into
    // the middle of the view, where a finger can reach it.
    SceneObject* row = Make(&list->Content->Node(), {0, 200}, {180, 40});
    Button* button = row->Add<Button>();
    int clicks = 0;
    Count(button->Clicked, clicks);
    Loop::Frames(1);

    hand.Press(0, *row);
    // 9 pixels are too few to begin a drag. The next 3 make it 12 and begin it, but are not
    // themselves scrolled. The 24 after that are 10 units, which takes the list from 50 to 60 and
    // not to the 65 that all 36 pixels would give.
    hand.Move(0, {0, 9});
    EXPECT_FLOAT_EQ(list->Content->AnchoredPosition().y, 50);
    hand.Move(0, {0, 3});
    hand.Move(0, {0, 24});
    EXPECT_FLOAT_EQ(list->Content->AnchoredPosition().y, 60);
    // The button stays pressed while the list is dragged; it is the click at the release that is
    // dropped.
    EXPECT_TRUE(button->IsPressed());
    hand.Release(0);
    EXPECT_FALSE(button->IsPressed());
    EXPECT_EQ(clicks, 0);

    hand.Press(0, *row);
    // 8 pixels stay below the start of a drag, so a slightly shaky tap still counts as a click.
    hand.Move(0, {0, 8});
    hand.Release(0);
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, ManyFingersPressAtOnce) {
    Button* wheel = Make(canvas, {-300, 0}, {100, 100})->Add<Button>();
    Button* thrust = Make(canvas, {300, 0}, {60, 60})->Add<Button>();
    Button* kick = Make(canvas, {300, 100}, {60, 60})->Add<Button>();
    int kicks = 0;
    Count(kick->Clicked, kicks);
    Loop::Frames(1);
    hand.Press(0, wheel->Node());
    hand.Press(1, thrust->Node());
    // 500 pixels are about 208 units, which takes the finger from 300 to about 92, where there is
    // no button. The press stays with the button it began on.
    hand.Move(1, {-500, 0});  // slides off, and is still held
    hand.Press(2, kick->Node());
    EXPECT_TRUE(wheel->IsPressed() && thrust->IsPressed() && kick->IsPressed());
    hand.Release(2);
    EXPECT_EQ(kicks, 1);
    EXPECT_TRUE(wheel->IsPressed() && thrust->IsPressed());
    hand.Release(1);
    hand.Release(0);
    EXPECT_FALSE(wheel->IsPressed() || thrust->IsPressed());
}

TEST_F(ControlsTest, AFingerThatStaysStillPressesWhatWasHiddenMeanwhile) {
    Button* thrust = Make(canvas, {300, 0}, {60, 60})->Add<Button>();
    Loop::Frames(1);
    // Shows the button again and asks at once, with no frame between, so the answer must come from
    // where the fingers rest now and not from a new event.
    auto isPressedAfterAPause = [&] {
        thrust->Node().SetActive(true);
        return thrust->IsPressed();
    };
    hand.Press(0, thrust->Node());
    thrust->Node().SetActive(false);
    EXPECT_FALSE(thrust->IsPressed());
    EXPECT_TRUE(isPressedAfterAPause());

    // The same finger, but elsewhere.
    thrust->Node().SetActive(false);
    hand.Release(0);
    // A pixel in the corner of the screen, far from the button. The finger has the same number as
    // before, so this proves that its place counts and not its number.
    hand.Press(0, Vector2(5, 5));
    EXPECT_FALSE(isPressedAfterAPause());
}

TEST_F(ControlsTest, ACancelledPressIsNoClick) {
    Button* button = Make(canvas, {0, 0}, {60, 60})->Add<Button>();
    int clicks = 0;
    Count(button->Clicked, clicks);
    Loop::Frames(1);
    hand.Press(0, button->Node());
    // The touch ends by a cancel in place of an up. The button must let go as it does on a
    // release, but without telling a click.
    hand.Cancel(0);
    EXPECT_FALSE(button->IsPressed());
    EXPECT_EQ(clicks, 0);
}

TEST_F(ControlsTest, EachKindOfEventGoesToTheNearestThatHandlesIt) {
    using Kind = PointerEvent::Kind;
    SceneObject* window = Make(canvas, {0, 0}, {300, 300}, "window");
    window->Add<Listener>()->Kinds = {Kind::Down, Kind::Up, Kind::Click};
    SceneObject* card = Make(window, {0, 0}, {100, 100}, "card");
    card->Add<Listener>()->Kinds = {Kind::Click};
    // The picture has no listener, so the search for a handler starts here and climbs. Down and up
    // pass the card, which claims clicks alone, and end at the window; the click stops at the
    // card.
    SceneObject* picture = Make(card, {0, 0}, {50, 50}, "picture");
    Loop::Frames(1);
    hand.Tap(*picture);
    EXPECT_THAT(Heard, ElementsAre("window down", "window up", "card click"));

    // A press that ends elsewhere is no click, but whoever took it hears of the release.
    Heard.clear();
    hand.Press(0, *picture);
    // 240 pixels are 100 units. That is outside the card, which reaches 50 units from the middle,
    // but still on the window, which reaches 150. The window handles clicks too, yet gets none,
    // because the press had the card as its target for the click.
    hand.Move(0, {240, 0});
    hand.Release(0);
    EXPECT_THAT(Heard, ElementsAre("window down", "window up"));
}

TEST_F(ControlsTest, TheFrontCanvasIsHitFirst) {
    Canvas* popups = SceneObject::Create("Popups")->Add<Canvas>([](Canvas& c) { c.Order = 300; });
    // Covers the whole canvas of 800 x 450 units, so a tap anywhere hits it as long as it is
    // active.
    SceneObject* shade = Make(&popups->Node(), {0, 0}, {800, 450});
    Button* below = Make(canvas, {0, 0}, {100, 100})->Add<Button>();
    int clicks = 0;
    Count(below->Clicked, clicks);
    Loop::Frames(1);
    hand.Tap(below->Node());
    EXPECT_EQ(clicks, 0);
    shade->SetActive(false);
    hand.Tap(below->Node());
    EXPECT_EQ(clicks, 1);
    hand.Press(0, below->Node());
    // The press began on the button, but at the release the shade is what lies under the finger,
    // so the count stays at 1.
    shade->SetActive(true);  // over a resting finger
    hand.Release(0);
    EXPECT_EQ(clicks, 1);
    shade->SetActive(false);
    // A group on the canvas switches off the button far below it without touching the button
    // itself.
    canvas->Add<CanvasGroup>()->Interactable = false;
    EXPECT_FALSE(below->IsInteractable());
    hand.Tap(below->Node());
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, ADoubleClickDoesNotPressWhatComesUnderThePointer) {
    Button* door = Make(canvas, {0, 0}, {100, 100})->Add<Button>();
    // Made after the door, so it lies in front of it once it is shown. The door's click shows it
    // right under the pointer.
    Button* behind = Make(canvas, {0, 0}, {100, 100})->Add<Button>();
    behind->Node().SetActive(false);
    door->Clicked.AddForever([&] { behind->Node().SetActive(true); });
    int clicks = 0;
    Count(behind->Clicked, clicks);
    Loop::Frames(1);
    hand.Tap(door->Node());
    // This tap follows the first without a pause, as the second half of a double click would, and
    // must not count. After 20 frames the same tap does.
    hand.Tap(behind->Node());
    EXPECT_EQ(clicks, 0);
    Loop::Frames(20);
    hand.Tap(behind->Node());
    EXPECT_EQ(clicks, 1);
}

// ---- controls ----------------------------------------------------------------------------------------------------

TEST_F(ControlsTest, TogglesTellEveryChangeOnce) {
    Toggle* toggle = Make(canvas, {0, 0}, {50, 50})->Add<Toggle>();
    std::vector<bool> changes;
    int clicks = 0;
    toggle->Changed.AddForever([&](bool on) { changes.push_back(on); });
    Count(toggle->Clicked, clicks);
    // Of these three calls the first alone is told: the second changes nothing and the third is
    // silent. The tap then turns the toggle from off to on, hence two times true. Clicked counts
    // the tap and not the calls.
    toggle->SetChecked(true);
    toggle->SetChecked(true);
    toggle->SetCheckedSilently(false);
    Loop::Frames(1);
    hand.Tap(toggle->Node());
    EXPECT_THAT(changes, ElementsAre(true, true));
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, SlidersFollowTheFinger) {
    SceneObject* object = Make(canvas, {0, 0}, {200, 40});
    SceneObject* way = Make(object, {0, 0}, {180, 40});
    SceneObject* handle = Make(way, {0, 0}, {20, 20});
    // The slider is given the handle alone. Its run is that of the handle's parent, 180 units
    // wide, so the handle's middle goes from -90 at value 0 to 90 at value 1.
    Slider* slider = object->Add<Slider>([&](Slider& s) { s.HandleRect = handle->Rectangle(); });
    std::vector<float> values;
    slider->Changed.AddForever([&](float value) { values.push_back(value); });
    Loop::Frames(1);
    EXPECT_FLOAT_EQ(handle->Position().x, -90);

    // 45 units right of the middle, in pixels. On the run from -90 to 90 that is (45 + 90) / 180 =
    // 0.75.
    hand.Press(0, Hand::PlaceOf(*object) + Vector2(45 * 2.4f, 0));
    EXPECT_NEAR(slider->Value(), 0.75f, 0.001f);
    EXPECT_NEAR(handle->Position().x, 45, 0.1f);
    // Far beyond the right end and off the slider: the value stops at 1, and the finger's height
    // does not matter.
    hand.Move(0, {1000, 300});
    EXPECT_EQ(slider->Value(), 1);
    hand.Release(0);

    // Taken at its edge, the handle does not jump.
    hand.Press(0, Hand::PlaceOf(*handle) + Vector2(-20, 0));
    EXPECT_EQ(slider->Value(), 1);
    hand.Release(0);
    // Not a number counts as the lowest value and so cannot get into the handle's place.
    slider->SetValue(std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(slider->Value(), 0);
    // The three are 0.75, 1 and 0. Taking the handle at its edge changed nothing and so told
    // nothing.
    EXPECT_EQ(values.size(), 3u);
    EXPECT_NEAR(handle->Position().x, -90, 0.1f);
}

TEST_F(ControlsTest, ListsGlideAndSpringBack) {
    ScrollView* list = MakeList();
    Rectangle& content = *list->Content;
    Loop::Frames(1);
    EXPECT_FLOAT_EQ(list->Share().y, 1);

    // Pulled down at its upper end, it gives way less and less, and returns.
    hand.Press(0, list->Node());
    // 20 pixels are enough to begin the drag. The ten moves after it ask for 100 units in all, of
    // which the content gives more than 20 but less than 60.
    hand.Move(0, {0, -20});
    for (int i = 0; i < 10; ++i) hand.Move(0, {0, -24});
    float pulled = 50 - content.AnchoredPosition().y;
    EXPECT_GT(pulled, 20);
    EXPECT_LT(pulled, 60);
    hand.Release(0);
    Loop::Frames(45);
    EXPECT_NEAR(content.AnchoredPosition().y, 50, 0.02f);
    // Compared exactly: the spring has to come to rest, not just to creep on below what can be
    // seen.
    EXPECT_EQ(list->Velocity, Vector2(0, 0));

    // Thrown, it glides on after the release, and stops under the next finger.
    hand.Press(0, list->Node());
    for (int i = 0; i < 8; ++i) hand.Move(0, {0, 24});
    hand.Release(0);
    float released = content.AnchoredPosition().y;
    Loop::Frames(20);
    EXPECT_GT(content.AnchoredPosition().y, released + 50);
    hand.Press(0, list->Node());
    // Read after the frame of the press. The five frames that follow may not move the content at
    // all, hence the exact comparison.
    float held = content.AnchoredPosition().y;
    Loop::Frames(5);
    EXPECT_EQ(content.AnchoredPosition().y, held);

    // What code moves during a drag stays moved.
    hand.Move(0, {0, 24});
    float before = content.AnchoredPosition().y;
    // Code moves the content by -40 while the finger drags it. The next 24 pixels add 10 units to
    // that new place, so the drag has to go on from where the content is and not from where it
    // began.
    content.SetAnchoredPosition({0, before - 40});
    hand.Move(0, {0, 24});
    EXPECT_NEAR(content.AnchoredPosition().y, before - 40 + 10, 0.01f);
    // Were the jump of -40 taken for speed, the velocity would point down.
    EXPECT_GT(list->Velocity.y, 0);  // and is no throw
    hand.Release(0);
}

TEST_F(ControlsTest, ListsScrollByWheelAndByShare) {
    ScrollView* list = MakeList();
    Loop::Frames(1);
    // Two notches move 60 units, so one is worth 30. Five notches back would lead to 110 - 150 =
    // -40, but the list stops at its upper end at 50.
    hand.Wheel(Hand::PlaceOf(list->Node()), -2);
    EXPECT_FLOAT_EQ(list->Content->AnchoredPosition().y, 110);
    hand.Wheel(Hand::PlaceOf(list->Node()), 5);
    EXPECT_FLOAT_EQ(list->Content->AnchoredPosition().y, 50);
    // A share of 0 is the lower end and 1 the upper: 50 + 400 = 450. No drag or glide is involved,
    // so the place can be read at once.
    list->SetShare({0, 0});
    EXPECT_FLOAT_EQ(list->Content->AnchoredPosition().y, 450);
    EXPECT_FLOAT_EQ(list->Share().y, 0);
}

TEST_F(ControlsTest, DropdownsOpenChooseAndCloseOnAPressElsewhere) {
    SceneObject* object = Make(canvas, {0, 100}, {100, 30});
    // The list is 90 high and its middle is 60 below the button's, so its top touches the button's
    // lower edge. Opened, it does not cover the button.
    SceneObject* list = Make(object, {0, -60}, {100, 90}, "list");
    list->Add<ColumnLayout>();
    SceneObject* item = Make(list, {0, 0}, {100, 30}, "item");
    item->Add<Toggle>();
    Dropdown* dropdown = object->Add<Dropdown>([&](Dropdown& d) {
        d.List = list, d.ItemTemplate = item;
        d.Options = {"a", "b", "c"};
    });
    // Adding the dropdown already hides the list, before any frame has run.
    EXPECT_FALSE(list->IsActive());
    Loop::Frames(1);
    hand.Tap(*object);
    // The template stays in the list as child 0 and a copy is added for each of the three options.
    // This must hold before Child(3), the copy for "c", can be asked for.
    ASSERT_EQ(list->ChildCount(), 4);
    // Gives the column a frame to place the new items, as the tap reads the item's place.
    Loop::Frames(1);
    hand.Tap(*list->Child(3));
    EXPECT_EQ(dropdown->Value(), 2);
    EXPECT_FALSE(list->IsActive());
    // Closing removes the copies and leaves the template for the next time.
    EXPECT_EQ(list->ChildCount(), 1);
    hand.Tap(*object);
    EXPECT_TRUE(list->IsActive());
    // Closes on the press already, without waiting for the release.
    hand.Press(0, Vector2(5, 5));
    EXPECT_FALSE(list->IsActive());
    hand.Release(0);
}

// ---- input field ---------------------------------------------------------------------------------------------------

class InputFieldTest : public ControlsTest {
protected:
    // The base runs first because it makes the canvas that the field is put on. The label has to
    // be handed over while the field is being added, in the function that sets it up.
    void SetUp() override {
        ControlsTest::SetUp();
        SceneObject* object = Make(canvas, {0, 0}, {200, 40});
        SceneObject* label = SceneObject::Create("TextLabel", object);
        field = object->Add<InputField>([&](InputField& f) {
            f.TextLabel = label->Add<RichTextLabel>(
                [](RichTextLabel& t) { t.SetWrapping(false), t.SetAlignment(TextAlignment::Left); });
        });
        field->TextLabel->Rectangle().SetSizeDelta({190, 36});
        field->Changed.AddForever([this](const std::string&) { ++changes; });
        Loop::Frames(1);
    }
    static void Write(const char* text) {
        Input::Feed("text "s + text);
        Loop::Frames(1);
    }
    // Keys that are held together; the last one counts.
    static void Push(std::initializer_list<const char*> keys) {
        // The keys go down in the given order, so those that modify, such as LeftControl, come
        // first. Down and up fall into the same frame, so a press that short must not be lost.
        for (const char* key : keys) Input::Feed("key down "s + key);
        for (const char* key : keys) Input::Feed("key up "s + key);
        Loop::Frames(1);
    }
    InputField* field = nullptr;
    int changes = 0;
};

TEST_F(InputFieldTest, WritesAtTheCaret) {
    Write("nobody has the focus");
    EXPECT_EQ(field->Text(), "");
    hand.Tap(field->Node());
    EXPECT_EQ(InputField::Focused(), field);
    Write("Grüße 日本");
    // Jumps back over the word 日本, so that "an " lands before it.
    Push({"LeftControl", "Left"});
    Write("an ");
    EXPECT_EQ(field->Text(), "Grüße an 日本");
    EXPECT_EQ(field->TextLabel->Text(), field->Text());

    Push({"LeftControl", "LeftShift", "Left"});  // selects "an "
    // The first Backspace removes the selected "an ", the second the space before the caret, and
    // Delete the 日 behind it.
    Push({"Backspace"});
    Push({"Backspace"});
    Push({"Delete"});
    EXPECT_EQ(field->Text(), "Grüße本");
    // Two writes and three deletions. Moving the caret, selecting, and the text written without a
    // focus do not count.
    EXPECT_EQ(changes, 5);

    // Letters with their marks, and pairs of 16-bit units, go as one.
    field->SetText("e\u0301\U0001F600");
    // The emoji takes two 16-bit units and goes in one step. The next step takes the e together
    // with the accent that follows it.
    Push({"Backspace"});
    EXPECT_EQ(field->Text(), "e\u0301");
    Push({"Backspace"});
    EXPECT_EQ(field->Text(), "");
}

TEST_F(InputFieldTest, KeepsItsLimitAndEndsOnReturnOrAPressElsewhere) {
    int ends = 0;
    field->EndEdit.AddForever([&](const std::string&) { ++ends; });
    field->CharacterLimit = 5;
    field->Focus();
    // Three units for "<b>" and one for the line break, which becomes a space in a field of a
    // single line. The emoji needs two units where one is left, and the x after it is not taken in
    // its stead.
    Write("<b>\n\U0001F600x");  // the fifth unit would cut a pair
    EXPECT_EQ(field->Text(), "<b> ");
    Push({"Return"});
    EXPECT_FALSE(field->IsFocused());
    EXPECT_EQ(ends, 1);
    field->Focus();
    Push({"Tab"});
    EXPECT_FALSE(field->IsFocused());

    hand.Tap(field->Node());
    EXPECT_TRUE(field->IsFocused());
    hand.Press(0, Vector2(5, 5));
    EXPECT_FALSE(field->IsFocused());
    hand.Release(0);
    // Return, Tab and the press elsewhere each ended the edit once.
    EXPECT_EQ(ends, 3);
}

TEST_F(InputFieldTest, ADoubleClickLeavesTheFocusToTheFieldThatItOpens) {
    Button* door = Make(canvas, {0, 150}, {100, 40})->Add<Button>();
    Button* inFront = Make(canvas, {0, 150}, {100, 40})->Add<Button>();
    inFront->Node().SetActive(false);
    door->Clicked.AddForever([&] { inFront->Node().SetActive(true), field->Focus(); });
    Loop::Frames(1);
    hand.Tap(door->Node());
    // The second tap hits a button outside the field. On its own it would be a press elsewhere and
    // take the focus away, but it belongs to the double click.
    hand.Tap(inFront->Node());
    EXPECT_TRUE(field->IsFocused());
}

TEST_F(InputFieldTest, ShowsWhatAnInputMethodHasNotFinished) {
    field->SetText("ab");
    field->Focus();
    // The caret stands at the end after Focus, so one step left puts it between a and b.
    Push({"Left"});
    Input::Feed("unfinished にほ");
    Loop::Frames(1);
    // The label shows the unfinished letters at the caret while Text() leaves them out. The
    // finished text then takes their place.
    EXPECT_EQ(field->TextLabel->Text(), "aにほb");
    EXPECT_EQ(field->Text(), "ab");
    Write("日本");
    EXPECT_EQ(field->Text(), "a日本b");
    EXPECT_EQ(field->TextLabel->Text(), "a日本b");
}

TEST_F(InputFieldTest, AClickPutsTheCaretBetweenLetters) {
    field->SetText("WWWWWW");
    Loop::Frames(1);
    const auto& characters = field->TextLabel->Characters();
    // The middle of the right edge of the second W, halfway between its lower and upper corner.
    // The press is 2 pixels to the right of it, nearer to this border than to the next.
    Vector2 border = field->TextLabel->Node().ToWorld((characters[1].Corners[3] + characters[1].Corners[2]) * 0.5f);
    hand.Press(0, Camera::Main()->ToScreen(border) + Vector2(2, 0));
    Write("-");
    EXPECT_EQ(field->Text(), "WW-WWWW");
    // The finger is still down, so the move selects from the caret, now behind the "-", to the
    // end. Writing replaces those four letters.
    hand.Move(0, {600, 0});  // selects to the end
    Write("!");
    EXPECT_EQ(field->Text(), "WW-!");
    hand.Release(0);
}

TEST_F(InputFieldTest, KeepsTheCaretInSight) {
    Rectangle& label = field->TextLabel->Rectangle();
    field->Focus();
    Write("A name that is far too long for its field");
    const float atTheEnd = label.AnchoredPosition().x;
    EXPECT_LT(atTheEnd, -100);
    Push({"Left"});
    // The caret is still in sight one letter further left, so the label must not move. It comes
    // back once Home takes the caret out of sight.
    EXPECT_EQ(label.AnchoredPosition().x, atTheEnd);
    Push({"Home"});
    EXPECT_NEAR(label.AnchoredPosition().x, 0, 5);

    field->Unfocus();
    field->MultiLine = true;
    field->TextLabel->SetAlignment(TextAlignment::TopLeft);
    field->SetText("one\ntwo\nthree");
    field->Focus();
    Loop::Frames(1);
    // With several lines the label moves up instead, to show the caret at the end of the third
    // line.
    EXPECT_GT(label.AnchoredPosition().y, 40);
}
