#pragma once
#include "level/selectors/Selector.h"

// Gives every one of its boulders the same start.
class SelectorBoulder : public Selector {
public:
    Vector2 Impulse{0, 0};

    void InitializeSync(bool inPlayMode) override;
    void Save() override;
};
