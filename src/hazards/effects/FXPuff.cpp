#include "hazards/effects/FXPuff.h"

COMPONENT(FXPuff, FXBase, Speed)

void FXPuff::OnFrame() {
    // Along its up, taken in its own axes: a turned puff flies at twice the angle.
    Node().Move(Node().Up() * Speed * Time::Delta());
    FXBase::OnFrame();
}
