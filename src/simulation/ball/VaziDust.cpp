/*
 * Turns contacts of the soft body's colliders into bursts of dust, sized by the velocity stored at
 * the physics step.
 */
#include "simulation/ball/VaziDust.h"

#include "simulation/ball/SoftBody2D.h"

COMPONENT(VaziDust, Component, SoftBody, Dust, SpeedPerPuff, RollingSpeed, RollingChance)

void VaziDust::OnStart() {
    for (OnCollision* relay : SoftBody->CollidersRoot->GetAllInChildren<OnCollision>()) relay->AddTarget(this);
}

void VaziDust::OnPhysicsStep() { _velocity = SoftBody->Velocity(); }

void VaziDust::CustomOnContactBegan(const Contact& contact, const std::string&) {
    if (contact.Points.empty()) return;
    const ContactPoint& point = contact.Points.front();
    // Hitting straight on at 450 with 150 per puff gives 3; gliding along gives 0, which leaves it
    // to chance.
    int puffs = int(-glm::dot(_velocity, point.Normal) / SpeedPerPuff);
    if (puffs < 1 && glm::length(_velocity) > RollingSpeed && Random::Value() < RollingChance) puffs = 1;
    if (puffs < 1) return;
    Dust->Node().SetPosition(point.Position);
    Dust->Node().SetUp(point.Normal);
    Dust->Emit(puffs);
}
