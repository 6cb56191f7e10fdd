/*
 * Finds the ball that a collider or contact belongs to, first through its AttachedObject, then, if
 * includeIfDead is set, through a ragdoll among the parents.
 */
#include "simulation/ball/AttachedObject.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"

namespace {
Vazi* FindInRagdoll(const SceneObject& object) {
    auto* ragdoll = object.GetInParents<LunsaRagdoll>();
    return ragdoll ? ragdoll->Vazi.Get() : nullptr;
}
}  // namespace

Vazi* VaziExtensions::ExtractVaziFromAttached(const AttachedObject* attached) {
    return attached && attached->Object ? attached->Object->Get<Vazi>() : nullptr;
}

Vazi* VaziExtensions::FindVazi(const Collider& collider, bool includeIfDead) {
    if (Vazi* ball = ExtractVaziFromAttached(collider.Get<AttachedObject>())) return ball;
    return includeIfDead ? FindInRagdoll(collider.Node()) : nullptr;
}

Vazi* VaziExtensions::FindVazi(const Contact& contact, bool includeIfDead) {
    // Passes false so that the ragdoll is sought once, from OtherObject and not from the
    // collider's node.
    if (Vazi* ball = FindVazi(*contact.Other, false)) return ball;
    return includeIfDead ? FindInRagdoll(*contact.OtherObject) : nullptr;
}
