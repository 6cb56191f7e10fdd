/*
 * Sets three medal marks along a bar at the checkpoint thresholds, and flies a medal to its mark
 * when a grade is reached. The flight has two steps, the group animation and then the scale
 * animation, and _groupWasPlaying tells OnFrame which of them it is waiting for. A flight that
 * runs to its end also resets the time scale, while a call to Clear from elsewhere only stops the
 * animations and hides the medal.
 */
#include "screens/main/run/UIMedal.h"

#include "foundation/EngineExtensions.h"
#include "level/run/CheckpointManager.h"
#include "presentation/animation/transitions/AnimationScale.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(UIMedal, Component, Container, MedalBronze, MedalSilver, MedalGold, ImageBronze, ImageSilver, ImageGold,
          SideWidth, Flying, Group, AnimationFlying, AnimationScaleFlying, Reached)

void UIMedal::OnEnabled() {
    const CheckpointManager* checkpoints = CheckpointManager::Instance();
    if (!checkpoints) return;
    auto place = [](SceneObject& mark, float share, float width) {
        // Positions count from the middle: at a width of 200, a share of 0.75 lies at 50 and one
        // of 0.25 at -50.
        SetLocalPosition(mark, width * (share - 0.5f), Axes::X);
    };
    place(*MedalBronze, checkpoints->BronzeTreshold, Container->Width() - 2 * SideWidth);
    place(*MedalSilver, checkpoints->SilverTreshold, Container->Width());
    place(*MedalGold, checkpoints->GoldTreshold, Container->Width());
}

void UIMedal::Reached(Data::Level::CheckpointGrade grade) {
    using enum Data::Level::CheckpointGrade;
    if (grade == Bronze) FlyTo(*MedalBronze, *ImageBronze);
    if (grade == Silver) FlyTo(*MedalSilver, *ImageSilver);
    if (grade == Gold) FlyTo(*MedalGold, *ImageGold);
}

// It starts below the middle of the bar.
void UIMedal::FlyTo(const SceneObject& mark, const Image& image) {
    // Cancels the mark's own x, so a mark at 50 gets an offset of -50.
    AnimationFlying->SlideInInfo.Offset.x = -mark.LocalPosition().x;
    AnimationFlying->SetDefaultPosition(mark.LocalPosition());
    Flying->SetSprite(image.Sprite());
    Flying->Node().SetActive(true);
    Group->Play();
    _groupWasPlaying = true;
}

void UIMedal::Clear() {
    Group->Stop();
    AnimationScaleFlying->Stop();
    Flying->Node().SetActive(false);
}

void UIMedal::OnFrame() {
    if (!Flying->Node().IsActive()) return;
    if (_groupWasPlaying && !Group->IsPlaying()) {
        // Lowered before the second step, so that the branch below can notice its end.
        _groupWasPlaying = false;
        AnimationScaleFlying->Play(false);
    } else if (!_groupWasPlaying && !AnimationScaleFlying->IsPlaying()) {
        Clear();
        TimeScaleManager::Instance()->Reset();  // the checkpoint's slow motion
    }
}
