/*
 * Shows the pointer only while the rider is down, has a kick left and the action control may be
 * shown, and turns it to the kick's angle.
 */
#include "screens/main/run/UIRagdollPointer.h"

#include "screens/UIController.h"
#include "screens/main/run/UIActionButton.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"

COMPONENT(UIRagdollPointer, ObjectBase, Image)

void UIRagdollPointer::OnFrame() {
    const UIInGame& hud = *UIController::Instance()->InGameMenu;
    const LunsaRagdoll* ragdoll = hud.Vazi && hud.Vazi->IsDead() ? hud.Vazi->LastRagdoll.Get() : nullptr;
    bool isShown = ragdoll && ragdoll->HasKickLeft() && hud.ActionButtons->CanShowActionControl;
    Image->SetActive(isShown);
    // Being shown implies a ragdoll, which is null otherwise.
    if (isShown) Node().SetLocalRotation(ragdoll->KickAngle());
}
