#pragma once
#include "level/objects/ObjectBase.h"
#include "presentation/widgets/ButtonExtension.h"

class ActionButton;
class AnimationContainerGroup;
class AnimationContainerSequence;
class AnimationFade;
class AnimationPulse;

// The button for thrust, which gives way to that for kicks once the rider has fallen off.
class UIActionButton : public ObjectBase {
public:
    Ref<AnimationContainerSequence> SweatFingerAnimation;  // on the finger of the tutorials
    Ref<AnimationContainerGroup> ActionButtonAnimation;    // in: thrust; out: kick
    Ref<AnimationFade> FingerFadeAnimation;                // in: the finger goes
    Ref<ButtonExtension> SweatPackButton;
    Ref<AnimationPulse> KickAnimation;
    Ref<ActionButton> KickActionButton;
    Ref<ButtonExtension> KickButton;
    Ref<Image> KickImage;

    bool CanShowActionControl = true;

    void OnFrame() override;

private:
    void SetCanKick(bool canKick);
};
