/*
 * Glues the ball with strings and stains, and keeps a fallen rider still. For the ball, a staying
 * rim collider leads through CreateStickySurface to Stick, paced by a time budget that OnFrame
 * refills. For the rider, the trigger calls record which of her colliders are inside, and OnFrame
 * sets her velocity to zero until her count of kicks changes.
 */
#include "hazards/zones/StickySurface.h"

#include "hazards/zones/StickyString.h"
#include "hazards/zones/StickyStuff.h"
#include "hazards/zones/StickyStuffTarget.h"
#include "simulation/ball/AttachedObject.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(StickySurface, LevelObject, StringTemplates, StuffTemplates, Body, SpawnRate, BoxCollider, LayerMask)

template <class T>
static T* AnyTemplateOf(const std::vector<Ref<T>>& templates) {
    // An empty list makes at() throw, so both kinds of template need at least one entry before a
    // ball can stick.
    return templates.at(size_t(Random::Range(0, int(templates.size()))));
}

void StickySurface::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    // Starting with a full budget lets the first touch get its string at once.
    _time = SpawnInterval();
}

void StickySurface::OnFrame() {
    // The cap keeps a long time without contact from saving up a burst of strings. At a SpawnRate
    // of 4 the budget stops at 0.25 s.
    _time = std::min(_time + Time::Delta(), SpawnInterval());
    HoldRagdolls();
}

// ---- the rider ----

void StickySurface::OnTriggerEntered(Collider& other) {
    auto* ragdoll = other.Node().GetInParents<LunsaRagdoll>();
    if (!ragdoll) return;
    RagdollStickyData& data = DataOf(*ragdoll);
    // Only the first collider to enter starts a new hold. Further limbs leave the count and the
    // flag alone, so a rider who was kicked is not caught again until all of her has left.
    if (data.Colliders.IsEmpty()) {
        data.LastKickCountLeft = ragdoll->KickCountLeft();
        data.CanAffectIt = true;
    }
    data.Colliders.Add(other);
}

void StickySurface::OnTriggerExited(Collider& other) {
    for (RagdollStickyData& data : _ragdollColliders) data.Colliders.Remove(other);
}

StickySurface::RagdollStickyData& StickySurface::DataOf(LunsaRagdoll& ragdoll) {
    for (RagdollStickyData& data : _ragdollColliders)
        if (data.Ragdoll == &ragdoll) return data;
    return _ragdollColliders.emplace_back(RagdollStickyData{.Ragdoll = &ragdoll});
}

void StickySurface::HoldRagdolls() {
    // Records of ragdolls that are gone are dropped first, because the loop below uses the
    // reference unchecked.
    std::erase_if(_ragdollColliders, [](const RagdollStickyData& data) { return !data.Ragdoll; });
    for (RagdollStickyData& data : _ragdollColliders) {
        if (!data.CanAffectIt || data.Colliders.IsEmpty()) continue;
        if (data.Ragdoll->KickCountLeft() == data.LastKickCountLeft)
            data.Ragdoll->SetVelocity({0, 0});
        else
            data.CanAffectIt = false;
    }
}

// ---- the ball ----

void StickySurface::OnTriggerStaying(Collider& other) {
    if (SpawnRate <= 0 || _time < SpawnInterval() || !IsAffectingLayer(other.Node().Layer())) return;
    // A rim collider finds its soft body through the link on it. Anything without such a link gets
    // no string.
    auto* link = other.Get<AttachedObject>();
    auto* softBody = link ? dynamic_cast<SoftBody2D*>(link->Object.Get()) : nullptr;
    if (softBody) CreateStickySurface(other, *softBody);
}

void StickySurface::CreateStickySurface(Collider& rim, const SoftBody2D& softBody) {
    if (!LayerMask.Contains(rim.Node().Layer())) return;
    auto* ball = softBody.Get<Vazi>();
    if (ball && !ball->IsDead()) Stick(*ball, rim, Physics::MeetingPoint(*BoxCollider, rim));
    // The interval is spent even if the ball is dead or already has its full number of strings. A
    // collider refused by the layer mask has returned above and costs nothing.
    _time -= SpawnInterval();
}

void StickySurface::Stick(Vazi& ball, Collider& rim, Vector2 point) {
    StickyStuffTarget& target = *ball.Get<StickyStuffTarget>();
    if (!target.CanAddStickyString()) return;

    // Turned as the surface is, so that the fixed joint has nothing to put right.
    Vector2 onRim = rim.Node().Position();
    StickyString* string = PoolManager::Instance()->Create(AnyTemplateOf(StringTemplates), onRim, Body->Rotation());
    string->SetStickyTarget(ball, target);
    string->Attach(*rim.Body(), onRim, *Body, point);

    // Measured in the frame of the ball's body, so that the stain turns with it. A local point of
    // (0, 5) gives a quarter turn, Pi / 2.
    Vector2 onBall = ball.SoftBody->Body->Node().ToLocal(point);
    float angle = std::atan2(onBall.y, onBall.x);
    if (StickyStuff* near = target.GetStickyStuff(angle)) return near->ResetLifetime();
    StickyStuff* stain = PoolManager::Instance()->Create(AnyTemplateOf(StuffTemplates));
    stain->SetStickyTarget(target);
    stain->AttachToVazi(ball, angle);
}
