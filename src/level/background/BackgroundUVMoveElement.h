#pragma once
#include "level/background/Background.h"
#include "level/background/BackgroundElement.h"

// An endless strip: it stays before the camera, and its picture scrolls instead.
class BackgroundUVMoveElement : public BackgroundElement {
public:
    Ref<BackgroundLayer> Layer;
    std::shared_ptr<engine::Material> Material;  // it draws with a copy
    Vector2 StartingOffset{0, 0};                // in repeats of the picture

    void Initialize() override;
    void SetTextureOffset();
    void SetStartingOffset() { _offset = StartingOffset; }

    void OnWake() override;
    void OnFrame() override;

protected:
    Vector2 _offset{0, 0};

private:
    Vector2 _repeatsPerUnit{0, 0};  // 0 on an axis without parallax
    bool _canMove = true;
};

// One that also drifts by itself.
class BackgroundUVSelfMovingElement : public BackgroundUVMoveElement {
public:
    Vector2 MoveSpeed{0, 0};  // repeats per second

    void OnFrame() override;
};
