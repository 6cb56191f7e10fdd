#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(LunsaRagdoll, Component, BodyTorso)

void LunsaRagdoll::SetVelocity(Vector2 velocity) {
    for (Rigidbody* body : Node().GetAllInChildren<Rigidbody>()) body->SetVelocity(velocity);
}
