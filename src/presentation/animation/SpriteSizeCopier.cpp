/*
 * Each frame sets width and height from the other sprite plus the offset, except kept axes.
 */
#include "presentation/animation/SpriteSizeCopier.h"

COMPONENT(SpriteSizeCopier, Component, Self, Other, Offset, KeepX, KeepY)

void SpriteSizeCopier::OnFrame() {
    if (!Self || !Other) return;
    if (!KeepX) Self->Size.x = Other->Size.x + Offset.x;
    if (!KeepY) Self->Size.y = Other->Size.y + Offset.y;
}
