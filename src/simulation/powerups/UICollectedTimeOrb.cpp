#include "simulation/powerups/UICollectedTimeOrb.h"

#include <numbers>

#include "simulation/run/GameCamera.h"
#include "simulation/run/RunUi.h"

COMPONENT(UICollectedTimeOrb, ObjectBase, Sprite, Trail, MoveSpeed, MinExplosionDuration, MaxExplosionDuration,
          StartOrbScale, ExplosionOrbScale, HudOrbScale, DeathOrbScale, DeathSquaredDistanceFromDestination, TrailWidth,
          SortingOrderScaledTime, SortingOrderUnscaledTime, ExplosionStartRadius, SortingOrderExplosion)

namespace {
constexpr float Depth = -35;  // in front of the world
}

void UICollectedTimeOrb::Initialize() {
    ObjectBase::Initialize();
    _currentVelocity = {0, 0};
    _explosionEffectRemainingTime = 0;
    _lastView.reset();
    Node().SetLocalScale(Vector3(StartOrbScale, 1));
    Trail->Clear();
}

void UICollectedTimeOrb::AddExplosionEffect() {
    float angle = Random::Range(0.f, 2 * std::numbers::pi_v<float>);
    _currentExplosionDirection = {std::cos(angle), std::sin(angle)};
    _explosionEffectRemainingTime = Random::Range(MinExplosionDuration, MaxExplosionDuration);
    Node().MoveInWorld(_currentExplosionDirection * ExplosionStartRadius);
    Sprite->Order = SortingOrderExplosion;
    Trail->Clear();
}

void UICollectedTimeOrb::OnFrame() {
    float deltaTime = UseUnscaledDeltaTime ? Time::RealDelta() : Time::Delta();
    int order = UseUnscaledDeltaTime ? SortingOrderUnscaledTime : SortingOrderScaledTime;
    Sprite->Order = Trail->Order = _explosionEffectRemainingTime > 0 ? SortingOrderExplosion : order;
    Trail->RealTime = UseUnscaledDeltaTime;
    const GameCamera* camera = GameCamera::Instance();
    if (deltaTime <= 0 || !camera) return;  // paused, or blinded in the inspector

    if (_explosionEffectRemainingTime > 0) {
        _explosionEffectRemainingTime -= deltaTime;
        return Approach(_currentExplosionDirection * MoveSpeed * deltaTime, ExplosionOrbScale, 45, 3, deltaTime);
    }
    std::optional<Vector2> destination = RunUi::Current().EndGaugePosition();
    if (!destination) return void(PoolManager::Instance()->Recycle(this));
    // The gauge goes with the camera. An orb that only chased it would fall behind a fast ball, and miss. But one that
    // also shook with it would draw a jagged trail.
    Vector2 view = camera->SteadyPosition();
    Node().MoveInWorld(view - std::exchange(_lastView, view).value_or(view));
    Vector2 way = *destination - Node().Position();
    float squaredDistance = glm::dot(way, way);
    bool arrives = squaredDistance < DeathSquaredDistanceFromDestination;
    Approach(Normalized(way) * MoveSpeed * deltaTime, arrives ? DeathOrbScale : HudOrbScale, arrives ? 45000 : 45,
             arrives ? 10 : 3, deltaTime);
    if (squaredDistance < 0.2f * DeathSquaredDistanceFromDestination || way.y < 10)
        PoolManager::Instance()->Recycle(this);
}

void UICollectedTimeOrb::Approach(Vector2 velocity, Vector2 scale, float velocityRate, float scaleRate,
                                  float deltaTime) {
    Vector2 change = velocity - _currentVelocity;
    float most = deltaTime * velocityRate, length = glm::length(change);
    _currentVelocity += length > most ? change * (most / length) : change;
    Node().SetPosition(Vector3(Node().Position() + _currentVelocity, Depth));
    Vector3 now = Node().LocalScale();
    Node().SetLocalScale(now + (Vector3(scale, 1) - now) * std::min(deltaTime * scaleRate, 1.f));
    Trail->StartWidth = scale.x * TrailWidth;
}
