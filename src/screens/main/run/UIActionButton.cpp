/*
 * Swaps the thrust button for the kick button when the rider falls off, by polling the ball in
 * OnFrame. One animation carries the swap, while the ragdoll decides whether a kick can be used at
 * the moment.
 */
#include "screens/main/run/UIActionButton.h"

#include "presentation/animation/AnimationPulse.h"
#include "presentation/animation/containers/AnimationContainerGroup.h"
#include "presentation/animation/containers/AnimationContainerSequence.h"
#include "presentation/animation/transitions/AnimationFade.h"
#include "simulation/ball/Vazi.h"
#include "simulation/input/ActionButton.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

COMPONENT(UIActionButton, ObjectBase, SweatFingerAnimation, ActionButtonAnimation, FingerFadeAnimation, SweatPackButton,
          KickAnimation, KickActionButton, KickButton, KickImage, CanShowActionControl)

void UIActionButton::OnFrame() {
    const Vazi* ball = GameManager::Instance()->Vazi();
    if (!ball) return;
    bool isAlive = !ball->IsDead();
    // A running swap is left to finish; if the state has changed meanwhile, the mismatch is still
    // there on a later frame and starts the next one.
    if (ActionButtonAnimation->IsIn != isAlive && !ActionButtonAnimation->IsPlaying())
        ActionButtonAnimation->Play(isAlive);
    if (!isAlive) SetCanKick(ball->LastRagdoll && ball->LastRagdoll->CanKick());

    SweatPackButton->Get<Button>()->Interactable = isAlive;
    SweatPackButton->Node().SetActive(CanShowActionControl);
    KickButton->Node().SetActive(!isAlive && CanShowActionControl);
}

void UIActionButton::SetCanKick(bool canKick) {
    // Needs the old Interactable and so must precede the assignment: the pulse plays on the change
    // to true, not on each frame in which a kick is possible.
    if (canKick && !KickActionButton->Interactable) KickAnimation->Play();
    KickActionButton->Interactable = canKick;
    KickImage->SetAlpha(canKick ? 1 : 0.5f);
}
