/*
 * Draws one skin's card from the player's record and the skin's configuration. Init takes both,
 * sets the pictures and runs a first OnFrame; from then on OnFrame refreshes the marks from the
 * flags and the record, and redraws the copies just when their number has changed. The context
 * given to Init decides whether the card takes clicks, can look locked or can be marked as worn. A
 * click either picks the skin on the skins screen or hands the card to PopupSkin.
 */
#include "screens/store/skins/UISkinItem.h"

#include "metagame/Meta.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/shop/SkinsManager.h"
#include "screens/UIController.h"
#include "screens/store/skins/PopupSkin.h"
#include "screens/store/skins/SkinOrder.h"
#include "screens/store/skins/UISkinSparkle.h"
#include "screens/store/skins/UISkins.h"

COMPONENT(UISkinItem, Component, ImagePreview, LockedImageMaterial, FadeGroup, SocketSolid, SocketUnlocked,
          SocketLocked, SocketRarity, ImageContainerRarity, ImageSocketRarity, ImageLockedSocketRarityBackground,
          ImageLocked, ImageIsEquipped, ImageIsEquippedOutline, NotificationReadyToUnlock, AnimationReadyToUnlock,
          Rebate, CelebrationIcon, Ruvizaz, UnlockSparkles, PanelDuplicateCount, LabelDuplicateCount, CountBarFilling,
          ImageFilling, ColorFilling, ColorFillingReadyToUnlock, ShowRuvizaz, OnClicked)

namespace {
constexpr float FadedSocketAlpha = 0.45f;
}

void UISkinItem::Init(::Data::Shared<::Data::Skins::SkinData> record, Context context) {
    Data = std::move(record);
    _context = context;
    ConfigData = Data ? SkinsManager::Instance()->GetSkinConfigFromID(Data->SkinID) : nullptr;
    if (ConfigData) ShowSkin();
    // Cleared before the OnFrame below, so a caller that wants either look sets it after Init.
    FadedSocket = OnlyShowImage = false;
    // Stopped first, because OnFrame may start it again through UpdateCopies.
    AnimationReadyToUnlock->Stop();
    OnFrame();
}

void UISkinItem::ShowSkin() {
    const SkinsManager& skins = *SkinsManager::Instance();
    IsTorvekSkin = SkinsManager::IsTorvekSkin(ConfigData->ID);
    // Taken over once per Init, while Data->Copies is read on every frame.
    IsUnlocked = Data->Unlocked;
    // IsReadyToUnlock compares against this, so it must be set before the grey look is chosen
    // below.
    _unlockAmountNeeded = CopiesToUnlock(*ConfigData);
    // No real count equals -1, so the next OnFrame redraws the copies even if the new record has
    // as many as the old one.
    _lastDuplicateCount = -1;

    const auto& jars = IsLockedAndInShop() ? skins.RandomBigLockedSkinRaritySprites : skins.RandomBigSkinRaritySprites;
    ImageContainerRarity->SetSprite(Meta::EntryOf(jars, ConfigData->Rarity));
    Texture = IsTorvekSkin ? UISkins::GetVaziTexture(ConfigData->TextureName) : nullptr;
    Sprite = UISkins::GetPreviewSprite(*ConfigData);
    ImagePreview->SetSprite(Sprite);
    // The popup shows in colour what the list keeps grey.
    const bool isGrey = _context == Context::UISkins && !IsUnlocked && !IsReadyToUnlock();
    ImagePreview->Material = isGrey ? LockedImageMaterial : nullptr;
    CelebrationIcon->SetSprite(CelebrationManager::Instance()->GetRandomSkinIconSprite(ConfigData->Celebration));
}

bool UISkinItem::IsCurrentSkin() const {
    // The screen's picks are cards of its own list, so the pointer comparison below has a meaning
    // in this context alone.
    if (_context != Context::UISkins) return false;
    const UISkins& screen = *UIController::Instance()->UISkins;
    return this == (IsTorvekSkin ? screen.CurrentTorvekSkinItem() : screen.CurrentLunsaSkinItem());
}

bool UISkinItem::IsShopSpecial() const {
    return ConfigData && SkinsManager::Instance()->IsCurrentShopSkin(ConfigData->ID);
}

void UISkinItem::OnClicked() {
    if (IsUnlocked) return UIController::Instance()->UISkins->SetCurrentSkin(this);
    PopupSkin& popup = *UIPopupContainer::Instance()->PopupSkin;
    popup.CurrentSkinItemInList = this;
    popup.Show();
}

void UISkinItem::OnFrame() {
    FadeGroup->Interactable = FadeGroup->ReceivesPointer = _context == Context::UISkins;
    UpdateSocket();
    UpdateMarks();
    if (ConfigData && Data->Copies != _lastDuplicateCount) UpdateCopies();
}

void UISkinItem::UpdateSocket() {
    // A card in a chest gets the unlocked foot even if the player does not have the skin yet.
    const bool looksUnlocked = IsUnlocked || _context == Context::Chest;
    SocketSolid->SetActive(HasSolidContainer());
    SocketUnlocked->SetActive(looksUnlocked);
    SocketLocked->SetActive(!looksUnlocked && !OnlyShowImage);
    ImageLockedSocketRarityBackground->Node().SetActive(!IsLockedAndInShop());
    for (Image* image : {ImageSocketRarity.Get(), ImageLockedSocketRarityBackground.Get(), ImagePreview.Get()})
        image->SetAlpha(FadedSocket ? FadedSocketAlpha : 1);

    ImagePreview->Node().SetActive(!ShowRuvizaz && Sprite);
    Ruvizaz->SetActive(ShowRuvizaz);
}

void UISkinItem::UpdateMarks() {
    const bool isPlain = !OnlyShowImage;
    // IsLockedAndInShop holds on the skins screen and in the popup, not in Context::Shop, so a
    // shop card gets neither the lock nor the rebate mark.
    const bool lacksCopies = IsLockedAndInShop() && !IsReadyToUnlock();
    const bool isWorn = isPlain && ConfigData && IsCurrentSkin();
    PanelDuplicateCount->SetActive(isPlain && !IsUnlocked && !ShowRuvizaz);
    ImageLocked->SetActive(isPlain && lacksCopies);
    ImageIsEquipped->SetActive(isWorn);
    ImageIsEquippedOutline->SetActive(isWorn);
    NotificationReadyToUnlock->SetActive(isPlain && IsInWardrobe() && IsReadyToUnlock());
    CelebrationIcon->Node().SetActive(!ShowRuvizaz && CelebrationIcon->Sprite());
    Rebate->SetActive(lacksCopies && IsShopSpecial());
}

void UISkinItem::UpdateCopies() {
    _lastDuplicateCount = Data->Copies;
    if (!IsUnlocked) {
        // Capped for display: 12 copies of 10 read "10/10" with a full bar, and 3 of 10 read
        // "3/10" with the bar at 0.3.
        const int copies = std::min(Data->Copies, _unlockAmountNeeded);
        LabelDuplicateCount->SetText(fmt::format("{}<size=80%>/{}", copies, _unlockAmountNeeded));
        // The divisor is at least 1, so a needed amount of 0 does not divide by zero.
        CountBarFilling->SetValue(float(copies) / float(std::max(1, _unlockAmountNeeded)));
        ImageFilling->SetColor(IsReadyToUnlock() ? ColorFillingReadyToUnlock : ColorFilling);
    }
    // Stands outside the branch above so that an unlocked card also stops the animation. As this
    // runs on a change of the count, Play is not called again on each frame.
    if (IsReadyToUnlock())
        AnimationReadyToUnlock->Play();
    else
        AnimationReadyToUnlock->Stop();
}
