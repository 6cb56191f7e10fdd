/*
 * Checks how windows and popups share the screen: which of them is visible, which gets a key, and
 * when one that was covered comes back. Popups pass through a stack and windows through a
 * registry, both on the canvas root. Fades last a few steps, so tests count steps to look before,
 * during and after a way out. Windows and callbacks write into one list of strings, which shows
 * the order of events.
 */
#include "presentation/animation/containers/AnimationContainerGroup.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/windows/PopupConfirmation.h"
#include "presentation/windows/PopupFullFrame.h"
#include "presentation/windows/PopupMessage.h"
#include "presentation/windows/PopupStack.h"
#include "presentation/windows/UICanvasAutoScaler.h"
#include "presentation/windows/UIGameplayTransition.h"
#include "presentation/windows/UIWindowGroup.h"
#include "presentation/windows/WindowRegistry.h"
#include "support/CanvasScreen.h"

using testing::ElementsAre;

// Writes down what happens to it under its object's name. Back is replaced by a note, so a back
// key does not close this window. Told must be set before the window is first shown, as it is used
// without a check.
class TellingWindow : public UIWindow {
public:
    std::vector<std::string>* Told = nullptr;
    void Back() override { Tell("back"); }

protected:
    void OnShow() override { Tell("show"); }
    void OnHide() override { Tell("hide"); }
    void OnHidden() override { Tell("hidden"); }
    void Tell(const char* what) { Told->push_back(Node().Name() + " " + what); }
};
COMPONENT(TellingWindow, UIWindow)

class WindowsTest : public CanvasScreen {
protected:
    WindowsTest() {
        Windows = Root->Add<WindowRegistry>();
        Early = AddPopup<PopupBase>();
        Late = AddPopup<PopupBase>();
        Message = AddPopup<PopupMessage>();
        Message->LabelMessage = Message->LabelOkButton = Message->Node().Add<RichTextLabel>();
        Message->OkButton = Message->Node().Add<Button>();
        Question = AddPopup<PopupConfirmation>();
        Question->LabelMessage = Question->Node().Add<RichTextLabel>();
        Question->Subject = Element("Subject")->Rectangle();
        Question->OkButton = Element("Ok");
        Question->NegativeOkButton = Element("NegativeOk");
        Question->NegativeOkButtonText = Question->NegativeOkButton->Add<TranslatedText>();
        Popups = Root->Add<PopupStack>();
        Popups->RezCurrencyContainer = Element("Rez")->Add<AnimatedContent>();
    }

    // Each way takes three steps.
    static AnimationFade* AddFade(SceneObject* object) {
        object->Add<CanvasGroup>();
        return object->Add<AnimationFade>([](AnimationFade& fade) { fade.DurationIn = fade.DurationOut = 0.25f; });
    }
    TellingWindow* AddWindow(std::string name, UIWindowGroup* group = nullptr) {
        auto* window = Element(std::move(name))->Add<TellingWindow>();
        // The window's own object stays active, and its content, found below it, starts switched
        // off.
        Element("Content", &window->Node())->SetActive(false);
        window->Told = &Told;
        window->UIWindowGroup = group;
        return window;
    }
    // On a canvas behind that of the popups.
    TellingWindow* AddScreen(std::string name) {
        TellingWindow* screen = AddWindow(std::move(name));
        // A canvas of its own makes this window a screen, which popups can belong to.
        screen->Node().Add<Canvas>()->Order = -1;
        return screen;
    }
    template <class T>
    T* AddPopup() {
        SceneObject* object = Element("Popup");
        // Switched off before the popup is added, so that it starts hidden.
        object->SetActive(false);
        T* popup = object->Add<T>();
        popup->TransitionAnimation = AddFade(object);
        return popup;
    }
    // Down and up are both fed before the one step, so the whole press falls into a single frame.
    static void Press(std::string_view button) {
        Input::Feed(fmt::format("pad down {}", button));
        Input::Feed(fmt::format("pad up {}", button));
        Step();
    }
    static void PressBack() { Press("B"); }

    std::vector<std::string> Told;
    WindowRegistry* Windows;
    PopupStack* Popups;
    PopupBase *Early, *Late;
    PopupMessage* Message;
    PopupConfirmation* Question;
};

TEST_F(WindowsTest, OneOfAGroupShowsAndTheLastShownGetsTheBackKey) {
    auto* group = Root->Add<UIWindowGroup>();
    UIWindow *a = AddWindow("a", group), *b = AddWindow("b", group), *free = AddWindow("free");
    // The second call for free changes nothing, as it is already shown: it is not told again, and
    // b stays the last one shown.
    for (UIWindow* window : {free, a, b, free}) window->Show();
    Early->Show();
    Step(4);
    // The first press goes to the popup in front and closes it. The second, after its fade,
    // reaches b.
    PressBack();
    EXPECT_FALSE(Early->IsVisible());
    Step(4);
    PressBack();
    // The end of a's way out comes in a later step, so it is told after b has been shown.
    EXPECT_THAT(Told, ElementsAre("free show", "a show", "a hide", "b show", "a hidden", "b back"));
    EXPECT_EQ(group->CurrentOpenedWindow(), b);

    group->CloseAllWindows();
    EXPECT_TRUE(Windows->IsCurrentWindow(free));
    // A destroyed window must leave the registry too, or the current window would point to an
    // object that is gone.
    Destroy(&free->Node());
    EXPECT_EQ(Windows->CurrentWindow(), nullptr);
}

TEST_F(WindowsTest, TheContentStaysUntilItsWayOutHasEnded) {
    UIWindow* window = AddWindow("a");
    window->TransitionAnimation = AddFade(window->Content());
    window->Show();
    window->Hide();
    // The first way out is broken off after two of its three steps. The second starts afresh, so
    // the content is still there two steps after it, four steps after the first Hide. The end is
    // therefore told just once.
    Step(2);
    window->Show();
    window->Hide();
    Step(2);
    EXPECT_TRUE(window->Content()->IsActive());
    Step();
    EXPECT_FALSE(window->Content()->IsActive());
    Step();
    EXPECT_THAT(Told, ElementsAre("a show", "a hide", "a show", "a hide", "a hidden"));
}

TEST_F(WindowsTest, PopupsComeBackLastFirstOnceTheScreenIsClear) {
    Popups->AddPopupToDisplayStack(Late);
    // Added last, so shown first. Late has to wait until this one has gone.
    Popups->AddPopupToDisplayStack(Early);
    Step(5);
    EXPECT_EQ(Popups->GetCurrentPopup(), Early);
    Popups->CloseCurrentPopup();
    // The fade takes three steps: after two the screen is not yet clear, and after four Late can
    // appear.
    Step(2);
    EXPECT_FALSE(Late->IsVisible());
    Step(2);
    EXPECT_EQ(Popups->GetCurrentPopup(), Late);
}

TEST_F(WindowsTest, ACoveredPopupComesBackOnlyIfAskedToAndOverItsOwnScreen) {
    UIWindow *menu = AddScreen("menu"), *shop = AddScreen("shop");
    menu->Show();
    Late->Show();
    Popups->AddPopupToDisplayStack(Late);
    // The message covers Late, and its button changes the screen from menu to shop. Late was shown
    // over the menu, so it stays away until the menu is back.
    Message->Show("Too dear", [=] { menu->Hide(), shop->Show(); });
    Message->OnOKPressed();
    Step(9);
    EXPECT_FALSE(Popups->HasVisiblePopup());
    shop->Hide();
    menu->Show();
    Step();
    EXPECT_TRUE(Late->IsVisible());

    // Late is covered again, but this time it was not put on the stack, so nothing comes back.
    Message->Show("Sold out");
    Message->Hide();
    Step(9);
    EXPECT_FALSE(Popups->HasVisiblePopup());
}

TEST_F(WindowsTest, WhoeverIsSentForSomethingFindsThePopupAgainOnceHeHasIt) {
    bool hasIt = false;
    UIWindow *menu = AddScreen("menu"), *shop = AddScreen("shop");
    menu->Show();
    Late->Show();
    Popups->CloseCurrentPopup();
    // The popup is tied to the shop and to a condition that is asked again as steps pass. Showing
    // the shop is not enough: Late appears in the step after the condition has become true.
    Popups->SendTo(shop, Late, [&] { return hasIt; });
    shop->Show();
    Step(9);
    EXPECT_FALSE(Late->IsVisible());
    hasIt = true;
    Step();
    EXPECT_TRUE(Late->IsVisible());
}

TEST_F(WindowsTest, AKeyReachesOnlyWhatIsInFrontAlsoWhileThatIsClosing) {
    AddScreen("menu")->Show();
    Told.clear();
    Early->Show();
    Step(4);
    PressBack();
    // The popup is already on its way out, but it is still in front, so this press is lost and
    // does not fall through to the menu.
    PressBack();
    EXPECT_TRUE(Told.empty());
    Step(3);
    PressBack();
    EXPECT_THAT(Told, ElementsAre("menu back"));
}

TEST_F(WindowsTest, AQuickSecondPressIsNotForWhatTheFirstHasBroughtUpOrUncovered) {
    AddScreen("menu")->Show();
    Told.clear();
    // With a fade, the closing popup would itself hold back the next key. Without one, it is the
    // pause after a change that has to do so.
    Question->TransitionAnimation = nullptr;  // gone at once
    Question->Show("Pay?", [this] { Told.push_back("paid"); });
    // The question has only just come up, so this press is not taken as an answer. Three steps
    // later the same key is.
    Press("A");
    EXPECT_TRUE(Told.empty());
    Step(3);
    Press("A");
    // The menu was uncovered by the press before, so this one does not reach it. After three more
    // steps it does.
    PressBack();
    EXPECT_THAT(Told, ElementsAre("paid"));
    Step(3);
    PressBack();
    EXPECT_THAT(Told, ElementsAre("paid", "menu back"));
}

TEST_F(WindowsTest, APopupThatAPressBringsBackTakesTheNextAtOnce) {
    // In the first round a press closes Early and so brings Late back, and the next press closes
    // Late at once. In the second round Early is closed by code, Late appears unasked, and the
    // press that follows is ignored.
    for (const bool isPressed : {true, false}) {
        Late->Show();
        Popups->AddPopupToDisplayStack(Late);
        Early->Show();
        Step(10);
        isPressed ? PressBack() : Early->Hide();
        Step(3);
        ASSERT_TRUE(Late->IsVisible());
        PressBack();
        EXPECT_EQ(Late->IsVisible(), !isPressed);
    }
}

TEST_F(WindowsTest, ReturnPressesTheAffirmativeButNeverWhatDestroysSomething) {
    auto yes = [this] { Told.push_back("yes"); };
    // The last argument marks the answer as one that destroys something, so the key must not
    // confirm it, however long the question has been open.
    Question->Show("Throw it away?", yes, nullptr, true);
    Step(3);
    Press("A");
    EXPECT_TRUE(Question->IsVisible() && Told.empty());
    // The same popup is asked again while still visible, so the key works at once, without the
    // pause that follows a fresh appearance.
    Question->Show("Keep it?", yes);
    Press("A");
    EXPECT_FALSE(Question->IsVisible());
    EXPECT_THAT(Told, ElementsAre("yes"));
}

TEST_F(WindowsTest, TheCounterWaitsForAnEarlierPopupToCloseAndHoldsForOneMessage) {
    Early->Show();
    Message->ShowRezCurrency = true;
    Message->Show("Dear");
    Step();
    // Early no longer counts as visible once it is closing, but its fade still runs. The counter
    // waits for the end of that fade.
    EXPECT_FALSE(Early->IsVisible() || Popups->RezCurrencyContainer->IsVisible());
    Step(3);
    EXPECT_TRUE(Popups->RezCurrencyContainer->IsVisible());
    // ShowRezCurrency is not set again, and it held for the one message, so the next goes without
    // the counter.
    Message->Hide();
    Message->Show("Free");
    Step();
    EXPECT_FALSE(Popups->RezCurrencyContainer->IsVisible());
}

TEST_F(WindowsTest, FrameAndCloseButtonAreBuiltOnce) {
    SceneObject* frame = Element("Frame");
    // The template is switched off, and its parts are its own children, so a copy brings its own
    // title, icon and corner along.
    frame->SetActive(false);
    Popups->PopupFrameTemplate = frame->Add<PopupFullFrame>([&](PopupFullFrame& made) {
        made.LabelTitle = Element("Title", frame)->Add<TranslatedText>();
        made.ImageTitle = Element("Icon", frame)->Add<Image>();
        made.PositionCloseButton = Element("Corner", frame, {200, 100});
        made.AnimationContainerGroup = frame->Add<AnimationContainerGroup>();
        made.AnimationContainerGroup->Animations = {AddFade(frame)};
    });
    Popups->CloseButtonTemplate = Element("Close", nullptr, {-300, 0})->Add<Image>()->Node().Add<Button>();
    auto* group = Late->Node().Add<AnimationContainerGroup>();
    Late->TransitionAnimation = group;
    Late->IsFullFramePopup = true;

    // The second showing must find the frame and button of the first. Building them again would
    // give Late a second child and its group a second animation.
    for (int showing = 0; showing < 2; ++showing) {
        Late->Show();
        Step(3);
        SceneObject* close = Late->Node().Find("Frame/Corner/CloseButton");
        ASSERT_TRUE(close);
        // The template button lies elsewhere, at -300, so this shows that the copy was moved to
        // the frame's corner.
        EXPECT_THAT(close->Position(), IsAt(200, 100));
        hand.Tap(*close);
        EXPECT_FALSE(Late->IsVisible());
    }
    EXPECT_EQ(Late->Node().ChildCount(), 1);
    EXPECT_EQ(group->Animations.size(), 1u);
}

TEST_F(WindowsTest, OnlyItsButtonsAnswerADialogAndOnlyOnce) {
    auto tell = [this](const char* what) { return [=, this] { Told.push_back(what); }; };
    Message->Show("Dismissed", tell("dismissed"));
    Step(3);
    // Back closes the message without running its callback, and the OK that follows comes too late
    // to run it.
    PressBack();
    Message->OnOKPressed();

    Question->Show("Sure?", tell("yes"), tell("no"), true, "Common_Meter");
    // For a destructive question the negative button takes the place of the usual one.
    EXPECT_TRUE(Question->NegativeOkButton->IsActive() && !Question->OkButton->IsActive());
    Question->Confirm();
    // The question has been answered by Confirm, so this must not add a \"no\".
    Question->Cancel();
    EXPECT_THAT(Told, ElementsAre("yes"));
}

TEST_F(WindowsTest, AMessageCanLeadToTheNext) {
    // The callback shows the same popup again. OK must therefore be done with the first message
    // before it runs the callback, or it would close the second or lose its callback.
    Message->Show("First", [this] { Message->Show("Second", [this] { Told.push_back("read"); }); });
    Message->OnOKPressed();
    EXPECT_TRUE(Message->IsVisible());
    Message->OnOKPressed();
    EXPECT_FALSE(Message->IsVisible());
    EXPECT_THAT(Told, ElementsAre("read"));
}

TEST_F(WindowsTest, TheTransitionActsBehindItsCoverAlsoWhileTheGameStandsStill) {
    auto* transition = Element("Transition")->Add<UIGameplayTransition>();
    transition->TransitionActionDelay = 0.45f;
    // With the game's time standing still, the transition has to count its delay in real time.
    Time::SetScale(0);
    transition->Show([this] { Told.push_back("replaced"); });
    Step(3);
    // Replaces the first action and starts the delay again: 0.45 is not yet reached after four
    // steps but is after the fifth, though seven steps have then passed since the first call.
    transition->Show([this] { Told.push_back("acted"); });
    Step(4);
    EXPECT_TRUE(Told.empty());
    Step();
    EXPECT_THAT(Told, ElementsAre("acted"));
    EXPECT_FALSE(transition->IsVisible());

    // Without an action the cover does not go away by itself, and the back key does not remove it
    // either.
    transition->Show(nullptr);
    Step(10);
    PressBack();
    EXPECT_TRUE(transition->IsVisible());
}

TEST_F(WindowsTest, TheCanvasFollowsTheWindowAndIsNeverTooNarrow) {
    Root->Add<UICanvasAutoScaler>();
    // The scale is the smaller of width / 800 and height / 450, so the canvas never falls below
    // 800 by 450. For 1024 x 768 it is 1.28, which gives 800 x 600, and for 1680 x 720 it is 1.6,
    // which gives 1050 x 450.
    const std::pair<glm::ivec2, Vector2> sizes[] = {
        {{1024, 768}, {800, 600}}, {{1680, 720}, {1050, 450}}, {{1600, 900}, {800, 450}}};
    for (auto [window, canvas] : sizes) {
        Window::Resize(window.x, window.y);
        Step();
        EXPECT_THAT(Root->Rectangle()->Size(), IsAt(canvas.x, canvas.y));
    }
}
