#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class ShopItemVisual;
class TranslatedText;
class UIRewardedItemsSpawner;

// How one of the goods looks.
struct BundleVisual {
    std::string Name;    // its code in the catalogue
    std::string TextID;  // the key of its title; of an offer, the middle of its keys
    std::shared_ptr<engine::Sprite> Sprite;
    Vector2 SpritePositionOffset{0, 0};
    float Scale = 1;
    int ValueMultiplier = 0;  // how many times its price an offer is worth
};

// A card of the shop, with the parts for every kind of goods. Its ShopItemVisual decides what it shows and does.
class UIShopItem : public Component {
public:
    Ref<Rectangle> Rect;
    Ref<Button> ButtonInfo;
    Ref<SceneObject> ItemContainer;  // of the skins
    Ref<SceneObject> TorvekBackground, LunsaBackground, TorvekLunsaBackground;
    Ref<SceneObject> PanelRewards;
    Ref<SceneObject> BackgroundGlow, BackgroundStar;
    Ref<TranslatedText> LabelTitle, LabelDescription;
    Ref<UIRewardedItemsSpawner> RewardedItemsSpawner;
    Ref<Image> ImageItem;
    std::shared_ptr<Sprite> SpriteSpecialOfferContainer;  // an offer's card is as wide as this
    Ref<Button> ButtonBuy;
    Ref<TranslatedText> LabelBuy;

    // ---- four heads, each with a ground of its own ----
    Ref<SceneObject> PanelNormal;
    Ref<Image> PanelNormalBackground;
    Ref<RichTextLabel> LabelTopLeft, LabelTopRight, LabelRarity;

    Ref<SceneObject> PanelSpecial, PanelSpecialBackground;
    Ref<TranslatedText> LabelTopLeftSpecial;
    Ref<RichTextLabel> LabelTopRightSpecial, LabelNameSpecial, LabelRaritySpecial;

    Ref<SceneObject> PanelExclusive, PanelExclusiveBackground;
    Ref<TranslatedText> LabelTopLeftExclusive;
    Ref<RichTextLabel> LabelTopRightExclusive, LabelNameExclusive;

    Ref<SceneObject> PanelOffer, PanelOfferBackground;
    Ref<TranslatedText> LabelTopLeftOffer;
    Ref<RichTextLabel> LabelTopRightOffer, LabelTimerOffer;
    Ref<TranslatedText> LabelTitleOffer;
    Ref<RichTextLabel> LabelDescriptionOffer;

    Ref<SceneObject> PanelRebatePercent;
    Ref<RichTextLabel> LabelRebatePercent;
    Ref<SceneObject> PanelDepleted;
    Ref<TranslatedText> LabelDepletedTitle, LabelDepletedTimer;
    Ref<RichTextLabel> LabelDepletedTimerValue;
    Ref<Button> ButtonClaim;
    Ref<TranslatedText> LabelClaimButton;
    float DailyRewardScale = 1, OfferRewardsScale = 1;  // of the tiles, where no picture shares their room

    BundleVisual OfferWallVisuals;
    std::vector<BundleVisual> ChestBundleVisuals, RezBundleVisuals, RuvizazBundleVisuals, SpecialOffersVisual;

    std::shared_ptr<ShopItemVisual> ShopItem;

    void Init(std::shared_ptr<ShopItemVisual> strategy);
    void OnBuyClicked();
    void OnInfoClicked();
    void OnLanguageChanged();
    int CompareTo(const UIShopItem& other) const;

    const BundleVisual* GetBundleVisual(std::string_view name) const;  // or none
    void ShowGoods(const BundleVisual& look);                          // title and picture
    void ShowPrice(std::string price);
    void ShowNormalPanel(bool isShown);
    void ShowSpecialPanel(bool isShown);
    // Covers the goods while there are seconds to wait, and says whether it does. The two texts are keys.
    bool SetDepletedPanel(std::string_view depletedTitle, std::string_view timeRemainingLabel,
                          double timeRemainingValue);

    void OnEnabled() override;
    void OnFrame() override;
};

double SecondsUntil(DateTime serverTime);
std::string FormatCountdown(double seconds);
