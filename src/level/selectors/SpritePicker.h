#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Gives the renderer on its object one of several sprites, by chance.
class SpritePicker : public Component {
public:
    std::vector<std::shared_ptr<Sprite>> PossibleSprites;

    void OnStart() override;
};
