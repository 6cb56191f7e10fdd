/*
 * Checks how the carousel moves between its cards, by calls, taps, drags and the wheel, and how
 * cards look away from the centre. The fixture builds a scroll view with five cards and lets one
 * step pass so that the carousel is set up. Tests then read the distance of a card from the
 * centre, the current index and the list of clicks, which the cards' actions fill.
 */
#include "presentation/widgets/CarouselScrollView.h"

#include "support/CanvasScreen.h"

// Five cards, 200 apart, behind a viewport as wide as one.
class CarouselTest : public CanvasScreen {
protected:
    CarouselTest() {
        SceneObject* strip = Element("Strip", nullptr, {0, 0}, {800, 200});
        strip->Add<Image>();
        auto* view = strip->Add<ScrollView>();
        view->Vertical = false;
        view->Viewport = Element("Viewport", strip, {0, 0}, {200, 200})->Rectangle();
        // The content is shifted by 400 and the first card sits at -400 within it, so card 0
        // starts in the centre of the viewport.
        view->Content = Element("Content", &view->Viewport->Node(), {400, 0}, {1000, 200})->Rectangle();
        for (int i = 0; i < 5; ++i) {
            SceneObject* card = Element("Card", &view->Content->Node(), {-400 + 200 * i, 0}, {200, 200});
            Cards.push_back(card->Add<CarouselScrollViewItem>());
            Cards.back()->Content = card->Rectangle();
            Cards.back()->ClickedAction = [this, i] { Clicked.push_back(i); };
        }
        Carousel = strip->Add<CarouselScrollView>();
        Carousel->RectFocusZone = view->Viewport;
        Carousel->ButtonRight = Element("Right");
        Step();
    }

    CarouselScrollView* Carousel;
    std::vector<CarouselScrollViewItem*> Cards;
    std::vector<int> Clicked;
};

TEST_F(CarouselTest, TheEndsAreReachedAtAnyFrameRate) {
    // Frame lengths are in nanoseconds: a tenth and a sixtieth of a second.
    for (int frame : {100'000'000, 16'666'667})
        for (auto [index, reached] : {std::pair(7, 4), std::pair(-1, 0)}) {
            int arrivals = 0;
            // The next call replaces this move before a frame has run, so its callback must never
            // be called.
            Carousel->MoveCarouselToIndex(2, [] { FAIL() << "it was replaced"; });
            Carousel->MoveCarouselToIndex(index, [&] { ++arrivals; }, 2);
            for (int i = 0; i < 100; ++i) Loop::Frame(frame);
            EXPECT_EQ(arrivals, 1);
            EXPECT_NEAR(Cards[size_t(reached)]->OffsetFromCenter(), 0, 0.01f);
            EXPECT_EQ(Carousel->ButtonRight->IsActive(), reached < 4);
        }
}

TEST_F(CarouselTest, AJumpTakesOneFrameAndMayStartTheNextMove) {
    // The callback starts a new move from within the end of the old one. Ending the old move must
    // not wipe the new target, card 4.
    Carousel->MoveCarouselToItem(Cards[3], [this] { Carousel->MoveCarouselByIncrement(1); }, 0);
    Step();
    EXPECT_TRUE(Cards[3]->IsFocused());
    EXPECT_EQ(Carousel->CurrentMoveToTarget(), Cards[4]);
}

TEST_F(CarouselTest, ATapAnywhereClicksTheFocusedCard) {
    // The finger moves 9.99 and then 10.99 pixels. Just the first still counts as a tap, and it
    // clicks card 0, which has the focus, though card 1 was pressed.
    for (float pixels : {10.f, 11.f}) {
        hand.Press(0, Cards[1]->Node());
        hand.Move(0, {0, pixels - 0.01f});
        hand.Release(0);
    }
    EXPECT_THAT(Clicked, testing::ElementsAre(0));
}

TEST_F(CarouselTest, ADragEndsOnTheNearestCardAlsoFromAButton) {
    for (int card : {0, 1}) {
        // With a button on the card the press lands on that button, and the drag must still reach
        // the carousel. This round starts from card 1, where the first one ended.
        if (card == 1) Cards[1]->Node().Add<Image>()->Node().Add<Button>();
        hand.Press(0, Cards[size_t(card)]->Node());
        for (float pixels : {-20.f, -300.f}) hand.Move(0, {pixels, 0});
        Step(3);
        hand.Release(0);
        Step(10);
        EXPECT_EQ(Carousel->CurrentItemIndex(), card + 1);
        EXPECT_NEAR(Cards[size_t(card + 1)]->OffsetFromCenter(), 0, 0.01f);
    }
}

TEST_F(CarouselTest, ASecondFingerLeavesItToTheOneThatDrags) {
    hand.Press(0, Cards[0]->Node());
    for (float pixels : {-20.f, -150.f}) hand.Move(0, {pixels, 0});
    // The second finger's press and release must neither click nor start a snap, so the offset
    // stays exactly the same while the first finger is down.
    const float dragged = Cards[0]->OffsetFromCenter();
    hand.Press(1, Cards[1]->Node());
    hand.Release(1);
    Step(10);
    EXPECT_EQ(Cards[0]->OffsetFromCenter(), dragged);
    EXPECT_TRUE(Clicked.empty());

    hand.Move(0, {-100, 0});
    hand.Release(0);
    Step(20);
    EXPECT_NEAR(Carousel->GetFocusedItem()->OffsetFromCenter(), 0, 0.01f);
}

TEST_F(CarouselTest, OnlyWholeNotchesOfTheWheelTurnIt) {
    std::vector<int> places;
    // Parts of a notch add up: -0.25, -0.25 and -0.5 make one step to card 1. They are not simply
    // summed without end, though: a running sum would leave -0.4 before the last turn, and 1 more
    // would give 0.6, too little to go back from card 4 to 3.
    for (float turn : {-0.25f, -0.25f, -0.5f, -0.9f, 0.5f, -1.f, -2.f, 1.f}) {
        hand.Wheel(Hand::PlaceOf(Carousel->RectFocusZone->Node()), turn);
        places.push_back(Carousel->CurrentItemIndex());
    }
    EXPECT_THAT(places, testing::ElementsAre(0, 0, 1, 1, 1, 2, 4, 3));
}

TEST_F(CarouselTest, CardsFadeAndShrinkWithTheirDistance) {
    CarouselScrollViewItem& card = *Cards[1];
    card.TargetCanvasGroup = card.Node().Add<CanvasGroup>();
    // Card 1 is 200 from the centre, halfway between 100 and 300, so its alpha is halfway from 1
    // to 0.4, that is 0.7. For the scale 200 is a quarter of 800, which takes a quarter of the way
    // from 1 to 0.6 and gives 0.9.
    card.AnimateFade = true, card.FadeStartDistance = 100, card.FadeEndDistance = 300, card.UnfocusedAlpha = 0.4f;
    card.AnimateScale = true, card.ScaleEndDistance = 800, card.ScaleUnfocused = 0.6f;
    Step();
    EXPECT_THAT(Vector2(card.TargetCanvasGroup->Alpha, card.Node().Scale().x), IsAt(0.7f, 0.9f));
}
