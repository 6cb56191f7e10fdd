#pragma once
#include "hazards/projectiles/ProjectileTriggerSpawner.h"

// A nest. Its first enemy sits in it until the ball comes near; later ones follow at once.
class FlyingEnemySpawner : public ProjectileTriggerSpawner {
public:
    Ref<Collider> LaunchTrigger;  // on the root
    LayerMask ActivationLayers{0};
    Ref<SceneObject> PlaceholderSprite;  // stands for the enemy while a pattern is edited

    void InitializeSync(bool inPlayMode) override;
    void OnTriggerEntered(Collider& other) override;

protected:
    bool ReadyProjectile() override { return _launchTriggered; }

private:
    bool _launchTriggered = false;
};
