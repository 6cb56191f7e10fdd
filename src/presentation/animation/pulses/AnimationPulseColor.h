#pragma once
#include "presentation/animation/AnimationPulse.h"

// Swings between two colours, about their middle; it also ends there.
class AnimationPulseColor : public AnimationPulse {
public:
    ColorTargetTypes TargetType = ColorTargetTypes::Image;  // a mesh keeps its colour
    Color MinColor = White;
    Color MaxColor = White;

    void ResetToDefaultState() override;

protected:
    void Init() override { _defaultColor = TargetColor(); }
    void UpdateAnimation() override;

private:
    Color TargetColor();
    void SetTargetColor(const Color& color);

    Color _defaultColor = White;
};
