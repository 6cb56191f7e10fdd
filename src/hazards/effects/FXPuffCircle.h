#pragma once
#include <vector>

#include "hazards/effects/FXBase.h"

// A ring of puffs that flies apart; each is turned towards its way out.
class FXPuffCircle : public FXBase {
public:
    std::vector<Ref<SceneObject>> Puffs;
    float Speed = 400;

    void OnEnabled() override;
    void OnFrame() override;
};
