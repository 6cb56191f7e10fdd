#pragma once
#include <functional>
#include <string>

#include "presentation/windows/DialogAction.h"

struct Failure;
class UIRewardedItemsSpawner;
namespace Data {
enum class LootBoxRarity;
}

// The questions and messages between a tap on a price and its request.
namespace Checkout {

// With both currencies, the Ruvizaz are what is shown.
struct Price {
    int64_t Ruvizaz = 0, Rez = 0;

    std::string Text() const;  // picture and number; empty for what is free
};

struct Purchase {
    std::function<Price()> Cost;  // as of now
    std::function<void(UIRewardedItemsSpawner& tiles)> ShowGoods;
    std::string_view Question = "UIShop_BuyConfirmation";  // a text key; the price is its last parameter
    std::vector<int> Parameters = {};                      // the others
};

bool CanAfford(const Price& price);  // if not, the player has been told
// Asks, with the goods above the question and the counter of the currency above both. A yes holds for the price that
// was named: if the goods have become dearer by then, he is asked again.
void Confirm(Purchase purchase, DialogAction onConfirm, DialogAction onCancel = nullptr);
void AddPicture(UIRewardedItemsSpawner& tiles, const std::shared_ptr<engine::Sprite>& picture, int count);
// ---- single goods, which need no count ----
void AddChest(UIRewardedItemsSpawner& tiles, Data::LootBoxRarity rarity);
void AddOutfit(UIRewardedItemsSpawner& tiles, int skin);

void ShowOfferGone();
void ShowFailure(const Failure& failure);  // of the request

}  // namespace Checkout
