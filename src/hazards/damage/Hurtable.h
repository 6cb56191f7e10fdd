#pragma once
#include "engine/Engine.h"
#include "level/objects/LevelObjectType.h"
#include "simulation/effects/ChangeTypes.h"

// What a hazard does to the ball that touches it: pushes it away and takes a share of its lifetime.
struct Hurtable {
    float LifetimeToRemove = 0.05f;  // of the full bar
    float BounceSpeed = 200;         // 0: no push
    ChangeTypes DamageType = ChangeTypes::NeutralDecrease;

    void OnContactBegan(const engine::Contact& contact, LevelObjectType objectType, bool affectLayer) const;
    // Pushes away from `otherColliderPosition`.
    void OnTriggerEntered(engine::Collider& collider, engine::Vector2 otherColliderPosition, LevelObjectType objectType,
                          bool affectLayer) const;
};
