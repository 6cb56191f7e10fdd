/*
 * Answers two requests about skins: wearing one that the player has unlocked, and unlocking one
 * for Rez. Both look the ID up in the content first and answer with a failure code at the first
 * check that fails. SkinEvents ties them to their event names and to the switch in the
 * configuration.
 */
#include "metagame/rules/PriceRules.h"
#include "services/backend/Drops.h"
#include "services/backend/Events.h"
#include "services/backend/ShopOffers.h"

namespace host {

namespace {

Answer Set(Player& me, const Given& given) {
    int id = given.Integer("skinID");
    if (!me.Content().FindSkin(id)) return FailureCodes::Skin_DoesNotExist;
    const auto* skin = me.Record.Skins.Inventory.Find(id);
    if (!skin) return FailureCodes::Skin_NotInInventory;
    if (!(*skin)->Unlocked) return FailureCodes::Skin_NotUnlocked;
    int& current = Rules::IsBallSkin(id) ? me.Record.Skins.TorvekCurrentSkin : me.Record.Skins.LunsaCurrentSkin;
    // Must come before the assignment, which makes the two equal. Choosing the skin already worn
    // brings no progress.
    if (current != id) me.Advance(Data::ObjectiveType::ChangeSkin);
    current = id;
    return {};
}

Answer Unlock(Player& me, const Given& given) {
    int id = given.Integer("skinID");
    const Data::SkinConfigData* definition = me.Content().FindSkin(id);
    if (!definition) return FailureCodes::Skin_DoesNotExist;
    if (me.Skin(id).Unlocked) return FailureCodes::Skin_AlreadyUnlocked;
    int price =
        Rules::SkinPrice(me.Config().Skins, definition->Rarity, me.Skin(id).Copies, id == OfferedSkin(me.Home()));
    // A shop-exclusive skin is refused only while it costs something; at a price of 0 it can be
    // unlocked here too.
    if (price > 0 && definition->Rarity == Data::SkinRarity::ShopExclusive)
        return FailureCodes::Skin_MustPurchaseFromShop;
    if (!me.PayRez(price)) return FailureCodes::Currency_NotEnoughRez;
    return Answer()
        .With("skin", GiveWholeSkin(me, id))
        .With("rezSpent", price)
        .With("rezBalance", me.Record.Currencies.Rez);
}

}  // namespace

const Feature SkinEvents = {[](const Data::GameConfiguration& config) { return config.Skins.IsActive; },
                            {
                                {"Skins_Set", FailureCodes::Skin_DoesNotExist, Set},
                                {"Skins_Unlock", FailureCodes::Skin_DoesNotExist, Unlock},
                            }};

}  // namespace host
