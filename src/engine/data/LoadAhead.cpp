#include "engine/core/Component.h"
#include "engine/render/Assets.h"

namespace engine {

// Names what code will ask for by its path, so that it is read with the scene and not during a run. What
// the values of other components name is read with the scene anyway.
class LoadAhead : public Component {
public:
    std::vector<std::shared_ptr<Sprite>> Sprites;
};

}  // namespace engine

COMPONENT(engine::LoadAhead, engine::Component, Sprites)
