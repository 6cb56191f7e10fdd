#pragma once
#include "level/objects/LevelObject.h"
#include "simulation/powerups/PowerUpSpawner.h"

class FXBase;
class SpriteAnimation;

// Holds a power-up for the ball that touches it.
class BreakableCrate : public LevelObject {
public:
    Ref<SceneObject> Glow;
    Ref<::SpriteAnimation> SpriteAnimation;
    std::vector<std::shared_ptr<Sprite>> DefaultSprites;  // until it is known what it holds
    ::PowerUpSpawner PowerUpSpawner;
    Ref<FXBase> FXTaken;  // in the colours of what it held

    void InitializeSync(bool inPlayMode) override;
    void Save() override;
    void OnTriggerEntered(Collider& other) override;

private:
    void ShowTaken() const;
};
