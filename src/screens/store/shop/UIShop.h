#pragma once
#include <array>

#include "backend/user/Currencies.h"
#include "presentation/windows/UIWindow.h"
#include "screens/store/shop/EverySecond.h"
#include "screens/store/shop/ShopSection.h"

class ActionButtonVisual;
class CarouselScrollView;
class PopupBase;
class TranslatedText;
class UIShopSection;

// The tab of a section.
struct ShopSectionVisual {
    ::ShopSection ShopSection{};
    std::shared_ptr<engine::Sprite> Sprite;  // beside the title while the section is in focus
    Ref<ActionButtonVisual> Button;
};

// The shop: a strip of sections, each a row of cards.
class UIShop : public UIWindow {
public:
    Ref<ActionButtonVisual> ButtonShop;  // in the header
    Ref<SceneObject> NotificationShopButton;
    Ref<CarouselScrollView> CarouselShopSections;
    Ref<TranslatedText> LabelShopSection;
    Ref<Image> ImageShopSection;
    Ref<UIShopSection> ShopSectionTemplate;
    std::vector<ShopSectionVisual> ShopSectionVisuals;
    Ref<AnimationUnit> AnimationSectionTitle;
    Ref<SceneObject> PanelVariableShopTime;
    Ref<RichTextLabel> LabelVariableShopTimer;
    Ref<RowLayout> HorizontalLayout;
    Ref<SceneObject> NotificationSpecial, NotificationVariable, NotificationRez, NotificationRuvizaz;

    // ---- each of these shows the shop, if need be ----
    void ScrollToSpecialSection() { StartTask(ScrollToSection(ShopSection::Special)); }
    void ScrollToVariableSection();
    void ScrollToChestsSection() { StartTask(ScrollToSection(ShopSection::Chests)); }
    void ScrollToRezSection() { StartTask(ScrollToSection(ShopSection::Rez)); }
    void ScrollToRuvizazSection() { StartTask(ScrollToSection(ShopSection::Ruvizaz)); }
    void ShowNotEnoughRezAndGoToShop(std::string_view message);  // a text key
    // From a popup that asks for it, or none: the player finds that again once he has more, or is back where it was.
    void GetMore(CurrencyType currency, PopupBase* asking);

    // ---- none until the catalogue has come ----
    UIShopSection* GetSection(ShopSection section) const;
    UIShopSection* GetCurrentSection() const;
    UIShopSection* GetFocusedSection() const;

    bool HasSpecialOfferNotification() const { return HasNews(ShopSection::Special); }
    void ResetClaimTime();
    void OnShopUpdated();

    void Back() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;

protected:
    void OnShow() override { _hasOpenedShop = true; }
    void OnHide() override;

private:
    Task ScrollToSection(ShopSection section);
    void CreateSections();
    void OnGoodsDelivered();
    bool HasNews(ShopSection section) const { return _notifications[size_t(section)]; }
    void SetNews(ShopSection section, bool hasNews) { _notifications[size_t(section)] = hasNews; }
    void RefreshNotifications();
    void UpdateNotifications();
    void UpdateFocusedSection();
    void HoldSectionInPlace();
    void UpdateVariableShopTimer();

    std::vector<Ref<UIShopSection>> _shopSections;
    Ref<UIShopSection> _lastFocusedItem;
    Ref<UIShopSection> _heldSection;  // stays where it is on screen
    float _heldSectionX = 0;          // in the strip
    EverySecond _lastVariableShopTimerUpdate;
    std::array<bool, 5> _notifications{};  // by section
    bool _hasOpenedShop = false;
    Ref<PopupBase> _askingHere;  // it has sent him from one shelf to another
};
