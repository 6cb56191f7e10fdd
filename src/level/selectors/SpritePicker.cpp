/*
 * Draws one entry of the list at start; without a renderer or entries nothing changes.
 */
#include "level/selectors/SpritePicker.h"

COMPONENT(SpritePicker, Component, PossibleSprites)

void SpritePicker::OnStart() {
    auto* renderer = Get<SpriteRenderer>();
    if (!renderer || PossibleSprites.empty()) return;
    renderer->Sprite = PossibleSprites[size_t(Random::Range(0, int(PossibleSprites.size())))];
}
