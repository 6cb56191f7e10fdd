/*
 * Connects a popup to the PopupStack and dresses it from the stack's templates. OnShow makes it
 * the current one, which hides the one before, then builds the frame and the close button; OnHide
 * clears the current one. Both parts are kept once made, so later shows skip that work.
 */
#include "presentation/windows/PopupBase.h"

#include "presentation/animation/containers/AnimationContainerGroup.h"
#include "presentation/widgets/UITemplateSpawner.h"
#include "presentation/windows/PopupFullFrame.h"
#include "presentation/windows/PopupStack.h"

COMPONENT(PopupBase, UIWindow, ShowCloseButton, IsFullFramePopup, (FrameTitleTextID, TextKey), FrameTitleSprite,
          ShowRezCurrency, ShowRuvizazCurrency, OnCloseButtonClicked)

void PopupBase::OnShow() {
    PopupStack* container = PopupStack::Instance();
    if (!container) return;
    container->SetCurrentPopup(this);
    // The frame comes first, because the close button is hung into it when there is one.
    InitFrame(*container);
    InitCloseButton(*container);
}

void PopupBase::OnHide() {
    if (PopupStack* container = PopupStack::Instance()) container->ClosePopupContainer();
}

void PopupBase::InitFrame(const PopupStack& container) {
    if (!IsFullFramePopup || _popupFrame || !container.PopupFrameTemplate) return;
    _popupFrame = Clone(container.PopupFrameTemplate, &Node());
    SceneObject& frame = _popupFrame->Node();
    frame.SetActive(true);
    // Becoming child 0 does no harm here: a popup's Content is its own node, not its first child.
    frame.MoveToFirst();
    frame.SetLocalScale(1);
    frame.SetLocalDepth(0);
    UITemplateSpawner::RefreshRectTransformPosition(Rectangle::Of(frame));
    _popupFrame->SetTitle(FrameTitleTextID, FrameTitleSprite);

    // UIWindow plays the transition after OnShow, so the frame's animations join in from the first
    // show on; without a group on either side they are left out.
    auto* group = dynamic_cast<AnimationContainerGroup*>(TransitionAnimation.Get());
    if (!group || !_popupFrame->AnimationContainerGroup) return;
    for (const Ref<AnimationUnit>& animation : _popupFrame->AnimationContainerGroup->Animations)
        group->Animations.push_back(animation);
}

void PopupBase::InitCloseButton(const PopupStack& container) {
    if (!ShowCloseButton || _closeButton || !container.CloseButtonTemplate) return;
    _closeButton = Clone(container.CloseButtonTemplate, _popupFrame ? _popupFrame->PositionCloseButton.Get() : &Node());
    _closeButton->Clicked.Add(this, &PopupBase::OnCloseButtonClicked);
    SceneObject& button = _closeButton->Node();
    button.SetName("CloseButton");
    button.SetActive(true);
    button.SetLocalScale(1);
    button.SetLocalDepth(0);
    if (_popupFrame)
        button.SetLocalPosition(Vector2(0, 0));
    else
        Rectangle::Of(button).SetAnchoredPosition(container.CloseButtonAnchoredPosition);
}
