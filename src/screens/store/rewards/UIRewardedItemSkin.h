#pragma once
#include "screens/store/rewards/UIRewardedItem.h"

class UISkinItem;
class UISkinSparkle;

// The tile of one skin, or of the Ruvizaz that are paid for copies too many.
class UIRewardedItemSkin : public UIRewardedItem {
public:
    Ref<RichTextLabel> RarityLabel;
    Ref<UISkinSparkle> Sparkles;

    void Init(int skinID, bool showRuvizazSubstitute);

    void OnFrame() override { RarityLabel->Node().SetActive(ShowRarityText && !_showRuvizazSubstitute); }

private:
    void WriteTexts(int skinID);

    Ref<UISkinItem> _skinItemPreview;
    bool _showRuvizazSubstitute = false;
};
