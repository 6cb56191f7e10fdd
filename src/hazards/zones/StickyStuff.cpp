/*
 * Draws a stain by rendering the ball's current mesh a second time with a material of its own.
 * That material is made on waking, one for each stain, so angle and opacity can differ between
 * stains. SetStickyTarget must come before AttachToVazi, which registers the stain with the
 * target; Terminate takes it off again.
 */
#include "hazards/zones/StickyStuff.h"

#include "hazards/zones/StickyStuffTarget.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"

COMPONENT(StickyStuff, FXBase, Lifetime, Shader, Picture)

void StickyStuff::OnWake() {
    _currentMaterial = std::make_shared<Material>(Shader);
    _currentMaterial->SetMainTexture(Picture);
    _meshRenderer = Get<MeshRenderer>();
    _meshRenderer->Material = _currentMaterial;
}

void StickyStuff::Initialize() {
    FXBase::Initialize();
    _stickyTarget = nullptr;
    ResetLifetime();
}

void StickyStuff::Terminate() {
    FXBase::Terminate();
    if (_stickyTarget) _stickyTarget->UnregisterStickyStuff(*this);
}

void StickyStuff::SetStickyTarget(StickyStuffTarget& target) { _stickyTarget = &target; }

void StickyStuff::AttachToVazi(Vazi& ball, float angle) {
    _vazi = &ball;
    Node().SetParent(&ball.SoftBody->Body->Node());
    Node().SetLocalPosition(Vector3(0, 0, -10));
    // The stain hangs from the ball's body and not from its mesh node, so the scale of the mesh
    // node has to be copied.
    Node().SetLocalScale(ball.Mesh->Node().LocalScale());
    Node().SetLocalRotation(0);
    _originalRotation = angle;
    _currentMaterial->SetFloat("_Rotation", angle);
    if (_stickyTarget) _stickyTarget->RegisterStickyStuff(*this);
}

void StickyStuff::OnFrame() {
    FXBase::OnFrame();
    _lifeLeft -= Time::Delta();
    if (!_vazi) return;
    // With a Lifetime of 0.8 s, the fade starts at 0.1 s left, and 0.05 s left gives 0.5.
    float opacity = std::clamp(_lifeLeft / Lifetime * 8, 0.f, 1.f);  // it fades in the last eighth
    _currentMaterial->SetMainColor(White.WithAlpha(opacity * _vazi->CurrentColor().A));
    UpdateWorldPosition();
}

void StickyStuff::UpdateWorldPosition() { _meshRenderer->Mesh = _vazi->SoftBody->Mesh->Mesh; }
