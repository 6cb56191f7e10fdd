#pragma once
#include "level/objects/LevelObject.h"
#include "level/patterns/ThemeManager.h"

class AnimationPulsePosition;
class SpriteAnimation;

// Throws the ball away from where it touches, unhurt.
class Bumper : public LevelObject {
public:
    float ScaleOnHit = 1;           // added at the peak of the pulse
    float ScaleChangeSpeed = 0.1f;  // seconds that the pulse lasts
    float BounceSpeed = 10;         // also in the record
    float SweatBlockTime = 0;       // seconds without thrust after a hit
    Ref<SceneObject> SpriteTransform;
    Ref<SpriteAnimation> AnimIdle;
    Ref<SpriteAnimation> AnimHit;  // follows the pulse, and switches itself off
    ThemeManager::ThemeType Theme = ThemeManager::ThemeType::Vape;
    Ref<::AnimationPulsePosition> AnimationPulsePosition;

    void PlaySound() const;

    void OnWake() override;
    void InitializeSync(bool inPlayMode) override;
    void Save() override;
    void OnContactBegan(const Contact& contact) override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    float _pulse = 0;  // 1 at a hit, then falling
    Vector3 _restScale{1, 1, 1};
};
