#pragma once
#include <optional>

#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationFade;
class AnimationPulse;
class AnimationSlide;
class AnimationSpriteSequence;
class Vazi;

// The time that is left, as three bars that slide out of a mask: the trail of a loss, the value to come, and the
// present one. For the tutorials it can act out running dry and being filled.
class UILifetime : public Component {
public:
    Ref<Rectangle> LifetimeRectTransform;
    Ref<Rectangle> Background;                        // as long as a full bar
    Ref<Rectangle> DepletedBar, PreviewBar, FuelBar;  // from back to front
    Ref<Image> ImagePreviewBar, ImageFuelBar;
    float PreviewPowerUpFlashSpeed = 0.5f;  // seconds
    Ref<SceneObject> LeftPosition, RightPosition;
    Ref<::AnimationSlide> AnimationSlide;
    float DepletingAnimationPercent = 0.1f, DepletingAnimationTime = 2;
    float FillAnimationOrbTimePercent = 0.1f;  // share of the bar for each orb
    float FillAnimationSpeed = 0.003f;         // share of the bar for each frame
    Ref<AnimationSpriteSequence> AnimationStopWatch;
    std::shared_ptr<Sprite> NormalSprite;
    float RatioToWarn = 0.25f;
    Ref<AnimationFade> WarningFade;
    Ref<AnimationPulse> WarningPulse;

    Vector2 EndGaugePosition() const;  // in the world: where orbs land
    void ToggleFillAnimation();
    void ToggleDepletingAnimation();
    void FlashGaugeSlider(Slider* slider);

    void OnFrame() override;

private:
    float Ratio(float seconds) const;
    float FuelRatio() const;
    float FillStartRatio() const;
    float FlashAlpha() const;
    void PlaceBars(float depleted, float preview, float fuel);
    void UpdateSlide();
    void UpdateNormal();
    void UpdateStopWatch(bool isRunning);
    void UpdateWarning(bool isLow, bool canBlink);
    void UpdateDepletingAnimation();
    void UpdateFillAnimation();

    bool _depletingAnimation = false, _fillAnimation = false;
    float _depletingAnimationTime = 0;
    float _fillAnimationPreviewBar = 0, _fillAnimationFuelBar = 0;
    std::optional<Vector2> _fillAnimationOrbStartingPosition;
    Ref<Vazi> _vazi;
};
