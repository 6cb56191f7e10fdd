/*
 * Draws the lifetime as three bars that are shifted within the gauge. A frame first slides the
 * gauge in or out with the life of the ball, then lets one source place the bars: the real
 * lifetime, or one of two demonstrations that are toggled from outside, where the depleting one
 * goes before the filling one. The sources work with ratios from empty to full, and PlaceBars
 * turns these into positions. Until a ball has been found, frames do nothing.
 */
#include "screens/main/run/UILifetime.h"

#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/widgets/RichTextLabelExtensions.h"
#include "screens/UIController.h"
#include "screens/Share.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/TimeScaleManager.h"

COMPONENT(UILifetime, Component, LifetimeRectTransform, Background, DepletedBar, PreviewBar, FuelBar, ImagePreviewBar,
          ImageFuelBar, PreviewPowerUpFlashSpeed, LeftPosition, RightPosition, AnimationSlide,
          DepletingAnimationPercent, DepletingAnimationTime, FillAnimationOrbTimePercent, FillAnimationSpeed,
          AnimationStopWatch, NormalSprite, RatioToWarn, WarningFade, WarningPulse, ToggleFillAnimation,
          ToggleDepletingAnimation, FlashGaugeSlider)

Vector2 UILifetime::EndGaugePosition() const {
    // Undoes the shift of PlaceBars: a preview bar at -50 in a gauge 200 wide gives -0.25 + 1 =
    // 0.75, which is then taken as the place between the two end markers.
    float ratio = SafeShare(PreviewBar->Node().LocalPosition().x, Background->Width()) + 1;
    float x = std::lerp(LeftPosition->Position().x, RightPosition->Position().x, ratio);
    return {x, LifetimeRectTransform->Node().Position().y};
}

// Needs the ball. FuelRatio tests for it, so the demonstrations can be toggled before the first
// frame has found one.
float UILifetime::Ratio(float seconds) const { return SafeShare(seconds, _vazi->Lifetime->MaxLifetime()); }
float UILifetime::FuelRatio() const { return _vazi ? Ratio(_vazi->Lifetime->Transition()) : 0; }

// From 1 to 0 and back.
float UILifetime::FlashAlpha() const {
    // Also keeps a speed of 0 from becoming a divisor.
    if (PreviewPowerUpFlashSpeed <= 0) return 1;
    // The value is the seconds from one extreme to the other, so a larger one flashes more slowly.
    // With 0.5, the alpha is 1 at 0 seconds, 0.5 at 0.25, 0 at 0.5 and 1 again at 1.
    return float(std::abs(1 - std::fmod(Time::Now() / PreviewPowerUpFlashSpeed, 2)));
}

void UILifetime::FlashGaugeSlider(Slider* slider) {
    if (slider && slider->TargetGraphic) slider->TargetGraphic->SetAlpha(FlashAlpha());
}

void UILifetime::PlaceBars(float depleted, float preview, float fuel) {
    // A ratio of 1 leaves a bar in place; 0 moves it to the left by the whole length.
    float length = Background->Width();
    DepletedBar->Node().SetLocalPosition(Vector2((depleted - 1) * length, 0));
    PreviewBar->Node().SetLocalPosition(Vector2((preview - 1) * length, 0));
    FuelBar->Node().SetLocalPosition(Vector2((fuel - 1) * length, 0));
}

void UILifetime::OnFrame() {
    if (!_vazi) _vazi = GameManager::Instance()->Vazi();
    if (!_vazi) return;
    UpdateSlide();
    // Comes after the slide, so the gauge can still leave after a death, with the bars where they
    // were.
    if (_vazi->IsDead()) return;
    if (_depletingAnimation)
        UpdateDepletingAnimation();
    else if (_fillAnimation)
        UpdateFillAnimation();
    else
        UpdateNormal();
}

void UILifetime::UpdateSlide() {
    bool isAlive = !_vazi->IsDead();
    // A slide under way is left to finish. The comparison is made again in the next frames, so a
    // change of life in the meantime is caught up with.
    if (AnimationSlide->IsIn != isAlive && !AnimationSlide->IsPlaying()) AnimationSlide->Play(isAlive);
}

void UILifetime::UpdateNormal() {
    const Lifetime& lifetime = *_vazi->Lifetime;
    float fuel = FuelRatio();
    bool hasLost = lifetime.Old() > lifetime.Current();
    // After a loss the depleted bar stays at the old level: with a maximum of 60, an old value of
    // 45 and a current one of 30, it stands at 0.75 and the preview at 0.5, and the stretch
    // between them is what was lost.
    PlaceBars(hasLost ? Ratio(lifetime.Old()) : fuel, Ratio(lifetime.Current()), fuel);
    ImagePreviewBar->SetAlpha(_vazi->HasEffect(EffectType::Magnet) ? FlashAlpha() : 1);

    bool hasStopWatch = _vazi->HasEffect(EffectType::Currency);
    UpdateStopWatch(hasStopWatch);
    // An empty gauge gives no warning. While the stop watch runs, the blinking stops but the pulse
    // goes on.
    UpdateWarning(fuel <= RatioToWarn && fuel != 0, !hasStopWatch);
}

void UILifetime::UpdateStopWatch(bool isRunning) {
    // Acts on a change only, so the normal sprite is put back once, when the stop watch ends, and
    // not in each frame.
    if (isRunning == AnimationStopWatch->IsPlaying()) return;
    if (isRunning) return AnimationStopWatch->Play();
    AnimationStopWatch->Stop();
    ImageFuelBar->SetSprite(NormalSprite);
}

void UILifetime::UpdateWarning(bool isLow, bool canBlink) {
    // A fade that has ended is played again in the other direction, which makes the blinking.
    if (!isLow || !canBlink)
        WarningFade->Stop();
    else if (!WarningFade->IsPlaying())
        WarningFade->Play(!WarningFade->IsIn);

    if (!isLow)
        WarningPulse->Stop();
    else if (!WarningPulse->IsPlaying())
        WarningPulse->Play();
}

// ---- for the tutorials, while the game stands still ----

void UILifetime::ToggleDepletingAnimation() {
    _depletingAnimation = !_depletingAnimation;
    // Refilled on switching off too, so each demonstration begins with its full time.
    _depletingAnimationTime = DepletingAnimationTime;
}

void UILifetime::UpdateDepletingAnimation() {
    float left = SafeShare(_depletingAnimationTime, DepletingAnimationTime);
    // With the full time left this is the real fuel; as the time runs out the bars near
    // DepletingAnimationPercent, then jump back and start over.
    float ratio = std::lerp(DepletingAnimationPercent, FuelRatio(), left);
    PlaceBars(ratio, ratio, ratio);
    _depletingAnimationTime -= Time::RealDelta();
    if (_depletingAnimationTime <= 0) _depletingAnimationTime = DepletingAnimationTime;
}

// With room for an orb, or a full bar would call for one in every frame.
float UILifetime::FillStartRatio() const { return std::min(FuelRatio(), 1 - FillAnimationOrbTimePercent); }

void UILifetime::ToggleFillAnimation() {
    _fillAnimation = !_fillAnimation;
    // Both bars start level, so the first step of the fuel bar already reaches the preview and
    // sends off an orb.
    _fillAnimationPreviewBar = _fillAnimationFuelBar = FillStartRatio();
    // The next message may have its picture elsewhere, so the place is looked for again.
    _fillAnimationOrbStartingPosition.reset();
}

// Each time that the bar has caught up, the next orb leaves its picture in the message.
void UILifetime::UpdateFillAnimation() {
    RichTextLabel& message = *UIController::Instance()->InGameMenu->LabelInGameMessage;
    // Without a text there is no picture from which an orb could leave; under the pause menu the
    // demonstration stands still.
    if (message.Text().empty() || TimeScaleManager::IsPauseMenuOpened()) return;
    PlaceBars(_fillAnimationFuelBar, _fillAnimationPreviewBar, _fillAnimationFuelBar);
    // Added once per frame, whatever its length.
    _fillAnimationFuelBar += FillAnimationSpeed;
    if (_fillAnimationFuelBar < _fillAnimationPreviewBar) return;

    if (_fillAnimationPreviewBar >= 1) _fillAnimationPreviewBar = _fillAnimationFuelBar = FillStartRatio();
    // From a start of 0.5 with orbs of 0.2, the preview goes to 0.7, 0.9 and, capped, 1. When the
    // fuel bar has reached that, both fall back to the start and the preview moves on to 0.7 in
    // the same frame.
    _fillAnimationPreviewBar = std::min(_fillAnimationPreviewBar + FillAnimationOrbTimePercent, 1.f);
    // Looked for once after each toggle; later orbs leave from the same place.
    if (!_fillAnimationOrbStartingPosition)
        _fillAnimationOrbStartingPosition =
            RichTextLabelExtensions::FindCharacterPosition(message, FontSprites::TimeOrb, TextAlignment::Center);
    CurrencyManager::Instance()->CreateFlyingTimeOrbs(1, *_fillAnimationOrbStartingPosition, true, true);
}
