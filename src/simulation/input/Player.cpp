/*
 * Copies the steering from InputManager into the ball's commands each frame, and writes none when
 * the run is over or replayed.
 */
#include "simulation/input/Player.h"

#include "level/run/LevelManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/input/InputManager.h"

COMPONENT(Player, Component, VaziLord)

void Player::OnFrame() {
    const LevelManager* levels = LevelManager::Instance();
    if (!VaziLord || !VaziLord->Lunsa || Vazi::IsRunOver() || (levels && levels->IsReplayMode())) return;

    const InputManager& input = *InputManager::Instance();
    Vector2 stick(input.GetJoystickAxisX(), input.GetJoystickAxisY());
    VaziLord->CommandMovementAxisX = input.GetAxisX();
    // At most one of the two is nonzero: the stick reads 0 while the wheel is shown, and a hidden
    // wheel gives zero.
    VaziLord->CommandDirection = glm::clamp(input.GetWheelDirection() + stick, -1.f, 1.f);
    VaziLord->CommandSweatPack = input.IsPressingSweat();
    VaziLord->CommandKick = input.HasPressedKick() && Time::Scale() > 0;  // else the press is for what holds the run
}
