#pragma once
#include "presentation/windows/PopupBase.h"

class TranslatedText;
class UIRewardedItemsSpawner;

// Tells of the season that is being celebrated: its outfits, and how long it lasts.
class PopupCelebration : public PopupBase {
public:
    Ref<TranslatedText> TitleLabel, TimeLabel, DescriptionLabel;
    Ref<Image> ImageSeason, ImageRays;
    Ref<UIRewardedItemsSpawner> SkinSpawner;

    void Show() override;
    void OnFrame() override;

private:
    void CreateSkinTiles();
    void ShowTime(int seconds);

    int _lastTime = 0;
};
