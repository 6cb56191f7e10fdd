#pragma once
#include "level/objects/LevelObject.h"
#include "simulation/powerups/GiveOrbs.h"

class Smoke;

// Burns while it is activated, until water touches it: then it shrinks, smokes and gives its orbs. What
// burns the ball is a component beside its collider.
class Fire : public LevelObject {
public:
    Ref<engine::Collider> Collider;  // gets lower with the flames
    Ref<::Smoke> Smoke;              // template
    Ref<SceneObject> BurningFireContainer;
    LayerMask ExtinguishMask{0};  // what counts as water
    float ExtinguishTime = 1;     // seconds
    Ref<SceneObject> FlamingBase, ExtinguishedBase;
    ::GiveOrbs GiveOrbs;

    void InitializeSync(bool inPlayMode) override;
    void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) override;
    void OnActivated() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    void CustomOnTriggerEntered(engine::Collider& other, const std::string& parameter) override;

protected:
    virtual Vector2 GetSmokePosition() const;
    virtual void SetVisual();

    bool _hitWithWater = false;  // it is going out, and nothing stops that

private:
    void PuffSmoke() const;

    float _extinguishTime = 0;  // seconds so far
    float _flames = 1;          // share of their full size
};
