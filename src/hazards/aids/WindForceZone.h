#pragma once
#include "hazards/zones/CollidersInside.h"
#include "level/objects/ResizableObject.h"

// A corridor of wind, with the blower at its left end and clouds laid out to its length.
class WindForceZone : public ResizableObject {
public:
    float WindStrength = 0;  // units per second that it adds each second
    Ref<AreaEffector> Effector;
    Ref<BoxCollider> Trigger;
    float ColliderThickness = 0;
    float ColliderLengthPadding = 0;  // the trigger is so much shorter than the zone
    Ref<SpriteRenderer> WindBaseSprite;
    Ref<SpriteRenderer> WindSprite;  // the cloud at the right end, which the others are copies of
    Ref<SceneObject> Mask;           // its selector moves it, to hide the lower part of the blower
    Ref<SceneObject> CloudsContainer;
    Ref<ParticleSystem> Particles;       // they cross the default length in a second
    float MaxOverlap = 0;                // of two clouds
    float MaxOverflowFromCollision = 0;  // how far clouds may run past what they have to cover
    float MinOverflowFromCollision = 0;  // what they have to cover beyond the zone

    void SetXAxis(bool flipX);  // flipped, it blows the other way

    void InitializeSync(bool inPlayMode) override;
    void OnActivated() override { SetForceMagnitude(); }
    void OnSizeChanged() override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerExited(Collider& other) override { _bodyInZone.Remove(other); }

private:
    void SetForceMagnitude();
    void SetBasePositions();
    void SetCloudPositions();
    void SetCloudCount(size_t count);

    bool _flipX = false;
    std::vector<Ref<SpriteRenderer>> _extraClouds;
    CollidersInside _bodyInZone;
};
