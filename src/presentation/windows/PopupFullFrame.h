#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationContainerGroup;
class TranslatedText;

// The panel with a title band that a popup can ask to be wrapped in.
class PopupFullFrame : public Component {
public:
    Ref<TranslatedText> LabelTitle;
    Ref<Image> ImageTitle;
    Ref<SceneObject> PositionCloseButton;
    Ref<::AnimationContainerGroup> AnimationContainerGroup;  // joins that of the popup; or none

    void SetTitle(const std::string& textId, std::shared_ptr<Sprite> picture);
};
