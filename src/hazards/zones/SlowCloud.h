#pragma once
#include "hazards/zones/CollidersInside.h"
#include "level/objects/LevelObject.h"

class SpriteAnimation;

// Drags on the ball, or on its fallen rider, for as long as they are inside.
class SlowCloud : public LevelObject {
public:
    float Density = 0;                 // the drag inside
    float RotationSpeed = 0;           // degrees in 20 steps; also in the record
    Ref<SpriteAnimation> EntryEffect;  // a puff where its edge is crossed
    Ref<SceneObject> SpriteTransform;  // spins

    void InitializeSync(bool inPlayMode) override;
    void Save() override;
    void OnPhysicsStep() override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerStaying(Collider& other) override;
    void OnTriggerExited(Collider& other) override;

private:
    void ShowPuff(const Collider& collider);

    CollidersInside _bodyInZone;
};
