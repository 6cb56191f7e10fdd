#pragma once
#include "presentation/windows/PopupBase.h"

class TranslatedText;
class UISkinItem;
struct Failure;

// One skin that the player does not have yet: unlocks it, and then puts it on.
class PopupSkin : public PopupBase {
public:
    Ref<UISkinItem> SkinItemTemplate;
    Ref<SceneObject> SkinItemPreviewContainer;
    float SkinPreviewItemScale = 1;
    Ref<RichTextLabel> LabelSkinName;
    Ref<TranslatedText> LabelRarity;
    Ref<SceneObject> UnlockGroup, EquipGroup;
    Ref<SceneObject> ButtonUnlockNow;
    Ref<TranslatedText> LabelUnlockNow;  // with the price as its parameter
    Ref<SceneObject> ButtonWatchLoreVideo;

    Ref<UISkinItem> CurrentSkinItemInList;  // set before it is shown

    void OnUnlockNowButtonClicked();
    void EquipSkin();
    void WatchLoreVideo();
    void Submit() override { UnlockGroup->IsActiveSelf() ? OnUnlockNowButtonClicked() : EquipSkin(); }

    void OnFrame() override;

protected:
    void OnShow() override;

private:
    void ShowState(bool withSparkles);
    void AskToUnlock();
    void Unlock();
    void OnUnlockSuccess();
    void UnlockSkinSuccess();
    void OnUnlockFailure(const Failure& failure);
    int Price() const;  // of now, in Rez: it is lower while the shop has the skin on offer
    void ShowPrice();

    Ref<UISkinItem> _skinItemPopupPreview;
    int _shownPrice = 0;
    // The reply may come while the popup is still away for its question.
    bool _owesSparkles = false;
};
