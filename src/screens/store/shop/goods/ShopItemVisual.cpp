/*
 * Fills a card from a catalogue item and takes its purchase from tap to answer. OnBuy checks the
 * price of one, Confirm asks the player, and Purchase shows the wait and sends the request. Either
 * answer hides the wait again. Derived kinds replace single steps, and the callbacks hold the
 * visual so that it can outlive its card.
 */
#include "screens/store/shop/goods/ShopItemVisual.h"

#include "backend/user/Currencies.h"
#include "metagame/shop/ShopManager.h"
#include "presentation/audio/SoundManager.h"
#include "screens/UIController.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/UIShopItem.h"

void ShopItemVisual::RefreshLayout() {
    if (!ShopItemInfo) return;
    UseRuvizaz = ShopItemInfo->RuvizazCost > 0;
    UseRez = ShopItemInfo->RezCost > 0;
    if (const BundleVisual* look = UIShopItem->GetBundleVisual(ShopItemInfo->ShortCode))
        UIShopItem->ShowGoods(*look);
    else
        Log::Error("The shop has no picture for {}", ShopItemInfo->ShortCode);
    UIShopItem->ShowPrice(GetPriceString(1));
}

Checkout::Price ShopItemVisual::PriceOf(int count) const {
    if (!ShopItemInfo) return {};
    // The count is widened first, so the product is worked out in 64 bits.
    return {.Ruvizaz = int64_t(count) * ShopItemInfo->RuvizazCost, .Rez = int64_t(count) * ShopItemInfo->RezCost};
}

int ShopItemVisual::MaxBuyable() const {
    const Checkout::Price each = PriceOf(1);
    // The scarcer currency sets the limit: 300 Ruvizaz at 80 each allow 3, and if Rez allows only
    // 2, the answer is 2. A currency that isn't asked for sets no limit, so a free item gives the
    // largest int.
    int64_t most = std::numeric_limits<int>::max();
    if (each.Ruvizaz > 0) most = std::min(most, Currencies::Ruvizaz() / each.Ruvizaz);
    if (each.Rez > 0) most = std::min(most, Currencies::Rez() / each.Rez);
    return int(most);
}

void ShopItemVisual::ShowGoods(UIRewardedItemsSpawner& tiles, int) const {
    tiles.SetRuvizaz(ShopItemInfo->RuvizazAwarded, false);
    tiles.SetRez(ShopItemInfo->RezAwarded, false);
}

// ---- buying ----

void ShopItemVisual::OnBuy() {
    if (!Checkout::CanAfford(PriceOf(1))) return;
    Confirm(1, [self = Keep(this)] { self->Purchase(); });
}

void ShopItemVisual::Confirm(int count, DialogAction onConfirm, DialogAction onCancel) {
    // The cost is a function and not a number, because it can change while the question is open.
    const Checkout::Purchase purchase{
        .Cost = [self = Keep(this), count] { return self->PriceOf(count); },
        .ShowGoods = [self = Keep(this), count](UIRewardedItemsSpawner& tiles) { self->ShowGoods(tiles, count); }};
    Checkout::Confirm(purchase, std::move(onConfirm), std::move(onCancel));
}

void ShopItemVisual::Purchase() {
    if (!ShopItemInfo) return;
    ShowWait();
    ShopManager::Instance()->BuyShopItem(ShopItemInfo, OnBuySuccess, BuyFailHandler());
}

void ShopItemVisual::OnBuySuccess() {
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_Purchase);
    HideWait();
}

void ShopItemVisual::OnBuyFail(const Failure& failure) {
    HideWait();
    Checkout::ShowFailure(failure);
}

std::function<void(const Failure&)> ShopItemVisual::BuyFailHandler() {
    // The call is virtual, so a derived kind's own OnBuyFail gets the failure.
    return [self = Keep(this)](const Failure& failure) { self->OnBuyFail(failure); };
}

void ShopItemVisual::ShowWait() { UIController::Instance()->UIWaitForServer->Show(); }

// An answer may come after a restart has taken all screens away.
void ShopItemVisual::HideWait() {
    if (const UIController* windows = UIController::Instance()) windows->UIWaitForServer->Hide();
}
