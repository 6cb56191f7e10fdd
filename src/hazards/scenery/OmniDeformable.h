#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// A picture without a body that is dragged along by the ball, from whichever side it comes, and then swings back.
// Its angles are in degrees.
class OmniDeformable : public Component {
public:
    enum class DeformationPhase { FREE_SPRING, ATTACHED };

    int Tessellation = 8;
    float AngleLimit = 90;
    float SpringConstant = 1;    // radians per second, of the swing back
    float SpringDampening = 1;   // per second
    float MaxAngular = 100;      // per second
    Ref<MeshRenderer> Filter;    // gets the strip; its object has the picture's size as scale, and is turned
    Ref<MeshRenderer> Renderer;  // its material gets the values of the bend

    void OnColliderStay(const Collider& collider);
    void OnColliderExited(const Collider& collider);

    void OnStart() override;
    void OnFrame() override;

private:
    void RescaleMesh();
    void SwingBack();
    void Attach(float direction);
    float Approach(float angle, float wanted) const;

    DeformationPhase _phase = DeformationPhase::FREE_SPRING;
    bool _canAttach = true;
    float _contactAngle = 0;          // where the ball was at first
    float _contactEndAngleDelta = 0;  // the bend that it left
    float _currentAngleDelta = 0;     // the bend that is wanted
    float _currentMeshBendAngle = 0;  // the one that shows
    float _currentMeshAngle = 0;
    float _timeSinceOscillationStarted = 0;
    Vector4 _shaderScale{1, 1, 1, 1};
};

// Hands the contacts of its trigger to the deformable above it.
class OmniDeformableCollider : public Component {
public:
    void OnTriggerStaying(Collider& other) override { Owner().OnColliderStay(other); }
    void OnTriggerExited(Collider& other) override { Owner().OnColliderExited(other); }

private:
    OmniDeformable& Owner() const { return *Ref(Node().Parent()->Get<OmniDeformable>()); }
};
