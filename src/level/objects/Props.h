#pragma once
#include "level/objects/LevelObject.h"

// Scenery: it stands there and does nothing.
class Props : public LevelObject {};

// Scenery whose pattern says in which order its sprites are drawn.
class OrderableProps : public Props {
public:
    const std::vector<Ref<SpriteRenderer>>& Sprites();  // those that are active when it is first asked

    void InitializeSync(bool inPlayMode) override;
    void Save() override;

private:
    std::optional<std::vector<Ref<SpriteRenderer>>> _sprites;
};
