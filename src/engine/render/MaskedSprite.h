#pragma once
#include "engine/render/Renderers.h"

namespace engine {

// A whole picture of which only what lies above another node shows.
class MaskedSprite : public SpriteRenderer {
public:
    Ref<SceneObject> Mask;

    void Draw(DrawList& list) override;
};

}  // namespace engine
