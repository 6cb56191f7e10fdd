/*
 * Gives the sprites of a piece of scenery the draw order in the record and writes it back on
 * saving. Both ways use the same list of sprites, found once, and the same keys.
 */
#include "level/objects/Props.h"

#include "level/patterns/PatternObjectData.h"

COMPONENT(Props, LevelObject)
COMPONENT(OrderableProps, Props)

namespace {
std::string OrderKey(const SpriteRenderer& sprite) {
    constexpr std::string_view saveFormat = "{0}_Order";
    // A sprite on the node "Tree" has the key "Tree_Order"; sprites whose nodes share a name share
    // one entry.
    return fmt::format(saveFormat, sprite.Node().Name());
}
}  // namespace

const std::vector<Ref<SpriteRenderer>>& OrderableProps::Sprites() {
    if (!_sprites) {
        std::vector<SpriteRenderer*> found = Node().GetAllInChildren<SpriteRenderer>();
        _sprites.emplace(found.begin(), found.end());
    }
    return *_sprites;
}

void OrderableProps::InitializeSync(bool inPlayMode) {
    Props::InitializeSync(inPlayMode);
    if (!PatternObjectData) return;
    // A sprite without an entry keeps the order it has.
    for (SpriteRenderer* sprite : Sprites())
        sprite->Order = PatternObjectData->AdditionalData.Integer(OrderKey(*sprite)).value_or(sprite->Order);
}

void OrderableProps::Save() {
    Props::Save();
    for (SpriteRenderer* sprite : Sprites()) PatternObjectData->AdditionalData.Set(OrderKey(*sprite), sprite->Order);
}
