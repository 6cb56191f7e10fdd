#include "simulation/powerups/UICollectedTimeOrb.h"

#include <numbers>

#include "simulation/run/GameCamera.h"
#include "simulation/run/RunUi.h"

COMPONENT(UICollectedTimeOrb, ObjectBase, Sprite, Trail, MoveSpeed, MinExplosionDuration, MaxExplosionDuration,
          StartOrbScale, ExplosionOrbScale, HudOrbScale, DeathOrbScale, DeathSquaredDistanceFromDestination, TrailWidth,
          SortingOrderScaledTime, SortingOrderUnscaledTime, SortingOrderBehindBall, ClearOfBall)

namespace {
constexpr float Depth = -35;  // in front of the world
}

void UICollectedTimeOrb::Initialize() {
    ObjectBase::Initialize();
    _currentVelocity = {0, 0};
    _explosionEffectRemainingTime = 0;
    _lastView.reset();
    Node().SetLocalScale(Vector3(StartOrbScale, 1));
    Sprite->Order = SortingOrderBehindBall;
    Trail->Clear();
}

void UICollectedTimeOrb::AddExplosionEffect() {
    float angle = Random::Range(0.f, 2 * std::numbers::pi_v<float>);
    _currentExplosionDirection = {std::cos(angle), std::sin(angle)};
    _explosionEffectRemainingTime = Random::Range(MinExplosionDuration, MaxExplosionDuration);
    Node().MoveInWorld(_currentExplosionDirection * ClearOfBall);
    Trail->Clear();
}

void UICollectedTimeOrb::OnFrame() {
    float deltaTime = UseUnscaledDeltaTime ? Time::RealDelta() : Time::Delta();
    Trail->RealTime = UseUnscaledDeltaTime;
    const GameCamera* camera = GameCamera::Instance();
    if (!camera) return;  // blinded in the inspector
    Vector2 view = camera->SteadyPosition();
    UpdateOrder(view);
    if (deltaTime <= 0) return;

    if (_explosionEffectRemainingTime > 0) {
        _explosionEffectRemainingTime -= deltaTime;
        return Approach(_currentExplosionDirection * MoveSpeed * deltaTime, ExplosionOrbScale, 45, 3, deltaTime);
    }
    std::optional<Vector2> destination = RunUi::Current().EndGaugePosition();
    if (!destination) return void(PoolManager::Instance()->Recycle(this));
    // The gauge goes with the camera. An orb that only chased it would fall behind a fast ball, and miss, and its trail
    // would bend wherever the ball does. But one that also shook with the camera would draw a jagged trail.
    Vector2 viewMoved = view - std::exchange(_lastView, view).value_or(view);
    Node().MoveInWorld(viewMoved);
    Trail->MoveAlong(viewMoved);
    Vector2 way = *destination - Node().Position();
    float squaredDistance = glm::dot(way, way);
    bool arrives = squaredDistance < DeathSquaredDistanceFromDestination;
    Approach(Normalized(way) * MoveSpeed * deltaTime, arrives ? DeathOrbScale : HudOrbScale, arrives ? 45000 : 45,
             arrives ? 10 : 3, deltaTime);
    if (squaredDistance < 0.2f * DeathSquaredDistanceFromDestination || way.y < 10)
        PoolManager::Instance()->Recycle(this);
}

// Nothing may hide the ball and its rider, whose angle steers. They, or she alone, are in the middle of the view.
void UICollectedTimeOrb::UpdateOrder(Vector2 middleOfView) {
    bool isClear = glm::distance(Node().Position(), middleOfView) > ClearOfBall;
    Sprite->Order = isClear ? SortingOrderScaledTime : SortingOrderBehindBall;
    Trail->Order = SortingOrderBehindBall - 1;  // other orbs stand out, too
    if (UseUnscaledDeltaTime) Sprite->Order = Trail->Order = SortingOrderUnscaledTime;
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
