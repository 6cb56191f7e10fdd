#pragma once
#include "level/patterns/ThemeManager.h"

class AnimationPulseColor;
class AnimationUnit;

// A floating piece of one world, as a level's card shows it.
class UILevelsItemDiorama : public Component {
public:
    ThemeManager::ThemeType Theme{};
    Ref<Image> ImageDiorama;
    Ref<SceneObject> Content;                        // what lives in it once it is unlocked; or none
    Ref<::AnimationPulseColor> AnimationPulseColor;  // floods it with colour

    // All animations in Content. They hold their pose while they do not move.
    void SetMoving(bool isMoving);

    void OnWake() override;

private:
    std::vector<Ref<AnimationUnit>> _motions;
};
