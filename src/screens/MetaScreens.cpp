/*
 * Lets the progression code show messages, rewards and reminders without knowing the screens. Each
 * call looks up the current controller or popup container and quietly does nothing if the one it
 * needs is missing. Messages are shown at once, while rewards and reminders are handed to the
 * popup container to come up in order.
 */
#include "metagame/MetaUi.h"
#include "screens/UIController.h"
#include "screens/UIPopupContainer.h"
#include "screens/store/chests/PopupOpenRewards.h"
#include "screens/main/settings/PopupLinkSettings.h"
#include "screens/store/shop/UIShop.h"

namespace {

// The screens as the managers of the progression see them. A scene that only tries something out may lack any.
class MetaScreens : public MetaUi {
public:
    bool IsMainMenuVisible() const override {
        const UIController* windows = UIController::Instance();
        return windows && windows->MainMenu && windows->MainMenu.Get()->IsVisible();
    }

    void ShowMessage(const std::string& text) override {
        if (Message()) Message()->Show(text);
    }

    void ShowMessageWithRuvizaz(const std::string& text) override {
        // Set before Show, so that the popup already has it when it opens.
        if (Message()) Message()->ShowRuvizazCurrency = true;
        ShowMessage(text);
    }

    bool IsMessageOpen(const std::string& text) const override {
        // The text is compared as well, since the same popup serves every message.
        return Message() && Message()->IsVisible() && Message()->LabelMessage->Text() == text;
    }

    void ShowNotEnoughRezAndGoToShop(const std::string& textKey) override {
        const UIController* windows = UIController::Instance();
        if (windows && windows->ShopMenu) windows->ShopMenu->ShowNotEnoughRezAndGoToShop(textKey);
    }

    void ShowLootBoxReward(const Data::LootBox::LootBoxDropData& drop, Data::LootBoxRarity rarity) override {
        UIPopupContainer* popups = UIPopupContainer::Instance();
        if (!popups || !popups->PopupOpenRewards) return;
        // The drop and the rarity are captured by value, so the call can outlive the caller's
        // references.
        popups->AddPopupToDisplayStack([=] { popups->PopupOpenRewards->ShowLootBoxReward(rarity, drop); });
    }

    void ShowInTurn(std::function<void()> what) override {
        // Without a container the function is dropped and never called.
        if (UIPopupContainer* popups = UIPopupContainer::Instance()) popups->ShowInTurn(std::move(what));
    }

    void QueueLinkReminder() override {
        UIPopupContainer* popups = UIPopupContainer::Instance();
        if (!popups || !popups->PopupLinkReminder) return;
        // This reference is declared with the class PopupLinkSettings, so it is that header which
        // makes the call possible.
        popups->ShowInTurn([popups] { popups->PopupLinkReminder->Show(false); }, popups->PopupLinkReminder.Get());
    }

private:
    static PopupMessage* Message() {
        const UIPopupContainer* popups = UIPopupContainer::Instance();
        // Null either without a container or in a scene that has no such popup.
        return popups ? popups->PopupMessage.Get() : nullptr;
    }
};

const bool isMetaUiOpen = MetaUi::Open<MetaScreens>();

}  // namespace
