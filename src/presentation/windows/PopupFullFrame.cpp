/*
 * Fills a popup's frame with its title and picture, and switches the image off when there is no
 * picture.
 */
#include "presentation/windows/PopupFullFrame.h"

#include "presentation/animation/containers/AnimationContainerGroup.h"
#include "presentation/localization/TranslatedText.h"

COMPONENT(PopupFullFrame, Component, LabelTitle, ImageTitle, PositionCloseButton,
          (AnimationContainerGroup, OptionalReference))

void PopupFullFrame::SetTitle(const std::string& textId, std::shared_ptr<Sprite> picture) {
    LabelTitle->SetTextAndParameters(textId, {});
    ImageTitle->SetEnabled(picture != nullptr);  // or it would show as a white square
    ImageTitle->SetSprite(std::move(picture));
    // Comes after the sprite, since the native size is that of the sprite.
    ImageTitle->SetNativeSize();
}
