/*
 * Keeps account of which colliders of balls and riders are in the water, and from that sets the
 * ball's underwater flag and makes splashes at the surface. Only trigger events that carry the
 * water parameter count. A rider's entry splash is made at once, but a ball's waits for the
 * physics step, when it can be seen how much of the ball is inside. The effector's settings are
 * read from the pattern record and saved back to it.
 */
#include "hazards/zones/WaterPool.h"

#include "hazards/effects/FXBase.h"
#include "level/patterns/PatternObjectData.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(WaterPool, ResizableObject, Sprite, Buoyancy, FXWaterIn, FXWaterOut)

namespace {
constexpr std::string_view WaterRelay = "water";

// One table serves both loading and saving, so a setting added here is covered in both. The keys
// are those of the record and can differ from the member, as FlowMagnitude does from FlowForce.
constexpr std::pair<const char*, float BuoyancyEffector::*> WaterSettings[] = {
    {"Density", &BuoyancyEffector::Density},         {"LinearDrag", &BuoyancyEffector::LinearDrag},
    {"AngularDrag", &BuoyancyEffector::AngularDrag}, {"FlowAngle", &BuoyancyEffector::FlowAngle},
    {"FlowMagnitude", &BuoyancyEffector::FlowForce}, {"FlowVariation", &BuoyancyEffector::FlowVariation},
};

bool IsSubmerged(const Vazi& ball, CollidersInside& wet) { return wet.Count() >= ball.SoftBody->CollidersCount(); }
}  // namespace

void WaterPool::InitializeSync(bool inPlayMode) {
    _surfaceLevelDelta = Sprite->Size.y - 2 * Buoyancy->SurfaceLevel;
    ResizableObject::InitializeSync(inPlayMode);
    // A key that the record lacks leaves the effector's own value in place.
    if (PatternObjectData)
        for (auto [key, setting] : WaterSettings)
            if (auto value = PatternObjectData->AdditionalData.Number(key)) (*Buoyancy).*setting = *value;
    OnSizeChanged();
}

void WaterPool::Terminate() {
    ResizableObject::Terminate();
    for (auto& [ball, wet] : _vaziInZone) {
        // The flag must be lowered here: once the list is cleared, a late exit finds nothing to
        // remove and would not lower it.
        if (ball && !wet.IsEmpty()) ball->IsUnderwater = false;
        wet.Clear();
    }
    // Splashes belong to their pool and must not go down with this object.
    for (FXBase* splash : Node().GetAllInChildren<FXBase>()) PoolManager::Instance()->Recycle(splash);
}

void WaterPool::Save() {
    ResizableObject::Save();
    for (auto [key, setting] : WaterSettings) PatternObjectData->AdditionalData.Set(key, (*Buoyancy).*setting);
}

void WaterPool::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    Sprite->Size = Size();
    Buoyancy->Get<BoxCollider>()->SetSize(Size());
    Buoyancy->SurfaceLevel = Size().y / 2 - _surfaceLevelDelta;
}

// ---- swimmers ----

void WaterPool::CustomOnTriggerEntered(Collider& other, const std::string& parameter) {
    if (parameter != WaterRelay) return;
    if (auto* ragdoll = other.Node().GetInParents<LunsaRagdoll>()) {
        CollidersInside& wet = _lunsaInZone[ragdoll];
        if (wet.IsEmpty()) CreateFX(FXWaterIn, other.Node().Position());
        return wet.Add(other);
    }
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    // Colliders of the ball's main body are left out, so that the count can be compared with the
    // number of the soft body's colliders.
    if (!ball || ball->Rigidbody == other.Body()) return;
    CollidersInside& wet = _vaziInZone[ball];
    // Only the first collider notes a position, so a ball whose whole rim comes in makes one
    // splash and not one for each collider.
    if (wet.IsEmpty()) _vaziCollisionPosition.emplace_back(ball, other.Node().Position());
    wet.Add(other);
}

// A ball that was all inside at once has not come through the surface.
void WaterPool::OnPhysicsStep() {
    // For a ball of 20 colliders, 3 inside by now give a splash at the noted position, and all 20
    // give none.
    for (auto& [ball, position] : _vaziCollisionPosition)
        if (ball && !IsSubmerged(*ball, _vaziInZone[ball])) CreateFX(FXWaterIn, position);
    _vaziCollisionPosition.clear();
}

void WaterPool::CustomOnTriggerStaying(Collider& other, const std::string& parameter) {
    if (parameter != WaterRelay) return;
    // Every ball in the pool is updated, whichever collider made the call. The flag is true only
    // while all its colliders are in, so it drops as soon as one comes out.
    for (auto& [ball, wet] : _vaziInZone)
        if (ball && !wet.IsEmpty()) ball->IsUnderwater = IsSubmerged(*ball, wet);
}

void WaterPool::CustomOnTriggerExited(Collider& other, const std::string& parameter) {
    if (parameter != WaterRelay) return;
    // Remove has to come first: it is true only for the ragdoll that this collider was recorded
    // under, and the splash then needs it to have been the last one inside.
    for (auto& [ragdoll, wet] : _lunsaInZone)
        if (wet.Remove(other) && wet.IsEmpty() && ragdoll) CreateFX(FXWaterOut, other.Node().Position());
    for (auto& [ball, wet] : _vaziInZone) {
        if (!wet.Remove(other) || !wet.IsEmpty() || !ball) continue;
        ball->IsUnderwater = false;
        CreateFX(FXWaterOut, other.Node().Position());
    }
}

void WaterPool::CreateFX(FXBase* effect, Vector2 position) {
    constexpr float BelowSurface = 5;
    // The x stays with the swimmer, while y is set from the sprite's top edge. A pool centred at
    // height 100 and 60 tall puts the splash at 125.
    position.y = Node().Position().y + Sprite->Size.y / 2 - BelowSurface;
    PoolManager::Instance()->Create(effect, position, 0, &Node());
}
