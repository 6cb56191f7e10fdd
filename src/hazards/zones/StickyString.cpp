/*
 * Ties the ball's rim to a surface with two joints and decides when that tie ends. After
 * Initialize, SetStickyTarget must come before Attach, because Attach registers the string with
 * the target and Terminate signs it off there. Initialize clears the target, so a string that is
 * used again does not carry over the last one.
 */
#include "hazards/zones/StickyString.h"

#include "hazards/zones/SpringJointSprite.h"
#include "hazards/zones/StickyStuffTarget.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameplayValues.h"

COMPONENT(StickyString, FXBase, Lifetime, MaximumDistance, SpringJoint, FixedJoint, SpringJointSprite)

void StickyString::Initialize() {
    FXBase::Initialize();
    _stickyTarget = nullptr;
    Factor = 1;
    _lifetimeLeft = Lifetime;
}

void StickyString::Terminate() {
    FXBase::Terminate();
    if (_stickyTarget) _stickyTarget->UnregisterStickyString(*this);
}

void StickyString::SetStickyTarget(Vazi& ball, StickyStuffTarget& target) {
    _vazi = &ball;
    _stickyTarget = &target;
    SetFactor();
}

void StickyString::Attach(Rigidbody& rim, Vector2 onRim, Rigidbody& surface, Vector2 onSurface) {
    SpringJoint->SetConnectedBody(&rim);
    SpringJoint->SetAnchor({0, 0});
    // Connected anchors are given in the frame of the connected body, so the world point is
    // converted and moves along with the rim.
    SpringJoint->SetConnectedAnchor(rim.Node().ToLocal(onRim));
    SpringJoint->SetDistance(0.005f);

    FixedJoint->SetConnectedBody(&surface);
    FixedJoint->SetAnchor({0, 0});
    FixedJoint->SetConnectedAnchor(surface.Node().ToLocal(onSurface));

    if (_stickyTarget) _stickyTarget->RegisterStickyString(*this);
}

void StickyString::OnFrame() {
    FXBase::OnFrame();
    SetFactor();
    // A smaller Factor uses the lifetime up faster. A StickySurfaceFactor of 0.5 makes Factor
    // 0.75, and a Lifetime of 0.5 s then lasts 0.375 s.
    _lifetimeLeft -= Time::Delta() / Factor;
}

void StickyString::SetFactor() {
    if (_vazi) Factor = 1 - 0.5f * (1 - _vazi->CurrentGameplayValues().StickySurfaceFactor());
}

bool StickyString::IsFinished() const {
    if (_lifetimeLeft <= 0 || !_vazi || _vazi->IsDead()) return true;
    if (!FixedJoint->ConnectedBody()) return true;  // the surface has gone with its pattern
    return _vazi->InBoostTime > 0 && SpringJointSprite->GetDistance() > MaximumDistance;
}
