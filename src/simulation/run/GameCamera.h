#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Sits exactly on the ball, or on her ragdoll, and shakes on request.
class GameCamera : public Component {
public:
    static constexpr int LateOrder = -100;

    Ref<SceneObject> Target;
    float DefaultOrthographicSize = 360;  // half the height, on an upright screen
    float DefaultOrthographicSizeLandscape = 225;
    float ZoomAlive = 1;
    float ZoomDeath = 0.85f;  // once she has no kick left
    Vector2 TargetVelocity{0, 0};

    static GameCamera* Instance();
    void Initialize();
    void Shake(float amplitude, float duration);  // replaces the one before
    Vector2 SteadyPosition() const { return Vector2(Node().Position()) - _shakeOffset; }

    float Left() const { return Node().Position().x - HalfHeight() * _camera->Aspect(); }
    float Right() const { return Node().Position().x + HalfHeight() * _camera->Aspect(); }
    float Top() const { return Node().Position().y + HalfHeight(); }
    float Bottom() const { return Node().Position().y - HalfHeight(); }
    float Height() const { return 2 * HalfHeight(); }
    float Width() const { return Height() * _camera->Aspect(); }

    void OnWake() override;
    void OnLateFrame() override;

private:
    float HalfHeight() const { return _camera->Size; }
    float DefaultSize() const;
    void FindTarget();
    Vector2 NextShakeOffset();

    Ref<Camera> _camera;
    float _shakeAmplitude = 0, _shakeDuration = 1, _shakeTime = 0;
    Vector2 _shakeOffset{0, 0};  // as it stands now
    float _zoom = 1;
    inline static Ref<GameCamera> _instance;
};
