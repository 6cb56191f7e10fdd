#pragma once
#include "level/objects/ResizableObject.h"

// The gate of a checkpoint, across the whole passage. It counts once: for the ball, or for the rider who fell off.
class Checkpoint : public ResizableObject {
public:
    bool Visible = true;  // the middle
    Ref<SpriteRenderer> Renderer, LeftSide, RightSide;
    Ref<BoxCollider> Collider;
    std::shared_ptr<Sprite> RegularCenter, RegularLeft, RegularRight;
    std::shared_ptr<Sprite> FinalCenter, FinalLeft, FinalRight;
    bool IsFinal = false;  // looks like the end of a race

    void InitializeSync(bool inPlayMode) override;
    void Save() override;
    void OnSizeChanged() override;
    void OnFrame() override { Renderer->SetEnabled(Visible); }
    void OnTriggerEntered(engine::Collider& other) override;

private:
    bool _reached = false;
};
