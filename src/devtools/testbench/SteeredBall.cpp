#include "devtools/testbench/SteeredBall.h"

#include "engine/input/KeyCodes.h"
#include "engine/ui/text/WorldText.h"
#include "presentation/widgets/ButtonExtension.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/input/InputWheel.h"

COMPONENT(SteeredBall, Component, Ball, Wheel, ThrustButton, KickButton, Gauge, Jet, NameTag, Thrust, KickSpeed,
          Seconds, Refill, ShowName)

void SteeredBall::ShowName(const std::string& typed) { NameTag->SetText(TextBlock::Escape(typed)); }

void SteeredBall::OnPhysicsStep() {
    bool isPressed = ThrustButton->IsPressed() || Input::IsKeyHeld(KeyCode::Space);
    Gauge->SetFillAmount(Gauge->FillAmount() + (isPressed ? -1 : 0.5f) * Time::Step() / Seconds);
    bool thrusts = isPressed && Gauge->FillAmount() > 0;
    Jet->EmissionFactor = thrusts ? 1 : 0;
    if (!thrusts) return;
    Vector2 direction = Rotated({1, 0}, Wheel->Angle() * RadiansToDegrees);
    Ball->SetVelocity(Ball->Velocity() + direction * Thrust * Time::Step());
    Jet->Node().SetUp(-direction);
}

void SteeredBall::OnFrame() {
    constexpr float Cost = 0.25f;  // of the gauge
    if (!KickButton->IsDown() || Gauge->FillAmount() < Cost) return;
    Gauge->SetFillAmount(Gauge->FillAmount() - Cost);
    Ball->SetVelocity({Ball->Velocity().x, KickSpeed});
}
