#include "engine/audio/AudioClip.h"
#include "engine/core/Component.h"
#include "engine/render/Assets.h"

namespace engine {

// Names what code will ask for by its path, so that it is read with the scene and not during a run. What
// the values of other components name is read with the scene anyway.
class LoadAhead : public Component {
public:
    std::vector<std::shared_ptr<Sprite>> Sprites;
    std::vector<std::shared_ptr<SpriteAtlas>> Atlases;
    std::vector<std::shared_ptr<Material>> Materials;
    std::vector<std::shared_ptr<AudioClip>> Clips;
    std::vector<Ref<SceneObject>> Templates;
};

}  // namespace engine

COMPONENT(engine::LoadAhead, engine::Component, Sprites, Atlases, Materials, Clips, Templates)
