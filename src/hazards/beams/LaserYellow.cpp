/*
 * Stretches picture and hurting box to the zone's length and sets the end pieces half of it to
 * either side: 40 gives -20 and 20.
 */
#include "hazards/beams/LaserYellow.h"

COMPONENT(LaserYellow, HurtZone, LaserSprite, HurtCollider, LeftElectricBall, RightElectricBall)

void LaserYellow::OnSizeChanged() {
    constexpr float HurtingHeight = 5;
    HurtZone::OnSizeChanged();
    float length = Size().x;
    LaserSprite->Size = {length, LaserSprite->Sprite->Size.y};
    HurtCollider->SetSize({length, HurtingHeight});
    LeftElectricBall->SetLocalPosition(Vector3(-length / 2, 0, 0));
    RightElectricBall->SetLocalPosition(Vector3(length / 2, 0, 0));
}
