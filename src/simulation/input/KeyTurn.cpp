/*
 * Turns a direction towards the wanted one at a growing speed and lands on it without overshoot.
 */
#include "simulation/input/KeyTurn.h"

#include <algorithm>

Vector2 KeyTurn::Advance(Vector2 from, Vector2 wanted, float seconds) {
    constexpr float FirstSpeed = 120, TopSpeed = 540, Acceleration = 1800;
    float left = SignedAngle(from, wanted);
    if (std::abs(left) > 179) left = std::copysign(left, from.x - from.y);  // straight back: over the top
    // The first step, or one that reverses, turns at 120; with steps of 0.02 s the next go at 156
    // and 192.
    float speed = left * _speed > 0 ? std::abs(_speed) + Acceleration * seconds : FirstSpeed;
    _speed = std::copysign(std::min(speed, TopSpeed), left);
    float turn = _speed * seconds;
    if (std::abs(turn) < std::abs(left)) return Rotated(from, turn);
    Stop();
    return wanted;
}
