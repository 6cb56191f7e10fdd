#pragma once
#include <functional>
#include <string>

#include "foundation/Door.h"

namespace Data {
enum class LootBoxRarity;
namespace LootBox {
struct LootBoxDropData;
}
}  // namespace Data

// What the managers of the progression ask of screens and tutorials.
class MetaUi : public Door<MetaUi> {
public:
    virtual bool IsMainMenuVisible() const = 0;

    // ---- the message popup; texts are translated already ----
    virtual void ShowMessage(const std::string& text) = 0;
    virtual void ShowMessageWithRuvizaz(const std::string& text) = 0;  // and the counter of the wallet
    virtual bool IsMessageOpen(const std::string& text) const = 0;

    // ---- the store ----
    virtual void ShowNotEnoughRezAndGoToShop(const std::string& textKey) = 0;
    virtual void ShowLootBoxReward(const Data::LootBox::LootBoxDropData& drop, Data::LootBoxRarity rarity) = 0;
    virtual void QueueLinkReminder() = 0;  // in its ordinary form, in turn

    virtual void ShowInTurn(std::function<void()> what) = 0;  // that the player does not wait for
};
