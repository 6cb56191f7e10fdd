/*
 * Draws one equipment card and passes its button presses on to whoever listens. SetEquipmentData
 * stores the item and the slot type, works out the upgrade costs, then redraws; later redraws
 * reuse those costs, so a card whose item has gained a level or copies must be filled again.
 * UpdateVisuals handles what depends on the selection, while UpdateMarks also runs each frame for
 * what depends on the wallet. Equipping and upgrading don't happen here: the card raises an event
 * with itself as the argument, then redraws.
 */
#include "screens/store/equipment/UIEquipmentItem.h"

#include "backend/user/Currencies.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "presentation/animation/AnimationUnit.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/store/rewards/UIRewardedItemEquipment.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/shop/Checkout.h"

ENUMERATION(UIEquipmentItem::SlotType, Inventory, Loadout, Info, Locked, Shop, Chest, ShopPack)
RECORD(UIEquipmentItem::CategorySpecificUI, void, ContainerShape, EmptyRarityIcon, Background, BackgroundLocked)
COMPONENT(UIEquipmentItem, UIToggle, ShapeBackground, SelectedImage, RarityImage, OutlineImage, CategoryUI,
          EquipmentAtlas, EquipmentObject, EquipmentImage, StatImages, DisableWhenEmpty, NewItemIcon, EquippedCheckmark,
          StatPanel, UpgradeablePanel, MaxLevelPanel, QuantitySlider, QuantityText, LevelText, ProgressFilling,
          RegularFillingColor, UpgradeableFillingColor, RegularLevelMaterial, UpgradeableLevelMaterial, Lock, LockPanel,
          LockedText, LockedImageMaterial, LockedImageColor, EquipButton, UnequipButton, UpgradeButtonPanel,
          UpgradeButton, RuvizazToUpgrade, TutorialHighlight, EquipTutorialHighlight, UpgradeTutorialHighlight,
          FadeGroup, ColoredObjects, AnimationReadyToUpgrade, PulseScaleAnimation, Equip, Unequip, Upgrade,
          PlayToggleSound)

namespace {

bool HasEverEquipped() {
    return PlayerStatsManager::Instance()->GetStatProgress(Data::Statistic::Stat::ItemEquipped) > 0;
}

void ShowWithLevel(const Equipment& item, UIRewardedItemsSpawner& tiles) {
    tiles.AddEquipment(item.Id(), 1, UIEquipmentItem::SlotType::Shop)->LabelValue->SetText("");
}

std::string RuvizazPrice(int amount) { return FontSprites::Amount(FontSprites::Ruvizaz, amount); }

}  // namespace

// An empty socket matches no ID, not even 0.
bool UIEquipmentItem::Holds(int equipmentID) const { return EquipmentData && EquipmentData->Id() == equipmentID; }
bool UIEquipmentItem::CanUpgrade() const { return EquipmentManager::Instance()->CanUpgradeEquipment(EquipmentData); }

bool UIEquipmentItem::IsOneOf(std::initializer_list<SlotType> types) const {
    return std::ranges::find(types, UIType) != types.end();
}

// With a cost of 4, 4 copies are enough and 3 are not. _canLevelUp is false for locked, empty and
// fully levelled cards, so none of these passes, however many copies there are.
bool UIEquipmentItem::HasCopiesToUpgrade() const {
    return _canLevelUp && EquipmentData && EquipmentData->Quantity() >= _upgradeDuplicateCost;
}

// The prefix must keep this spelling to match the atlas: "Helmet" is looked up as
// "Equipement_Helmet".
std::shared_ptr<Sprite> UIEquipmentItem::FindPicture(const SpriteAtlas& atlas, const std::string& textureName) {
    return atlas.Find("Equipement_" + textureName);
}

// ---- filling it ----

void UIEquipmentItem::SetEquipmentData(Item equipment, SlotType type) {
    using enum SlotType;
    // The item and type go in first, because IsOneOf, IsLocked and the drawing below all read
    // them.
    EquipmentData = std::move(equipment);
    UIType = type;
    Toggle()->Interactable = IsOneOf({Inventory, Loadout, ShopPack});
    // A locked card still receives the pointer although its toggle is off; Info, Shop and Chest
    // cards do neither.
    FadeGroup->Interactable = FadeGroup->ReceivesPointer = !IsOneOf({Info, Shop, Chest});

    if (EquipmentData)
        ShowItem(*EquipmentData);
    else
        ShowEmptySocket();
    RarityImage->Node().SetActive(!IsLocked());
    EquipmentObject->SetActive(EquipmentData != nullptr);
    // UpdateMarks acts on the animation only when its playing state is wrong. Stopping it here
    // lets it start afresh for the new item instead of running on from the previous one.
    AnimationReadyToUpgrade->Stop();
    UpdateVisuals();
    UpdateMarks();
}

// The event for the old item goes out while the card still holds it, so a listener can read that
// item from the card. Filling the slot first would report the new one.
void UIEquipmentItem::EquipInSlot(Item toEquip) {
    if (EquipmentData) Unequip();
    SetEquipmentData(std::move(toEquip), SlotType::Loadout);
}

void UIEquipmentItem::ShowItem(const Equipment& item) {
    const EquipmentManager& manager = *EquipmentManager::Instance();
    Category = item.Category();
    // Locked items get no next level, whatever their own level says. This flag then steers the
    // costs, the copies and the choice of panel.
    _canLevelUp = !IsLocked() && item.Level() < float(item.MaxLevel());
    _upgradeDuplicateCost = manager.EquipmentUpgradeDuplicateCost(item);
    // The ruvizaz cost is looked up only when a next level exists; otherwise it stays 0, and
    // _canLevelUp keeps that from looking like a free upgrade.
    _upgradeRuvizazCost = _canLevelUp ? manager.EquipmentUpgradeRuvizazCost(item) : 0;
    if (_canLevelUp) ShowCopies(item);

    const int unlockLevel = EquipmentManager::TierLevelUnlock(item.Tier());
    const TranslationSystem& texts = TranslationSystem::Instance();
    // An unlock level of 0 or below means no level is demanded, so the text is left blank.
    LockedText->SetText(unlockLevel > 0 ? texts.FormatString("UIEquipment_UnlockLevel", {unlockLevel}) : "");

    // A dimmed slot stays dimmed.
    const float alpha = UIType == SlotType::Loadout ? EquipmentImage->Alpha() : 1;
    EquipmentImage->SetSprite(FindPicture(*EquipmentAtlas, item.TextureName()));
    EquipmentImage->SetColor(IsLocked() ? LockedImageColor : White.WithAlpha(alpha));
    // Cards are filled again for other items, so the locked material has to be taken off as well
    // as put on.
    EquipmentImage->Material = IsLocked() ? LockedImageMaterial : nullptr;

    RarityImage->SetSprite(manager.GetRarityEquipmentSprite(item));
    SelectedImage->SetSprite(manager.GetRaritySelectedSprite(item));
    OutlineImage->SetSprite(manager.GetRarityOutlineSprite(item));
    ShapeBackground->SetSprite(CategoryUI.at(size_t(Category)).ContainerShape);
}

void UIEquipmentItem::ShowCopies(const Equipment& item) {
    LevelText->SetText(FormatNumber(item.Level()));
    QuantityText->SetText(fmt::format("{}<size=80%>/{}", item.Quantity(), _upgradeDuplicateCost));
    // 3 copies at a cost of 4 give 0.75, and 5 give 1.25. The lower bound of 1 prevents a division
    // by zero when the cost is 0.
    QuantitySlider->SetValue(float(item.Quantity()) / float(std::max(1, _upgradeDuplicateCost)));
    QuantitySlider->Node().SetActive(true);
}

// Category is not touched, so an emptied slot shows the icon for the kind of item it held last, or
// for its preset category.
void UIEquipmentItem::ShowEmptySocket() {
    _canLevelUp = false;
    RarityImage->SetSprite(CategoryUI.at(size_t(Category)).EmptyRarityIcon);
    LevelText->SetText("");
    QuantityText->SetText("");
    RuvizazToUpgrade->SetText("");
}

// ---- its look ----

void UIEquipmentItem::UpdateVisuals() {
    UIToggle::UpdateVisuals();
    const bool isSelected = IsToggled();
    UpdateSocket(isSelected);
    UpdateButtons(isSelected);
    UpdateStatImages();
    UpdateStatArea(isSelected);
}

void UIEquipmentItem::UpdateSocket(bool isSelected) {
    using enum SlotType;
    const bool isListed = IsOneOf({Inventory, Chest});
    const bool isFramed = isSelected && isListed;
    SelectedImage->Node().SetActive(isFramed);
    // A selected inventory or chest card swaps this shape and the category background for the
    // selection frame. Loadout slots are not framed, so they keep their shape while selected.
    ShapeBackground->Node().SetActive(EquipmentData && !IsOneOf({Info, Locked}) && !isFramed);
    // The card carries backgrounds for several categories. Going through them all turns off the
    // one left from an earlier item of another category.
    for (size_t i = 0; i < CategoryUI.size(); ++i) {
        const bool isOwnCategory = StatCategory(i) == Category;
        CategoryUI[i].Background->SetActive(isOwnCategory && isListed && !isFramed);
        CategoryUI[i].BackgroundLocked->SetActive(isOwnCategory && IsLocked());
    }
    LockPanel->SetActive(IsLocked());
    // The lock goes away once the player reaches the tier's level: with an unlock level of 5 it
    // shows at level 4 but not at 5. The panel stays for as long as the item is not owned.
    Lock->SetActive(IsLocked() && EquipmentData &&
                    EquipmentManager::TierLevelUnlock(EquipmentData->Tier()) > Meta::Player().Level);
}

void UIEquipmentItem::UpdateButtons(bool isSelected) {
    // This includes the null check that the Equipped() calls below rely on.
    const bool hasButtons = isSelected && EquipmentData && UIType == SlotType::Inventory;
    // Missing copies hide the upgrade button, while missing ruvizaz leaves it visible and
    // UpdateMarks makes it unresponsive.
    const bool offersUpgrade = hasButtons && HasCopiesToUpgrade();
    EquipButton->SetActive(hasButtons && !EquipmentData->Equipped());
    UnequipButton->SetActive(hasButtons && EquipmentData->Equipped());
    UpgradeButtonPanel->SetActive(offersUpgrade);
    if (offersUpgrade)
        RuvizazToUpgrade->SetText(Meta::Translate("UIEquipment_Upgrade") + "\n" + RuvizazPrice(_upgradeRuvizazCost));
}

void UIEquipmentItem::UpdateStatImages() {
    const bool showsStats = EquipmentData && !IsLocked();
    size_t shown = 0;
    // Stats beyond the number of images are dropped: with 3 images, a fourth stat gets no symbol.
    // Images left over are hidden below.
    if (showsStats)
        for (const auto& [stat, value] : EquipmentData->Stats())
            if (shown < StatImages.size())
                StatImages[shown++]->SetSprite(EquipmentManager::Instance()->GetStatSprite(stat, false));
    for (size_t i = 0; i < StatImages.size(); ++i) StatImages[i]->Node().SetActive(i < shown);
    for (const Ref<SceneObject>& part : DisableWhenEmpty) part->SetActive(showsStats);
}

void UIEquipmentItem::UpdateStatArea(bool isSelected) {
    using enum SlotType;
    // Selecting turns the rule around: an inventory card gives up its stat area while its buttons
    // show, and a loadout slot keeps it.
    const bool isShown = isSelected ? UIType == Loadout : !IsOneOf({Info, Locked, ShopPack});
    StatPanel->SetActive(isShown);
    UpgradeablePanel->SetActive(isShown && _canLevelUp);
    MaxLevelPanel->SetActive(isShown && !_canLevelUp);
    if (!isShown || !_canLevelUp) return;

    const Color filling = HasCopiesToUpgrade() ? UpgradeableFillingColor : RegularFillingColor;
    // The fill's present alpha is carried over, so recolouring doesn't undo any dimming.
    ProgressFilling->SetColor(filling.WithAlpha(ProgressFilling->Alpha()));
    LevelText->SetStyle(HasCopiesToUpgrade() ? UpgradeableLevelMaterial : RegularLevelMaterial);
}

void UIEquipmentItem::OnFrame() { UpdateMarks(); }

// What follows the wallet and the player's record by itself.
void UIEquipmentItem::UpdateMarks() {
    const bool isOwnCard = EquipmentData && UIType == SlotType::Inventory;
    const bool isAffordable = isOwnCard && Currencies::Ruvizaz() >= _upgradeRuvizazCost;
    // A fully levelled item costs 0 and so counts as affordable; the copies check, which includes
    // _canLevelUp, rules it out.
    const bool canUpgradeNow = isAffordable && HasCopiesToUpgrade();
    // Until the player has equipped something for the first time, owned inventory cards carry this
    // mark even when they have been seen.
    const bool isNew = isOwnCard && (canUpgradeNow || !EquipmentData->Seen() || !HasEverEquipped());
    NewItemIcon->SetActive(isNew);
    EquippedCheckmark->SetActive(isOwnCard && EquipmentData->Equipped() && !isNew);
    UpgradeButton->Interactable = isAffordable;

    // This runs each frame, so it acts only on a change; calling Play again and again would
    // disturb a running animation.
    if (canUpgradeNow == AnimationReadyToUpgrade->IsPlaying()) return;
    if (canUpgradeNow)
        AnimationReadyToUpgrade->Play();
    else
        AnimationReadyToUpgrade->Stop();
}

// ---- its buttons ----

void UIEquipmentItem::Upgrade() { LaunchConfirm("UIEquipment_UpgradeConfirmation", OnUpgrade); }

// The price and goods callbacks hold the item itself, not the card, so they keep describing the
// same item if the card is refilled while the question is open.
void UIEquipmentItem::LaunchConfirm(std::string_view message, Event& action) {
    const EquipmentManager& manager = *EquipmentManager::Instance();
    const Checkout::Purchase upgrade{
        .Cost = [&manager,
                 item =
                     EquipmentData] { return Checkout::Price{.Ruvizaz = manager.EquipmentUpgradeRuvizazCost(*item)}; },
        .ShowGoods = [item = EquipmentData](UIRewardedItemsSpawner& tiles) { ShowWithLevel(*item, tiles); },
        .Question = message,
        .Parameters = {_upgradeDuplicateCost}};
    // The answer may come after the card is gone. The event is a member of the card, so the
    // reference to it may be used only after this check.
    Checkout::Confirm(upgrade, [card = Ref(this), &action] {
        if (card) card->InvokeEvent(action);
    });
}

void UIEquipmentItem::InvokeEvent(Event& action) {
    action(this);
    // Listeners may have changed the item or its equipped state, so the buttons are worked out
    // again afterwards.
    UpdateVisuals();
}

void UIEquipmentItem::PlayToggleSound() {
    // Toggling off stays silent, so moving the selection from one card to another doesn't sound
    // twice.
    if (IsToggled()) SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_Neutral);
}
