/*
 * Bends a strip away from the ball while they touch and lets it swing out afterwards. Contacts and
 * the swing set a wanted bend, and OnFrame moves the shown bend towards it at a limited speed. The
 * strip turns to face the ball only on attaching, so that the bend always runs along its length.
 */
#include "hazards/scenery/OmniDeformable.h"

#include "foundation/WMath.h"
#include "hazards/scenery/Deformable.h"

COMPONENT(OmniDeformable, Component, Tessellation, AngleLimit, SpringConstant, SpringDampening, MaxAngular, Filter,
          Renderer)
COMPONENT(OmniDeformableCollider, Component)

static bool IsCoreOfBall(const Collider& collider) { return collider.Node().Layer() == Layers::Find("Vazi"); }

void OmniDeformable::OnStart() {
    RescaleMesh();
    SubdivideMesh(Filter->OwnMesh(), Tessellation);
    Material& material = Renderer->OwnMaterial();
    material.SetVector("_TextureRescale", _shaderScale);
    for (const char* angle : {"_BendAngle", "_TextureAngle"}) material.SetFloat(angle, 0);  // not first when it shows
}

// The strip becomes a square that holds the picture however it is turned.
void OmniDeformable::RescaleMesh() {
    constexpr float Diagonal = std::numbers::sqrt2_v<float>;
    Vector2 size(Filter->Node().LocalScale());
    float side = std::max(size.x, size.y);
    Filter->Node().SetLocalScale(Vector3(side * Diagonal, side * Diagonal, 1));
    // A picture of 30 by 40 gets a square of about 56.6, and the shader scale of about 1.89 by
    // 1.41 makes up for the stretch.
    _shaderScale = Vector4(side / size, 1, 1) * Diagonal;
}

void OmniDeformable::OnFrame() {
    if (_phase == DeformationPhase::FREE_SPRING) SwingBack();
    _currentMeshBendAngle = std::clamp(Approach(_currentMeshBendAngle, _currentAngleDelta), -AngleLimit, AngleLimit);

    if (!Renderer->WasSeen()) return;
    Material& material = Renderer->OwnMaterial();
    material.SetFloat("_BendAngle", -_currentMeshBendAngle * DegreesToRadians);
    material.SetFloat("_TextureAngle", -_currentMeshAngle * DegreesToRadians);
}

void OmniDeformable::SwingBack() {
    _timeSinceOscillationStarted += Time::Delta();
    float time = _timeSinceOscillationStarted;
    // At time 0 this equals the bend at the end of contact, so the swing starts without a jump and
    // then dies away.
    float wanted = _contactEndAngleDelta * std::exp(-time * SpringDampening) * std::cos(SpringConstant * time);
    // The product is negative when the bend has changed sides since the last value, as from 5 to
    // -3, and 0 when either is straight.
    _canAttach = _currentAngleDelta * wanted <= 0;  // only a straight strip can be turned unseen
    _currentAngleDelta = wanted;
}

void OmniDeformable::OnColliderStay(const Collider& collider) {
    if (!IsCoreOfBall(collider)) return;
    float direction = SignedAngle({1, 0}, Node().ToLocal(collider.Node().Position()));
    if (_phase == DeformationPhase::FREE_SPRING && _canAttach) Attach(direction);

    // The farther the ball has gone round, the nearer the bend comes to its limit.
    float round = WMath::ClampWrapAngleDeg(_contactAngle - direction);
    // The curve flattens towards the limit: with a limit of 90, going round by 90 gives about 41.6
    // degrees and by 180 about 68.5. The test keeps a limit of 0 out of the division.
    float wanted = AngleLimit > 0 ? AngleLimit * (2 / (std::exp(-round / AngleLimit) + 1) - 1) : 0;
    _currentAngleDelta = Approach(_currentAngleDelta, wanted);
}

void OmniDeformable::Attach(float direction) {
    // Turns the strip's up towards the ball: a ball straight above, at 90 degrees, leaves it at 0.
    _currentMeshAngle = direction - 90;
    Filter->Node().SetLocalRotation(_currentMeshAngle);
    _contactAngle = direction;
    _currentAngleDelta = 0;
    _phase = DeformationPhase::ATTACHED;
}

void OmniDeformable::OnColliderExited(const Collider& collider) {
    if (!IsCoreOfBall(collider)) return;
    _timeSinceOscillationStarted = 0;
    _phase = DeformationPhase::FREE_SPRING;
    _contactEndAngleDelta = _currentAngleDelta;
}

float OmniDeformable::Approach(float angle, float wanted) const {
    // With MaxAngular 100 and a frame of 0.1 seconds, 10 on its way to 50 gets to 20.
    float most = MaxAngular * Time::Delta();
    return std::clamp(wanted, angle - most, angle + most);
}
