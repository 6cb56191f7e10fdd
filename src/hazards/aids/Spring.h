#pragma once
#include "level/objects/LevelObject.h"
#include "level/patterns/ThemeManager.h"

class SpriteAnimation;

// Throws the ball along its own up, wherever it is touched.
class Spring : public LevelObject {
public:
    Ref<SceneObject> AnimationIdle;
    Ref<SceneObject> AnimationBounce;  // with a flipbook that plays once
    float BounceSpeed = 10;
    float SweatBlockTime = 0;  // seconds without thrust after a bounce
    ThemeManager::ThemeType Theme = ThemeManager::ThemeType::Vape;

    void PlaySound() const;

    void OnWake() override;
    void OnDisabled() override { StopTasks(); }
    void OnContactBegan(const Contact& contact) override;

private:
    Task UpdateAnimation();
    void SwapSprites();

    Ref<SpriteAnimation> _bounce;
};
