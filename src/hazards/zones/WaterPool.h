#pragma once
#include "hazards/zones/CollidersInside.h"
#include "level/objects/ResizableObject.h"

class FXBase;
class LunsaRagdoll;
class Vazi;

// A box of water, with its surface at the top. The effector does the floating; the pool splashes, once for all parts
// of a swimmer, and tells the ball when it is under water.
class WaterPool : public ResizableObject {
public:
    Ref<SpriteRenderer> Sprite;
    Ref<BuoyancyEffector> Buoyancy;     // beside a trigger box and a relay "water"; its settings are in the record
    Ref<FXBase> FXWaterIn, FXWaterOut;  // templates

    void InitializeSync(bool inPlayMode) override;
    void Terminate() override;
    void Save() override;
    void OnSizeChanged() override;
    void OnPhysicsStep() override;
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override;
    void CustomOnTriggerStaying(Collider& other, const std::string& parameter) override;
    void CustomOnTriggerExited(Collider& other, const std::string& parameter) override;

private:
    void CreateFX(FXBase* effect, Vector2 position);

    float _surfaceLevelDelta = 0;                        // from the top edge down to the surface
    OrderedMap<Ref<Vazi>, CollidersInside> _vaziInZone;  // of the rim
    OrderedMap<Ref<LunsaRagdoll>, CollidersInside> _lunsaInZone;
    std::vector<std::pair<Ref<Vazi>, Vector2>> _vaziCollisionPosition;  // first touches of the last step
};
