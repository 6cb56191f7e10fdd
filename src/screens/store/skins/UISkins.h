#pragma once
#include "engine/data/OrderedMap.h"
#include "presentation/windows/UIWindow.h"
#include "screens/store/skins/UISkinItem.h"

class ActionButtonVisual;
class AnimatedContent;
class TranslatedText;
class UIAutoScrollRect;

enum class SkinSection { Torvek, Lunsa, Sweat };

// One tab.
struct SkinSectionVisual {
    ::SkinSection SkinSection{};
    Ref<AnimatedContent> SkinList;
    Ref<SceneObject> ImageTitle;
    Ref<ActionButtonVisual> Button;
    Ref<SceneObject> Notification;
    std::string TextSubtitle;
    bool TranslateText = false;  // the subtitle is a key
    int CurrentSkinUnlockedCount = 0, CurrentSkinTotalCount = 0;
};

// The wardrobe of both characters. What the player picks shows at once, and is saved when he has settled on it.
class UISkins : public UIWindow {
public:
    Ref<UISkinItem> SkinItemTemplate;
    Ref<ActionButtonVisual> ButtonSkins;  // in the menu's header
    Ref<SceneObject> NotificationSkins;   // on that button
    Ref<RichTextLabel> LabelSubtitle, LabelUnlockedCount;
    std::vector<SkinSectionVisual> SkinSectionVisuals;  // the ball's first, then the rider's
    Ref<AnimationUnit> AnimationSectionTitle;

    Ref<Image> ImageTorvekPreview, ImageLunsaPreview;
    Ref<Image> ImageTorvekMenuBar, ImageLunsaMenuBar;
    Ref<TranslatedText> LabelCurrentTorvekSkinName, LabelCurrentLunsaSkinName;
    Ref<Rectangle> LabelCurrentTorvekSkinNameRect, LabelCurrentLunsaSkinNameRect;
    Ref<Rectangle> ButtonTorvekSkinLoreVideo, ButtonLunsaSkinLoreVideo;
    Ref<Rectangle> ButtonTorvekSkinLoreVideoPadding, ButtonLunsaSkinLoreVideoPadding;  // in their place
    Ref<AnimationUnit> AnimationEquipTorvekSkin, AnimationEquipLunsaSkin;
    Ref<SceneObject> TorvekSkinsContainer, LunsaSkinsContainer;
    Ref<UIAutoScrollRect> TorvekAutoScrollRect, LunsaAutoScrollRect;

    // None for a skin without pictures.
    static std::shared_ptr<Sprite> GetVaziPreviewSprite(const std::string& skinName);
    static std::shared_ptr<Sprite> GetLunsaPreviewSprite(const std::string& skinName);
    static std::shared_ptr<Sprite> GetPreviewSprite(const Data::SkinConfigData& skin);  // of either character
    static std::shared_ptr<Texture> GetVaziTexture(const std::string& skinName);

    UISkinItem* CurrentTorvekSkinItem() const { return _torvek.Current; }
    UISkinItem* CurrentLunsaSkinItem() const { return _lunsa.Current; }
    void SetCurrentSkin(UISkinItem* card);

    void ShowTorvekSkins() { _currentSectionIndex = int(SkinSection::Torvek); }
    void ShowLunsaSkins() { _currentSectionIndex = int(SkinSection::Lunsa); }
    void ShowSweatSkins() { _currentSectionIndex = int(SkinSection::Sweat); }

    void WatchSkinLoreVideo(const UISkinItem* card);
    void WatchTorvekSkinLoreVideo() { WatchSkinLoreVideo(_torvek.Current); }
    void WatchLunsaSkinLoreVideo() { WatchSkinLoreVideo(_lunsa.Current); }

    void RefreshSkinItems();
    void Sort();
    void RefreshNotification();

    void Back() override;
    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;
    void OnAppPaused(bool paused) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    // All that the screen has once for each character.
    struct Side {
        SkinSection Section{};
        Ref<Image> Preview, MenuBar;
        Ref<TranslatedText> Name;
        Ref<Rectangle> NameRect, VideoButton, VideoPadding;
        Ref<AnimationUnit> EquipAnimation;
        Ref<SceneObject> Container;
        Ref<UIAutoScrollRect> AutoScroll;
        Ref<UISkinItem> Current;          // picked here
        Ref<UISkinItem> BackendEquipped;  // as the backend has it, or will once it has answered
        int AnswersToCome = 0;
    };

    Side& SideOf(const UISkinItem& card) { return card.IsTorvekSkin ? _torvek : _lunsa; }
    static bool CanCreateSkinItem(const Data::SkinConfigData& skin) { return GetPreviewSprite(skin) != nullptr; }
    void ListSkin(const Data::SkinConfigData& skin);
    void FollowBackend(Side& side, int wornID, int defaultID);
    void ShowSection();
    void SavePicks();

    Side _torvek, _lunsa;
    OrderedMap<int, Ref<UISkinItem>> _skinItems;                  // by skin
    double _settlesAt = std::numeric_limits<double>::infinity();  // in real time
    int _currentSectionIndex = 0;
    int _lastSectionIndex = -1;  // -1 has the head drawn anew
    float _labelCurrentNameSizeWithVideo = 0, _labelCurrentNameSizeWithPadding = 0;
};
