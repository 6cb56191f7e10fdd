/*
 * Holds the steps around paying: telling whether a price can be met, asking for confirmation with
 * the goods on display, and reporting what went wrong. Confirm reads the price from the purchase,
 * opens the shared confirmation popup and then fills its spawner through ShowGoods, for which the
 * Add helpers below supply ready-made tiles.
 */
#include "screens/store/shop/Checkout.h"

#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "metagame/Meta.h"
#include "metagame/MetaUi.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/store/rewards/UIRewardedItemSkin.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/UIShop.h"
#include "screens/store/skins/UISkinItem.h"

namespace Checkout {

std::string Price::Text() const {
    if (Ruvizaz > 0) return FontSprites::Amount(FontSprites::Ruvizaz, Ruvizaz);
    return Rez > 0 ? FontSprites::Amount(FontSprites::Rez, Rez) : "";
}

bool CanAfford(const Price& price) {
    // Ruvizaz are tested first, so a player short of both hears only about these. A balance equal
    // to the price is enough.
    if (Currencies::Ruvizaz() < price.Ruvizaz) {
        MetaUi::Current().ShowMessageWithRuvizaz(Meta::Translate("Common_NotEnoughRuvizaz"));
        return false;
    }
    if (Currencies::Rez() < price.Rez) {
        UIController::Instance()->ShopMenu->ShowNotEnoughRezAndGoToShop("Common_NotEnoughRez");
        return false;
    }
    return true;
}

void Confirm(Purchase purchase, DialogAction onConfirm, DialogAction onCancel) {
    const Price price = purchase.Cost();
    PopupConfirmation& popup = *UIPopupContainer::Instance()->PopupConfirmation;
    popup.ShowRuvizazCurrency = price.Ruvizaz > 0;
    popup.ShowRezCurrency = price.Ruvizaz <= 0 && price.Rez > 0;
    std::vector<FormatArgument> parameters(purchase.Parameters.begin(), purchase.Parameters.end());
    parameters.push_back(price.Text());
    const std::string text = TranslationSystem::Instance().FormatString(purchase.Question, parameters);
    // The answer comes after this function has returned, so everything is captured by copy. If 100
    // was named and the goods now cost 80, the yes holds; at 120 the question is put again with
    // the new price, provided the player can pay it.
    auto confirm = [=] {
        const Price now = purchase.Cost();
        if (now.Ruvizaz <= price.Ruvizaz && now.Rez <= price.Rez) return onConfirm();
        if (CanAfford(now)) Confirm(purchase, onConfirm, onCancel);
    };
    popup.Show(text, confirm, onCancel);

    UIRewardedItemsSpawner& tiles = *popup.ShowSubject().Get<UIRewardedItemsSpawner>();
    // The popup is reused, so the goods of the previous question have to go first.
    tiles.Clear();
    purchase.ShowGoods(tiles);
}

void AddPicture(UIRewardedItemsSpawner& tiles, const std::shared_ptr<Sprite>& picture, int count) {
    // Borrows the Ruvizaz tile for its number and swaps the picture. A count of 0 makes no tile,
    // hence the test.
    if (const UIRewardedItem* tile = tiles.AddRuvizaz(count)) tile->ImageReward->SetSprite(picture);
}

void AddChest(UIRewardedItemsSpawner& tiles, Data::LootBoxRarity rarity) {
    tiles.AddLootBox(rarity)->LabelValue->SetText("");
}

// Its card alone, without the room above it that a chest uses.
void AddOutfit(UIRewardedItemsSpawner& tiles, int skin) {
    // One copy and no substitute, so there is a tile to work on; its count is then blanked.
    UIRewardedItemSkin* tile = tiles.AddSkin(skin, 1, 0);
    tile->LabelValue->SetText("");
    tile->Node().GetInChildren<UISkinItem>()->Node().SetLocalPosition(Vector2(0, 0));
}

void ShowOfferGone() { Meta::ShowMessage("UIShop_OfferGone"); }

void ShowFailure(const Failure& failure) {
    PopupTryRepair(failure, FailureRepairType::UserServerData);
    ShopManager::Instance()->Refresh();  // the backend may have refused because the shelves are stale
}

}  // namespace Checkout
