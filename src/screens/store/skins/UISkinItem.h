#pragma once
#include "backend/records/Skins.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationUnit;
class UISkinSparkle;

// The card of one skin, wherever a skin is drawn: its figure under a bell jar in the colour of its rarity.
class UISkinItem : public Component {
public:
    enum class Context { UISkins, PopupSkin, Shop, Chest };

    Ref<Image> ImagePreview;
    std::shared_ptr<Material> LockedImageMaterial;
    Ref<CanvasGroup> FadeGroup;
    Ref<SceneObject> SocketSolid, SocketUnlocked, SocketLocked;  // the foot, and its two looks
    Ref<SceneObject> SocketRarity;                               // the jar
    Ref<Image> ImageContainerRarity, ImageSocketRarity, ImageLockedSocketRarityBackground;
    Ref<SceneObject> ImageLocked, ImageIsEquipped, ImageIsEquippedOutline;
    Ref<SceneObject> NotificationReadyToUnlock;
    Ref<AnimationUnit> AnimationReadyToUnlock;
    Ref<SceneObject> Rebate;
    Ref<Image> CelebrationIcon;
    Ref<SceneObject> Ruvizaz;
    Ref<UISkinSparkle> UnlockSparkles;

    Ref<SceneObject> PanelDuplicateCount;
    Ref<RichTextLabel> LabelDuplicateCount;
    Ref<Slider> CountBarFilling;
    Ref<Image> ImageFilling;
    Color ColorFilling = White, ColorFillingReadyToUnlock = White;

    bool ShowRuvizaz = false;  // in place of the figure: a copy too many was paid out
    // Init clears these two.
    bool OnlyShowImage = false, FadedSocket = false;

    // Set by Init.
    ::Data::Shared<::Data::Skins::SkinData> Data;
    ::Data::Shared<::Data::SkinConfigData> ConfigData;  // none: the game does not know it
    std::shared_ptr<engine::Texture> Texture;           // only of the ball's skins
    std::shared_ptr<engine::Sprite> Sprite;
    bool IsUnlocked = false, IsTorvekSkin = false;

    void Init(::Data::Shared<::Data::Skins::SkinData> record, Context context);
    void OnClicked();

    bool IsReadyToUnlock() const { return !IsUnlocked && ConfigData && Data->Copies >= _unlockAmountNeeded; }
    bool IsCurrentSkin() const;  // chosen on the skins screen
    bool IsShopSpecial() const;
    bool IsLockedAndInShop() const { return !IsUnlocked && IsInWardrobe(); }
    bool HasSolidContainer() const { return _context != Context::Shop; }

    void OnFrame() override;

private:
    bool IsInWardrobe() const { return _context == Context::UISkins || _context == Context::PopupSkin; }
    void ShowSkin();
    void UpdateSocket();
    void UpdateMarks();
    void UpdateCopies();

    int _unlockAmountNeeded = 0;
    int _lastDuplicateCount = -1;
    Context _context = Context::UISkins;
};
