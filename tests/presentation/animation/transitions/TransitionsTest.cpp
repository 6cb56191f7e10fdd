/*
 * Moves one target of 100 by 100 at (30, 20) in and out with scale, rotation, move, slide and
 * morph, and at last switches it off with a timed event. Five steps are half of a way, so the
 * expected values are midpoints between start and end; where a way has to be finished, the tests
 * take eleven steps, one more than it needs. Play places the target at its start at once, and the
 * steps then lead it on.
 */
#include "presentation/animation/events/AnimationEvent.h"
#include "presentation/animation/transitions/AnimationMorphRectTransform.h"
#include "presentation/animation/transitions/AnimationMove.h"
#include "presentation/animation/transitions/AnimationRotate.h"
#include "presentation/animation/transitions/AnimationScale.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "support/CanvasScreen.h"

// Each way takes a second.
class TransitionsTest : public CanvasScreen {
protected:
    SceneObject* Target = Element("Target", nullptr, {30, 20});
};

TEST_F(TransitionsTest, AResetBeforeTheFirstPlayChangesNothing) {
    // Place and rotation differ from zero so that a reset which wrote back values it had not yet
    // remembered would show.
    Target->SetLocalRotation(40);
    const std::initializer_list<AnimationUnit*> all = {Target->Add<AnimationScale>(), Target->Add<AnimationRotate>(),
                                                       Target->Add<AnimationMove>(), Target->Add<AnimationSlide>(),
                                                       Target->Add<AnimationMorphRectTransform>()};
    for (AnimationUnit* animation : all) animation->ResetToDefaultState();
    EXPECT_THAT(Target->Position(), IsAt(30, 20));
    EXPECT_THAT(Target->Rectangle()->Size() * Target->Scale(), IsAt(100, 100));
    EXPECT_EQ(Target->LocalRotation(), 40);
}

TEST_F(TransitionsTest, ScaleAndRotationHaveAWayOutOfTheirOwn) {
    auto* scale = Target->Add<AnimationScale>();
    scale->UseDifferentOutScale = true, scale->ExitScale = {3, 3, 1};
    auto* turn = Target->Add<AnimationRotate>();
    turn->StartRotationOffset = 90, turn->UseDifferentOutOffset = true, turn->ExitOffset = 20;
    // The way out is played while the way in is half done. It still starts from the state of rest:
    // halfway from 1 to 3 is 2 and from 0 to 20 is 10, whereas from 0.5 the size would be 1.75.
    for (auto [isIn, size, degrees] : {std::tuple(true, 0.5f, 45.f), std::tuple(false, 2.f, 10.f)}) {
        scale->Play(isIn), turn->Play(isIn);
        Step(5);
        EXPECT_THAT(Vector2(Target->Scale().x, Target->LocalRotation()), IsAt(size, degrees));
    }
}

TEST_F(TransitionsTest, AMoveArcsInAndGoesBackOut) {
    auto* move = Target->Add<AnimationMove>();
    move->MoveInInfo = {.StartPosition = {PositionType::Transform, Element("Start", nullptr, {-170, 20})},
                        .LobeHeight = 100};
    move->Play();
    Step(5);
    // Halfway between -170 and 30 lies -70, and the lobe lifts the middle by its full height, from
    // 20 to 120.
    EXPECT_THAT(Target->Position(), IsAt(-70, 120));
    move->Play(false);
    Step(11);
    EXPECT_THAT(Target->Position(), IsAt(-170, 20));
    move->Stop();
    EXPECT_TRUE(move->IsAtDefaultPosition());
}

TEST_F(TransitionsTest, AMorphBlendsSizeAndPlace) {
    auto* morph = Target->Add<AnimationMorphRectTransform>();
    morph->MorphInInfo.StartRect = {RectType::RectTransform, Element("Small", nullptr, {130, 0}, {20, 0})->Rectangle()};
    morph->Play();
    Step(5);
    // Start and target are averaged: x from 130 and 30 to 80, width from 20 and 100 to 60, height
    // from 0 and 100 to 50.
    EXPECT_THAT(Target->Position(), IsAt(80, 10));
    EXPECT_THAT(Target->Rectangle()->Size(), IsAt(60, 50));
}

TEST_F(TransitionsTest, ASlideStartsJustBeyondTheEdgeOfTheWindowAsItIsNow) {
    auto* slide = Target->Add<AnimationSlide>();
    // The starts fit a canvas of 800 by 450: half of its width plus half of the target gives 400 +
    // 50, half of its height 225 + 50.
    const std::pair<SlideType, Vector2> starts[] = {{SlideType::Left, {-450, 20}},
                                                    {SlideType::Right, {450, 20}},
                                                    {SlideType::Top, {30, 275}},
                                                    {SlideType::Bottom, {30, -275}}};
    for (auto [direction, start] : starts) {
        slide->SlideInInfo.SlideDirection = direction;
        slide->Play();
        EXPECT_THAT(Target->Position(), IsAt(start.x, start.y));
        // Leaves the target off its place, so the next Play has to start from the remembered one
        // and not from where it is.
        Step(2);
    }
    slide->SlideInInfo.SlideDirection = SlideType::Left;
    slide->SetDefaultPosition({0, -60});
    Window::Resize(1680, 720);
    Step(10);
    EXPECT_THAT(Target->Position(), IsAt(0, -60));
    slide->Play(false);
    Step(11);
    // At 1680 by 720 a canvas still 450 high is 1050 wide, so the edge is at 525 and the target 50
    // further out.
    EXPECT_THAT(Target->Position(), IsAt(-575, -60));
}

TEST_F(TransitionsTest, ACueFiresAfterItsDelayUnlessStoppedOrPlayedOut) {
    // The cue sits on the root, not on the target that it switches off.
    auto* cue = Root->Add<AnimationEventSetActive>();
    cue->UseCustomTarget = true, cue->CustomTarget = Target, cue->StartDelay = 0.15f;
    // With Toggle a single firing by the stopped cue or the one played out would leave the target
    // inactive at the first check.
    cue->ActionSetActive = AnimationEventSetActive::SetActiveAction::Toggle;
    cue->Play();
    cue->Stop();
    cue->Play(false);
    Step(5);
    cue->Play();
    Step(2);
    EXPECT_TRUE(Target->IsActive());
    Step();
    EXPECT_FALSE(Target->IsActive());
}
