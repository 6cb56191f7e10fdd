#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Gives a sprite the drawn size of another one.
class SpriteSizeCopier : public Component {
public:
    Ref<SpriteRenderer> Self, Other;
    Vector2 Offset{0, 0};
    bool KeepX = false, KeepY = false;

    void OnFrame() override;
};
