/*
 * Works out one frame of movement with drag, thrust and a top speed.
 */
#include "hazards/damage/MoverHelper.h"

#include "engine/core/Time.h"

Vector2 MoverHelper::AccelerateTowards(Vector2 currentSpeed, Vector2 acceleration, float maxSpeed) {
    // Drag as a power of the time does not depend on the frame rate: after 0.5 s without thrust
    // about 22 % of the speed is left.
    Vector2 speed = currentSpeed * std::pow(0.05f, Time::Delta()) + acceleration * Time::Delta();
    float length = glm::length(speed);
    // Scaling the whole vector caps the speed and keeps its direction.
    return length > maxSpeed ? speed * (maxSpeed / length) : speed;
}
