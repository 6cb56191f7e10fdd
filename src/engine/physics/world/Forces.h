#pragma once
#include "engine/physics/world/ContactPairs.h"
#include "engine/physics/world/JointState.h"
#include "engine/physics/Effectors.h"

// What pulls and pushes bodies before a step, beside the library's own gravity, contacts and joints.
namespace engine {

void Blow(const AreaEffector& wind, const ContactPairs& pairs);
void Float(const BuoyancyEffector& pool, const ContactPairs& pairs, b2Vec2 gravity);
void Pull(std::span<JointState* const> springs);

}  // namespace engine
