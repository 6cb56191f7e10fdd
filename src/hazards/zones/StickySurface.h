#pragma once
#include "hazards/zones/CollidersInside.h"
#include "level/objects/LevelObject.h"

class LunsaRagdoll;
class SoftBody2D;
class StickyString;
class StickyStuff;
class Vazi;

// Glue. It ties the rim of the ball to itself with one string after the other, and holds the fallen rider until
// she is kicked.
class StickySurface : public LevelObject {
public:
    std::vector<Ref<StickyString>> StringTemplates;  // one is drawn for each string
    std::vector<Ref<StickyStuff>> StuffTemplates;    // and for each stain
    Ref<Rigidbody> Body;
    float SpawnRate = 4;  // strings per second, at most
    Ref<engine::BoxCollider> BoxCollider;
    engine::LayerMask LayerMask;  // of what a string can hold on to

    void InitializeSync(bool inPlayMode) override;
    void OnFrame() override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerStaying(Collider& other) override;
    void OnTriggerExited(Collider& other) override;

private:
    struct RagdollStickyData {
        Ref<LunsaRagdoll> Ragdoll;
        int LastKickCountLeft = 0;  // when she came
        bool CanAffectIt = false;   // until she is kicked
        CollidersInside Colliders;
    };

    float SpawnInterval() const { return SpawnRate > 0 ? 1 / SpawnRate : 0; }
    RagdollStickyData& DataOf(LunsaRagdoll& ragdoll);
    void HoldRagdolls();
    void CreateStickySurface(Collider& rim, const SoftBody2D& softBody);
    void Stick(Vazi& ball, Collider& rim, Vector2 point);

    std::vector<RagdollStickyData> _ragdollColliders;
    float _time = 0;  // saved up for the next string
};
