#pragma once
#include "simulation/powerups/MagnifiableObject.h"

class SpriteAnimation;

// A little more lifetime, lying about.
class TimeOrb : public MagnifiableObject {
public:
    Ref<SpriteAnimation> Sprite;

    void InitializeSync(bool inPlayMode) override;
    void OnTriggerEntered(Collider& other) override;

private:
    void Collect(::Vazi& ball);

    std::optional<int> _baseSpriteOrder;  // as the template has it
};
