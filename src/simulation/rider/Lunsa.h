#pragma once
#include <array>

#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/rider/CharacterFilters.h"

class LunsaSkin;
class SpriteAnimation;
class Vazi;

// The rider. Her angle around the ball steers everything: the thrust goes her way.
class Lunsa : public Component {
public:
    Ref<SceneObject> VisualObjectIdle, VisualObjectCrawl;
    Ref<SceneObject> VisualObjectTurnBack, VisualObjectTurnBackReversed;
    Ref<SceneObject> VisualObjectTurnFront, VisualObjectTurnFrontReversed;
    std::shared_ptr<Material> DefaultLunsaMaterial;
    float DistanceFromVazi = 27;  // from the ball's centre
    Ref<::LunsaSkin> LunsaSkin;
    Ref<Vazi> VaziLord;
    float Speed = 250;          // degrees per second at the full axis
    float JoystickSpeed = 650;  // towards a direction
    bool JoystickMode = false;  // the HUD shows the wheel instead of two buttons
    float AngleOffset = 0;      // of the thrust alone

    void Init(const CharacterFiltersData* filters);
    float Angle() const { return _angle + AngleOffset; }  // degrees, without bounds
    void SetAngle(float degrees) { _angle = degrees; }
    float GetNewAngle(float angle) const;  // after a frame of input
    void SitOnRim();                       // where the ball is now
    void SetShader(const std::shared_ptr<Shader>& shader);
    const std::shared_ptr<Material>& CurrentMaterial() const { return _material; }

    void OnWake() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    enum Look { Idle, Crawl, TurnBack, TurnBackReversed, TurnFront, TurnFrontReversed };
    struct SpriteInfo {
        Ref<SceneObject> Object;
        Ref<SpriteRenderer> Renderer;
        Ref<SpriteAnimation> Animation;
        bool IsInterruptible;
        int Direction;
        int GetCurrentDirection() const { return Renderer->FlipX ? -Direction : Direction; }
    };

    void InitMaterial(const CharacterFiltersData* filters);
    void UpdateCurrentSprite();
    Look ChooseLook(float speed);

    float _angle = 0;
    float _movementSpeed = 0;  // degrees per second, around the ball
    float _movementThreshold = 15;
    int _direction = 1;  // 1: to the right on top
    Look _look = Idle;
    std::array<SpriteInfo, 6> _looks;
    std::shared_ptr<Material> _material;
};
