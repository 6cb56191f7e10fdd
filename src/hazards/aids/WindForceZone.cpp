/*
 * Sets the force of an area effector and fits trigger, blower, particles and clouds to the zone's
 * length. A change of size redoes the layout, and a change of direction redoes the force as well.
 * Clouds are placed from the right end towards the left, with as many copies as the length needs.
 */
#include "hazards/aids/WindForceZone.h"

#include "foundation/EngineExtensions.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(WindForceZone, ResizableObject, WindStrength, Effector, Trigger, ColliderThickness, ColliderLengthPadding,
          WindBaseSprite, WindSprite, Mask, CloudsContainer, Particles, MaxOverlap, MaxOverflowFromCollision,
          MinOverflowFromCollision)

void WindForceZone::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    SetEnabled(true);
    // Outside play the zone is laid out but pushes nothing.
    Effector->SetEnabled(inPlayMode);
    SetForceMagnitude();
}

void WindForceZone::OnTriggerEntered(Collider& other) {
    if (!IsAffectingLayer(other.Node().Layer())) return;
    // Asked before the collider is added, so a ball of several parts counts as one hit until the
    // zone is empty again.
    if (_bodyInZone.IsEmpty()) GameModeManager::CountStat(Data::Statistic::Stat::WindZoneHit, 1);
    _bodyInZone.Add(other);
}

void WindForceZone::SetXAxis(bool flipX) {
    _flipX = flipX;
    SetLocalScale(Particles->Node(), flipX ? -1.f : 1.f, Axes::X);
    SetBasePositions();
    SetForceMagnitude();
    SetCloudPositions();
}

void WindForceZone::SetForceMagnitude() { Effector->Force = _flipX ? WindStrength : -WindStrength; }

// ---- laying it out ----

void WindForceZone::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    Trigger->SetSize({Size().x - ColliderLengthPadding, ColliderThickness});
    SetBasePositions();
    SetCloudPositions();
}

void WindForceZone::SetBasePositions() { SetLocalPosition(WindBaseSprite->Node(), -Size().x / 2, Axes::X); }

void WindForceZone::SetCloudPositions() {
    float length = Size().x, cloudWidth = WindSprite->Size.x;
    // The lifetime grows with the length: 30 against a default of 20 gives 1.5 seconds.
    if (DefaultSize.x > 0) Particles->StartLifetime = length / DefaultSize.x;
    float x = (length - cloudWidth) / 2;
    SetLocalPosition(WindSprite->Node(), x, Axes::X);

    float leastSpacing = cloudWidth - MaxOverlap;
    // Clouds that may overlap by their whole width would never advance, and the division below
    // needs a spacing above 0.
    if (leastSpacing <= 0) return SetCloudCount(0);
    float span = length - cloudWidth + MinOverflowFromCollision;
    // A zone shorter than a cloud can give a negative count, which must not reach the unsigned
    // conversion.
    float count = std::max(0.f, std::floor((span + MaxOverflowFromCollision) / leastSpacing));
    SetCloudCount(size_t(count));
    if (count == 0) return;

    // With a least spacing of 15, a span of 80 and 4 allowed beyond it, 5 copies fit and spread
    // out to 16 apart. A span of 86 gets a sixth copy through the allowance: 6 steps of 15 make
    // 90, so they stay at the least spacing.
    bool overflows = count > std::floor(span / leastSpacing);
    float spacing = overflows ? leastSpacing : span / count;
    for (SpriteRenderer* cloud : _extraClouds) {
        x -= spacing;
        SetLocalPosition(cloud->Node(), x, Axes::X);
    }
}

void WindForceZone::SetCloudCount(size_t count) {
    for (; _extraClouds.size() > count; _extraClouds.pop_back()) Destroy(&_extraClouds.back()->Node());
    while (_extraClouds.size() < count) _extraClouds.emplace_back(Clone(WindSprite, CloudsContainer))->FlipX = _flipX;
}
