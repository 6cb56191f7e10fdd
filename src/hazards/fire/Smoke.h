#pragma once
#include "level/objects/ObjectBase.h"

// A puff from the pool that drifts and fades, frame by frame.
class Smoke : public ObjectBase {
public:
    Ref<SpriteRenderer> Sprite;
    Vector2 Direction{0, 1};
    float Speed = 1;  // units per frame

    void Initialize() override;
    void OnFrame() override;
};
