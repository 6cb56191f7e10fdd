#pragma once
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
    virtual bool IsMainMenuVisible() const { return false; }

    // ---- the message popup; texts are translated already ----
    virtual void ShowMessage(const std::string& text) {}
    virtual void ShowMessageWithRuvizaz(const std::string& text) {}  // and the counter of the wallet
    virtual bool IsMessageOpen(const std::string& text) const { return false; }

    // ---- the store ----
    virtual void ShowNotEnoughRezAndGoToShop(const std::string& textKey) {}
    virtual void ShowLootBoxReward(const Data::LootBox::LootBoxDropData& drop, Data::LootBoxRarity rarity) {}
    virtual void QueueLinkReminder() {}  // in its ordinary form, once what is open has closed
};
