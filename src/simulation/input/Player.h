#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class Vazi;

// Hands the player's input to the ball.
class Player : public Component {
public:
    Ref<Vazi> VaziLord;
    void OnFrame() override;
};
