#include "screens/store/shop/Checkout.h"

#include "backend/user/Currencies.h"
#include "backend/user/FailurePopup.h"
#include "metagame/Meta.h"
#include "metagame/MetaUi.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/store/shop/UIShop.h"

namespace Checkout {

std::string Price::Text() const {
    if (Ruvizaz > 0) return FontSprites::Amount(FontSprites::Ruvizaz, Ruvizaz);
    return Rez > 0 ? FontSprites::Amount(FontSprites::Rez, Rez) : "";
}

bool CanAfford(const Price& price) {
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

void Confirm(const Price& price, DialogAction onConfirm, DialogAction onCancel) {
    PopupConfirmation& question = *UIPopupContainer::Instance()->PopupConfirmation;
    question.ShowRuvizazCurrency = price.Ruvizaz > 0;
    question.ShowRezCurrency = price.Ruvizaz <= 0 && price.Rez > 0;
    const std::string text = TranslationSystem::Instance().FormatString("UIShop_BuyConfirmation", {price.Text()});
    question.Show(text, std::move(onConfirm), std::move(onCancel));
}

void ShowOfferGone() { Meta::ShowMessage("UIShop_OfferGone"); }

void ShowFailure(const Failure& failure) {
    PopupTryRepair(failure, FailureRepairType::UserServerData);
    // That one is repaired in silence, but he is waiting for his goods.
    if (failure.Code == FailureCodes::BackendSdk_Error) Popup(failure);
}

}  // namespace Checkout
