/*
 * Each late frame picks what to follow, the ball or its last ragdoll, puts the camera on the
 * target's drawn position plus a shake offset, and eases the size toward the wanted zoom. The
 * target is chosen first because that choice also sets the zoom.
 */
#include "simulation/run/GameCamera.h"

#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

COMPONENT(GameCamera, Component, (Target, OptionalReference), DefaultOrthographicSize, DefaultOrthographicSizeLandscape,
          ZoomAlive, ZoomDeath)

GameCamera* GameCamera::Instance() {
    if (!_instance) _instance = Scenes::FindFirst<GameCamera>();
    return _instance;
}

void GameCamera::OnWake() {
    _camera = Get<Camera>();
    _camera->Size = DefaultSize();
}

float GameCamera::DefaultSize() const {
    return _camera->Aspect() < 1 ? DefaultOrthographicSize : DefaultOrthographicSizeLandscape;
}

void GameCamera::Initialize() {
    _zoom = ZoomAlive;
    _camera->Size = DefaultSize();
    TargetVelocity = {0, 0};
}

void GameCamera::Shake(float amplitude, float duration) {
    _shakeAmplitude = amplitude;
    _shakeDuration = _shakeTime = duration;
}

void GameCamera::OnLateFrame() {
    FindTarget();
    // On the target as it is drawn. Blended between steps itself, the camera could not shake in a hit-stop,
    // which has none.
    Node().SetSmooth(false);
    if (Target) {
        _shakeOffset = NextShakeOffset();
        Node().SetPosition(Vector2(Target->DrawnMatrix()[3]) + _shakeOffset);
    }
    // Closes a share Delta of the gap each frame, and the clamp keeps a long frame from
    // overshooting. From size 360 toward 306 with a Delta of 0.1, the size becomes 354.6.
    _camera->Size += (_zoom * DefaultSize() - _camera->Size) * std::clamp(Time::Delta(), 0.f, 1.f);
}

void GameCamera::FindTarget() {
    Vazi* ball = GameManager::Instance() ? GameManager::Instance()->Vazi() : nullptr;
    if (!ball) return;
    if (LunsaRagdoll* ragdoll = ball->LastRagdoll) {
        Target = &ragdoll->Node();
        TargetVelocity = ragdoll->BodyTorso->Velocity();
        _zoom = ragdoll->HasKickLeft() ? ZoomAlive : ZoomDeath;
    } else {
        Target = &ball->SoftBody->Body->Node();
        TargetVelocity = ball->SoftBody->Velocity();
        _zoom = ZoomAlive;
    }
}

Vector2 GameCamera::NextShakeOffset() {
    // This also keeps a shake of zero duration from dividing by zero below.
    if (_shakeTime <= 0) return {0, 0};
    _shakeTime = std::max(0.f, _shakeTime - Time::RealDelta());
    // The shake fades linearly: amplitude 10 over 0.5 seconds, with 0.25 left, gives offsets of up
    // to 5 either way on each axis.
    float magnitude = _shakeTime * _shakeAmplitude / _shakeDuration;
    return {Random::Range(-magnitude, magnitude), Random::Range(-magnitude, magnitude)};
}
