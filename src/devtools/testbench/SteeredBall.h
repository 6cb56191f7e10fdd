#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class ButtonExtension;
class InputWheel;
class SoftBody2D;
namespace engine {
class WorldText;
}

// Lets wheel and buttons move a soft body, for as long as the gauge lasts.
class SteeredBall : public Component {
public:
    Ref<SoftBody2D> Ball;
    Ref<InputWheel> Wheel;
    Ref<ButtonExtension> ThrustButton, KickButton;
    Ref<Image> Gauge;
    Ref<ParticleSystem> Jet;  // blows upwards in its own frame
    Ref<WorldText> NameTag;
    float Thrust = 480;  // units per second squared
    float KickSpeed = 220;
    float Seconds = 4;  // of thrust in a full gauge; it fills half as fast

    void Refill() { Gauge->SetFillAmount(1); }
    void ShowName(const std::string& typed);

    void OnPhysicsStep() override;
    void OnFrame() override;
};
