/*
 * Shows the skin whose card was picked in the list, and lets the player unlock it, equip it or
 * watch its video. CurrentSkinItemInList must be set before the popup opens, since nearly
 * everything here reads from it. Unlocking goes from the button, through a question if it costs
 * something, to Unlock and its request. The popup may be hidden when the answer comes, so the
 * sparkles can be put off until it is shown again.
 */
#include "screens/store/skins/PopupSkin.h"

#include "backend/user/FailurePopup.h"
#include "metagame/Meta.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslatedText.h"
#include "screens/UIController.h"
#include "screens/store/shop/Checkout.h"
#include "screens/store/skins/UISkinSparkle.h"
#include "screens/store/skins/UISkins.h"

COMPONENT(PopupSkin, PopupBase, SkinItemTemplate, SkinItemPreviewContainer, SkinPreviewItemScale, LabelSkinName,
          LabelRarity, UnlockGroup, EquipGroup, ButtonUnlockNow, LabelUnlockNow, ButtonWatchLoreVideo,
          OnUnlockNowButtonClicked, EquipSkin, WatchLoreVideo)

void PopupSkin::OnShow() {
    PopupBase::OnShow();
    // The popup is shown many times with different skins; one preview is kept and filled anew by
    // ShowState.
    if (!_skinItemPopupPreview) {
        _skinItemPopupPreview = Clone(SkinItemTemplate, SkinItemPreviewContainer);
        _skinItemPopupPreview->Node().SetLocalScale(Vector3(SkinPreviewItemScale, SkinPreviewItemScale, 1));
    }
    const Data::SkinConfigData& skin = *CurrentSkinItemInList->ConfigData;
    LabelSkinName->SetText(SkinsManager::Instance()->GetSkinCuteName(skin.ID));
    const bool isExclusive = skin.Rarity == Data::SkinRarity::ShopExclusive;
    LabelRarity->Text = isExclusive ? "UIShop_ShopExclusive" : "UIEquipment_" + NameOf(skin.Rarity);
    LabelRarity->SetColor(SkinsManager::GetRarityColor(skin.Rarity));
    ButtonWatchLoreVideo->SetActive(!skin.VideoUrl.empty());

    ShowPrice();
    // The debt is cleared before the skin is looked at, so sparkles owed for one skin can't turn
    // up later on another.
    ShowState(std::exchange(_owesSparkles, false) && CurrentSkinItemInList->IsUnlocked);
}

void PopupSkin::ShowState(bool withSparkles) {
    const UISkinItem& listed = *CurrentSkinItemInList;
    _skinItemPopupPreview->Init(listed.Data, UISkinItem::Context::PopupSkin);
    _skinItemPopupPreview->UnlockSparkles->Init(withSparkles, listed.ConfigData->Rarity);
    UnlockGroup->SetActive(!listed.IsUnlocked);
    EquipGroup->SetActive(listed.IsUnlocked);
}

int PopupSkin::Price() const { return SkinsManager::Instance()->GetSkinCost(CurrentSkinItemInList->ConfigData->ID); }

void PopupSkin::ShowPrice() {
    // Remembered so that OnFrame can tell when the label is out of date.
    _shownPrice = Price();
    LabelUnlockNow->SetStringParameters({Checkout::Price{.Rez = _shownPrice}.Text()});
}

void PopupSkin::OnFrame() {
    // The label is written only on a change: if 500 is shown and the price falls to 450, it is set
    // once and then left alone.
    if (IsVisible() && Price() != _shownPrice) ShowPrice();
}

// ---- unlocking ----

void PopupSkin::OnUnlockNowButtonClicked() {
    if (!IsVisible()) return;  // a second tap, while it makes way
    const int price = Price();
    if (!Checkout::CanAfford({.Rez = price})) return;
    // Nothing to pay means nothing to ask. This stands before the test for exclusive skins, so one
    // that costs 0 is unlocked here and isn't sent to the shop.
    if (price == 0) return Unlock();
    if (CurrentSkinItemInList->ConfigData->Rarity == Data::SkinRarity::ShopExclusive) {
        Hide();
        return Meta::ShowMessage("UISkins_GetFromShop");
    }
    AskToUnlock();
}

void PopupSkin::AskToUnlock() {
    // Queues the popup to come back once the question is closed.
    PopupStack::Instance()->AddPopupToDisplayStack(this);
    // The ID is copied, so the question doesn't depend on the card in the list. The cost is asked
    // for again through it and may fall in the meantime.
    const int skin = CurrentSkinItemInList->ConfigData->ID;
    const Checkout::Purchase outfit{
        .Cost = [skin] { return Checkout::Price{.Rez = SkinsManager::Instance()->GetSkinCost(skin)}; },
        .ShowGoods = [skin](UIRewardedItemsSpawner& tiles) { Checkout::AddOutfit(tiles, skin); },
        .Question = "UISkins_UnlockWithRezConfirm"};
    Checkout::Confirm(outfit, [popup = Ref(this)] {
        // The popup may have been destroyed while the question was open.
        if (popup) popup->Unlock();
    });
}

void PopupSkin::Unlock() {
    UIController::Instance()->UIWaitForServer->Show();
    SkinsManager::Instance()->UnlockSkin(CurrentSkinItemInList->ConfigData->ID, {this, [this] { OnUnlockSuccess(); }},
                                         {this, [this](const Failure& failure) { OnUnlockFailure(failure); }});
}

void PopupSkin::OnUnlockSuccess() {
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_Purchase);
    UIController::Instance()->UIWaitForServer->Hide();
    UnlockSkinSuccess();
}

// The manager has told the skins screen, so the card in the list is unlocked already.
void PopupSkin::UnlockSkinSuccess() {
    // After a question the popup may still be waiting its turn; the sparkles are then owed to the
    // next OnShow. If it is visible they play now and nothing is owed.
    _owesSparkles = !IsVisible();
    if (IsVisible()) ShowState(true);
}

void PopupSkin::OnUnlockFailure(const Failure& failure) {
    // Takes back the place in the queue from AskToUnlock, or the popup could return after the
    // failure message. Hide covers the case where it is open already.
    PopupStack::Instance()->StopWaiting(this);
    Hide();
    UIController::Instance()->UIWaitForServer->Hide();
    Checkout::ShowFailure(failure);
}

// ---- the other buttons ----

void PopupSkin::EquipSkin() {
    // A failure leaves the popup open and offers a repair; only success closes it.
    auto repair = [](const Failure& failure) { PopupTryRepair(failure, FailureRepairType::UserServerData); };
    SkinsManager::Instance()->SetSkin(CurrentSkinItemInList->ConfigData->ID, {this, [this] { Hide(); }},
                                      {this, repair});
}

void PopupSkin::WatchLoreVideo() { UIController::Instance()->UISkins->WatchSkinLoreVideo(CurrentSkinItemInList); }
