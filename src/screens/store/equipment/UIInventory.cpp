/*
 * Runs the inventory screen: one card per configured item, split into two categories, beside the
 * loadout slots and an info panel. Cards are found by item ID and refilled in place, and returned
 * ones wait in a pool for reuse. A tap reaches OnItemToggle, which moves the selection and fills
 * the info panel; a card's buttons raise events that become server requests here, and their
 * replies redraw the card, the slot and the panel. _currentList points at the cards of the open
 * category and must be set before captions or the empty state are updated.
 */
#include "screens/store/equipment/UIInventory.h"

#include "backend/request/EquipmentRequests.h"
#include "backend/user/FailurePopup.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "presentation/widgets/UIAutoScrollRect.h"
#include "presentation/widgets/UIToggleGroup.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/equipment/UIEquipmentInfo.h"
#include "screens/store/equipment/UILoadout.h"
#include "screens/store/shop/Checkout.h"
#include "tutorial/TutorialManager.h"

RECORD(EquipmentSectionVisual, void, Category, EquipmentPanel, ImageTitle, Button, Notification, TutorialHighlight,
       TextSubtitle)
COMPONENT(UIInventory, UIWindow, (ButtonInventory, OptionalReference), (NotificationEquipments, OptionalReference),
          NotificationStat, NotificationPowerup, SectionVisuals, PersonLabel, QuantityText, AnimationSectionTitle,
          TorvekContainer, LunsaContainer, AutoScrollTorvek, AutoScrollLunsa, ItemsToggleGroup, EquipmentTemplate,
          EquipmentInfoContainer, EquipmentInfoTemplate, LoadoutPanel, EmptyInventoryPanel, UpgradeBurst, SortingButton,
          SortDirectionButton, SortTypeText, SortOrderInfo, DefaultSortOrder, DefaultLockSortOrder,
          TryShowStatEquipment, TryShowPowerupEquipment, SwapSortType, SortInventory, CleanAll)

using SlotType = UIEquipmentItem::SlotType;

void UIInventory::OnWake() {
    // A criterion missing from the list falls back to the first entry.
    auto indexOf = [this](SortBy criterion) {
        auto found = std::ranges::find(SortOrderInfo, criterion, &SortConfig::PrimaryCriteria);
        return found == SortOrderInfo.end() ? 0 : size_t(found - SortOrderInfo.begin());
    };
    _sortConfigIndex = indexOf(DefaultSortOrder);
    _sortLockConfigIndex = indexOf(DefaultLockSortOrder);
    _equipmentInfo = Clone(EquipmentInfoTemplate, EquipmentInfoContainer);
}

void UIInventory::OnShow() {
    EquipmentManager& manager = *EquipmentManager::Instance();
    manager.UpdateEquipment();
    // The slots have to exist before Populate puts the worn items into them.
    LoadoutPanel->Initialize(EquipmentTemplate);
    Populate();
    // This picks the category by which cards exist, so it follows Populate. It also sets
    // _currentList, which the empty state, the captions and the category's seen marks need.
    InitializeCategories();
    // Listening starts after the opening selection has been made; OnHide removes all three
    // subscriptions, so reopening the screen doesn't double them.
    ItemsToggleGroup->OnToggleChange.Add(this, &UIInventory::OnItemToggle);
    manager.OnEquipmentChanged.Add(this, &UIInventory::UpdateEquipment);
    // The settings open over this screen.
    TranslationSystem::Instance().OnLanguageChanged.Add(this, &UIInventory::UpdateEquipment);

    const bool isEmpty = UpdateEmptyState();
    TorvekContainer->SetActive(!isEmpty);
    LunsaContainer->SetActive(!isEmpty);
    SortInventory();
    UpdateCaptions();
    LoadoutPanel->ShowCategory(_currentCategory);
    AnimationSectionTitle->Play();
    TutorialManager::Instance()->StartOn(this, TutorialManager::Section::EquipmentUpgrade);
}

void UIInventory::OnHide() {
    ItemsToggleGroup->OnToggleChange.RemoveAll(this);
    // The manager may already be gone when the screen closes, hence the check that OnShow doesn't
    // make.
    if (EquipmentManager* manager = EquipmentManager::Instance()) manager->OnEquipmentChanged.RemoveAll(this);
    TranslationSystem::Instance().OnLanguageChanged.RemoveAll(this);
    // Upgrades on the open page count as seen when the player leaves, not when the page appears,
    // so their marks last through the visit.
    SetCategoryUpgradesSeen();
}

void UIInventory::Back() { UIController::Instance()->LevelsMenu->ScrollToFirstLootBoxLevel(); }

void UIInventory::OnFrame() {
    if (ButtonInventory) ButtonInventory->OverrideIsPressedDown = IsVisible();
    // The notifications are refreshed at intervals of more than one second, not on each frame.
    if (Time::RealNow() - _lastUpdateNotificationTime <= 1) return;
    _lastUpdateNotificationTime = Time::RealNow();
    UpdateNotifications();
}

void UIInventory::UpdateNotifications() {
    const EquipmentManager* manager = EquipmentManager::Instance();
    if (!manager || !manager->IsInitialized()) return;
    const bool knowsItems = TutorialBase::IsDone(Data::Tutorial::TutorialSection::Game2);
    // New items count only after the Game2 lesson is done. An upgrade that is ready counts only
    // while the category still has an unseen one, so looking at the page quiets it.
    auto hasNews = [&](StatCategory category, bool hasUnseenUpgrade) {
        if (knowsItems && manager->HasNewEquipment(category)) return true;
        return hasUnseenUpgrade && manager->GetReadyToUpgradeEquipment(category);
    };
    const bool forBall = hasNews(StatCategory::Stat, manager->HasUnseenStatUpgrade());
    const bool forRider = hasNews(StatCategory::Powerup, manager->HasUnseenPowerupUpgrade());
    NotificationStat->SetActive(forBall);
    NotificationPowerup->SetActive(forRider);
    if (NotificationEquipments) NotificationEquipments->SetActive(forBall || forRider);
}

// ---- cards ----

void UIInventory::Populate() {
    const EquipmentManager& manager = *EquipmentManager::Instance();
    // The walk goes over the configuration, not over what is owned. Items the player lacks get a
    // temporary Equipment built from their definition, which gives the locked card something to
    // draw.
    for (const auto& [id, definition] : EquipmentManager::Config().EquipmentData) {
        if (!definition) continue;
        const Item owned = manager.GetEquipmentByID(id);
        AddItemToInventoryUI(owned ? owned : std::make_shared<Equipment>(definition));
    }
    // Both slots are set each time, including to empty, so an item taken off elsewhere doesn't
    // linger.
    for (StatCategory category : {StatCategory::Stat, StatCategory::Powerup}) {
        if (const Item worn = manager.GetEquipped(category))
            LoadoutPanel->Equip(worn);
        else
            LoadoutPanel->Unequip(category);
    }
    _equipmentInfo->UpdateContent();  // a chest may have brought copies
}

// A language change comes here too: the cards hold finished text, so they must be filled again to
// be translated.
void UIInventory::UpdateEquipment() {
    Populate();
    SortInventory();
    UpdateEmptyState();
    UpdateCaptions();
}

// Refills the item's card or takes one if there is none, so calling it twice makes no duplicate.
// Ownership is looked up afresh, which is how a locked card turns into a normal one once its item
// has been gained.
UIEquipmentItem* UIInventory::AddItemToInventoryUI(const Item& equipment) {
    UIEquipmentItem* card = GetEquipmentItem(*equipment);
    if (!card) card = TakeCard(equipment->Category());
    const bool isOwned = EquipmentManager::Instance()->GetEquipmentByID(equipment->Id()) != nullptr;
    card->SetEquipmentData(equipment, isOwned ? SlotType::Inventory : SlotType::Locked);
    card->Node().SetName(equipment->TextureName());
    return card;
}

UIEquipmentItem* UIInventory::TakeCard(StatCategory category) {
    SceneObject* container = category == StatCategory::Powerup ? LunsaContainer : TorvekContainer;
    // Cloning happens only when the pool is empty, so there is a card to take on the next line
    // either way.
    if (_spareCards.empty()) _spareCards.push_back(Clone(EquipmentTemplate, container));
    UIEquipmentItem* card = _spareCards.back();
    _spareCards.pop_back();

    // A spare card may come from the other category's container, so it is moved.
    card->Node().SetParent(container, Placement::KeepLocal);
    card->Node().SetActive(true);
    // These subscriptions are undone in ReturnCard. Without that, a reused card would send each
    // request twice.
    card->OnEquip.Add(this, &UIInventory::EquipItem);
    card->OnUnequip.Add(this, &UIInventory::UnequipItem);
    card->OnUpgrade.Add(this, &UIInventory::UpgradeItem);
    ItemsToggleGroup->AddToggle(card);
    CardsOf(category).push_back(card);
    return card;
}

void UIInventory::ReturnCard(UIEquipmentItem& card) {
    for (UIEquipmentItem::Event* event : {&card.OnEquip, &card.OnUnequip, &card.OnUpgrade}) event->RemoveAll(this);
    // The selection is cleared before the card goes into the pool, otherwise _selectedItem would
    // point at a card that may soon show another item.
    if (_selectedItem == &card) {
        ItemsToggleGroup->OnToggleEvent(nullptr);
        _selectedItem = nullptr;
    }
    ItemsToggleGroup->RemoveToggle(&card);
    // The list is chosen by the card's category, so this must happen before the card is filled
    // with anything else.
    std::erase(CardsOf(card.Category), Ref(&card));
    card.Node().SetActive(false);
    _spareCards.push_back(&card);
}

void UIInventory::RemoveItemFromInventoryUI(const Equipment& equipment) {
    if (UIEquipmentItem* card = GetEquipmentItem(equipment)) ReturnCard(*card);
}

void UIInventory::CleanAll() {
    CleanInventory(_statEquipment);
    CleanInventory(_powerupEquipment);
}

// ReturnCard removes the card from this same list, which is what ends the loop. Taking cards from
// the back avoids walking a list that shrinks meanwhile.
void UIInventory::CleanInventory(Cards& cards) {
    while (!cards.empty()) ReturnCard(*cards.back());
}

UIInventory::Cards& UIInventory::CardsOf(StatCategory category) {
    return category == StatCategory::Powerup ? _powerupEquipment : _statEquipment;
}

// The list is chosen by the ID, while TakeCard chooses by category. The two must agree, or an
// existing card would not be found and a second one would be made.
UIEquipmentItem* UIInventory::FindCard(int equipmentID) const {
    const Cards& cards = EquipmentManager::IsTorvekEquipment(equipmentID) ? _statEquipment : _powerupEquipment;
    return Find(cards, [=](const Ref<UIEquipmentItem>& card) { return card->Holds(equipmentID); });
}

UIEquipmentItem* UIInventory::GetEquipmentItem(const Equipment& equipment) const { return FindCard(equipment.Id()); }

void UIInventory::ScrollToEquipmentItem(UIEquipmentItem* card) {
    if (card) (card->Category == StatCategory::Powerup ? AutoScrollLunsa : AutoScrollTorvek)->ScrollTo(&card->Node());
}

// Looks at the open category's cards, but anything worn in the loadout is enough to keep the
// panels up.
bool UIInventory::UpdateEmptyState() {
    const bool isEmpty = _currentList->empty() && !LoadoutPanel->GetFirstEquipped();
    EmptyInventoryPanel->SetActive(isEmpty);
    _equipmentInfo->Node().SetActive(!isEmpty);
    LoadoutPanel->Node().SetActive(!isEmpty);
    return isEmpty;
}

// ---- their order ----

void UIInventory::SwapSortType() {
    // Wraps around: with 3 entries, index 2 is followed by 0. The list must not be empty.
    _sortConfigIndex = (_sortConfigIndex + 1) % SortOrderInfo.size();
    UpdateCaptions();
    SortInventory();
}

void UIInventory::SortInventory() {
    SortCards(_statEquipment);
    SortCards(_powerupEquipment);
}

// Owned items as the player has chosen; behind them the others, always in the same order.
void UIInventory::SortCards(Cards cards) const {
    const bool isAscending = SortDirectionButton->IsToggled();
    // The cards arrive as a copy, so sorting leaves the member lists in the order they were filled
    // and changes only the places on screen.
    std::ranges::stable_sort(cards, [&](const Ref<UIEquipmentItem>& a, const Ref<UIEquipmentItem>& b) {
        // If just one of the two is locked, the owned one goes first in either direction.
        if (a->IsLocked() != b->IsLocked()) return b->IsLocked();
        const SortConfig& config = SortOrderInfo[a->IsLocked() ? _sortLockConfigIndex : _sortConfigIndex];
        const std::weak_ordering order = config.Compare(*a->EquipmentData, *b->EquipmentData);
        // Descending order asks for "greater" instead of reversing the result, so equal items keep
        // their relative order both ways, as the stable sort promises.
        return isAscending || a->IsLocked() ? order < 0 : order > 0;
    });
    for (size_t i = 0; i < cards.size(); ++i) cards[i]->Node().SetSiblingIndex(int(i));
}

// ---- categories ----

void UIInventory::InitializeCategories() {
    // When the screen opens again, the category shown last stays, as long as it has cards.
    if (_currentList && !_currentList->empty()) return;
    if (_statEquipment.empty() && !_powerupEquipment.empty())
        ShowPowerupEquipment();
    else
        ShowStatEquipment();
}

void UIInventory::TryShowCategory(StatCategory category) {
    if (category != _currentCategory) ShowCategory(category);
}

void UIInventory::ShowCategory(StatCategory category) {
    // This walks the list being left, so it must run before _currentList changes.
    SetCategoryUpgradesSeen();
    _currentCategory = category;
    _currentList = &CardsOf(category);
    SwapCategory();
    UpdateCaptions();
    AnimationSectionTitle->Play();
}

void UIInventory::SwapCategory() {
    if (_selectedItem) {
        ItemsToggleGroup->OnToggleEvent(nullptr);
        // The group's null event is ignored by OnItemToggle, so the selection has to be cleared by
        // hand. If it stayed set, SelectDefaultEquipment below would return without choosing
        // anything.
        _selectedItem = nullptr;
        _equipmentInfo->SetEquipmentData(nullptr);
    }
    _equipmentInfo->TrySetImageContainer(_currentCategory);
    LoadoutPanel->ShowCategory(_currentCategory);
    // Only the worn item is picked here. With an empty slot nothing is selected and the info panel
    // stays without an item.
    SelectDefaultEquipment(false);

    for (const EquipmentSectionVisual& section : SectionVisuals) {
        const bool isShown = section.Category == _currentCategory;
        section.EquipmentPanel->SetVisible(isShown);
        section.Button->OverrideIsPressedDown = isShown;
        section.ImageTitle->SetActive(isShown);
    }
}

void UIInventory::UpdateCaptions() {
    for (const EquipmentSectionVisual& section : SectionVisuals)
        if (section.Category == _currentCategory) PersonLabel->SetText(Meta::Translate(section.TextSubtitle));
    // Locked cards count towards the total but not towards the owned: 12 cards with 7 locked read
    // 5/12.
    const auto owned = std::ranges::count_if(*_currentList, [](const auto& card) { return !card->IsLocked(); });
    QuantityText->SetText(fmt::format("{}/<size=70%>{}", owned, _currentList->size()));
    SortTypeText->SetText(Meta::Translate(SortOrderInfo.at(_sortConfigIndex).TitleTranslationID));
}

void UIInventory::SetCategoryUpgradesSeen() {
    // The first category to be shown has no predecessor, so there is no list yet.
    if (!_currentList) return;
    for (const Ref<UIEquipmentItem>& card : *_currentList)
        if (card->CanUpgrade()) EquipmentManager::Instance()->SetUpgradeSeen(*card->EquipmentData);
}

// ---- the selection ----

void UIInventory::SelectDefaultEquipment(bool selectFirstIfNoneEquipped) {
    // An existing selection wins; callers that want a new default clear _selectedItem first.
    if (_currentList->empty() || _selectedItem) return;
    const UIEquipmentItem* slot = LoadoutPanel->GetSlotContents(_currentCategory);
    UIEquipmentItem* card = slot && slot->EquipmentData ? GetEquipmentItem(*slot->EquipmentData) : nullptr;
    // "First" follows the order in which the cards were added, not the sorted order on screen.
    if (!card && selectFirstIfNoneEquipped) {
        // The first that has buttons, if any has.
        card = Find(*_currentList, [](const auto& listed) { return !listed->IsLocked(); });
        if (!card) card = _currentList->front();
    }
    if (card) Select(*card);
}

void UIInventory::Select(UIEquipmentItem& card) {
    card.SetActiveToggle();
    // Once the group is listened to, the toggle above may already have reported this card; the
    // comparison avoids handling it twice.
    if (_selectedItem != &card) OnItemToggle(&card);  // the group is not listened to while the screen opens
}

void UIInventory::OnItemToggle(UIToggle* toggle) {
    auto* card = dynamic_cast<UIEquipmentItem*>(toggle);
    // Toggles that are not equipment cards, and the null event, end here. Selection also does
    // nothing until both categories have cards.
    if (!card || _statEquipment.empty() || _powerupEquipment.empty()) return;
    _selectedItem = card;
    if (card->UIType == SlotType::Loadout) return FollowLoadoutSlot(*card);
    // A locked card can become the selection, but the info panel keeps its previous content.
    if (card->UIType != SlotType::Inventory) return;
    _equipmentInfo->SetEquipmentData(card->EquipmentData);
    if (!card->EquipmentData->Seen()) MarkSeen(*card);
}

// A slot hands the selection on to the card of what it holds.
void UIInventory::FollowLoadoutSlot(const UIEquipmentItem& slot) {
    // Opening the other category clears the selection and may already choose the worn item's card,
    // in which case Select has little left to do.
    TryShowCategory(slot.Category);
    UIEquipmentItem* card = slot.EquipmentData ? GetEquipmentItem(*slot.EquipmentData) : nullptr;
    if (!card) return;
    Select(*card);
    ScrollToEquipmentItem(card);
}

void UIInventory::MarkSeen(UIEquipmentItem& card) {
    auto redraw = [this, item = card.EquipmentData] {
        // The reply can arrive after the screen has closed, and then there is nothing to redraw.
        // Otherwise refilling the card brings its marks up to date.
        if (Content()->IsActive()) AddItemToInventoryUI(item);
    };
    EquipmentManager::Instance()->SetEquipmentSeen(card.EquipmentData, {this, redraw});
}

// Lessons speak of an item that he has. An empty slot and a page without any lead back to one.
void UIInventory::SelectOwnItem() {
    // An owned card that is already selected is kept; a loadout slot or a locked card is dropped
    // so that a default can be chosen below.
    if (_selectedItem && _selectedItem->UIType == SlotType::Inventory) return;
    _selectedItem = nullptr;
    InitializeCategories();
    const std::vector<Item>& owned = EquipmentManager::Instance()->AllEquipment;
    // If the player owns nothing in the open category, the page switches to that of the first item
    // owned. With no items at all it stays, and a locked card may be selected.
    if (!owned.empty() && !std::ranges::count(owned, _currentCategory, &Equipment::Category))
        ShowCategory(owned.front()->Category());
    SelectDefaultEquipment(true);
}

SceneObject* UIInventory::TutorialHighlightEquip() {
    SelectOwnItem();
    ScrollToEquipmentItem(_selectedItem);  // sorted or scrolled away, it would take the arrow along
    return _selectedItem ? _selectedItem->EquipTutorialHighlight.Get() : nullptr;
}

SceneObject* UIInventory::TutorialHighlightInfo() {
    SelectOwnItem();
    return _equipmentInfo->TutorialHighlightInfo;
}

SceneObject* UIInventory::TutorialHighlightTab(StatCategory category) const {
    // The open tab needs no arrow. For any other, SectionVisuals must have an entry, since the
    // search result is used directly.
    if (category == _currentCategory) return nullptr;
    return std::ranges::find(SectionVisuals, category, &EquipmentSectionVisual::Category)->TutorialHighlight;
}

// ---- wearing ----

void UIInventory::EquipItem(UIEquipmentItem* card) {
    // Equipping and unequipping share this flag, so one request at a time is under way. The
    // success and failure callbacks both clear it.
    if (_isEquipping) return;
    const Item item = card->EquipmentData;
    auto onSuccess = [this, item](const EquipmentManager::EquippedStateResponse& response) {
        // The ID is 0 when the server took nothing off.
        OnEquipped(item, response.Unequipped ? response.Unequipped->EquipmentID : 0);
    };
    auto onFailure = [this](const Failure& failure) { OnEquipFailure(failure); };
    _isEquipping = true;
    // The flag is set before the call so that a callback arriving during it can clear it. A false
    // result means that no reply will release the flag, so it is released here.
    if (!EquipmentManager::Instance()->Equip(item, {this, onSuccess}, {this, onFailure})) _isEquipping = false;
}

void UIInventory::OnEquipped(const Item& item, int unequippedID) {
    _isEquipping = false;
    // The old item leaves before the new one goes in. Both usually share a slot, and the other
    // order would empty the slot just filled.
    if (const Item takenOff = EquipmentManager::Instance()->GetEquipmentByID(unequippedID)) {
        LoadoutPanel->Unequip(takenOff->Category());
        AddItemToInventoryUI(takenOff);
    }
    if (UIEquipmentItem* slot = LoadoutPanel->Equip(item)) slot->PulseScaleAnimation->Play();
    AddItemToInventoryUI(item)->PulseScaleAnimation->Play();
}

void UIInventory::UnequipItem(UIEquipmentItem* card) {
    const Item item = card->EquipmentData;
    if (!item || _isEquipping) return;
    auto onSuccess = [this, item] { OnUnequipped(item); };
    auto onFailure = [this](const Failure& failure) { OnEquipFailure(failure); };
    _isEquipping = true;
    if (!EquipmentManager::Instance()->Unequip(item, {this, onSuccess}, {this, onFailure})) _isEquipping = false;
}

void UIInventory::OnUnequipped(const Item& item) {
    _isEquipping = false;
    LoadoutPanel->Unequip(item->Category());
    AddItemToInventoryUI(item)->PulseScaleAnimation->Play();
    // The info panel draws from the same item and doesn't follow its changes by itself.
    _equipmentInfo->UpdateContent();
}

void UIInventory::OnEquipFailure(const Failure& failure) {
    _isEquipping = false;
    PopupTryRepair(failure, FailureRepairType::UserServerData);
}

// ---- upgrading ----

void UIInventory::UpgradeItem(UIEquipmentItem* card) {
    if (_isUpgrading) return;
    const Item item = card->EquipmentData;
    // The item is captured, not the card: by the time the server answers, the card may have been
    // returned and reused.
    auto onSuccess = [this, item] {
        EndUpgrade();
        OnUpgraded(item);
    };
    auto onFailure = [this](const Failure& failure) {
        EndUpgrade();
        Checkout::ShowFailure(failure);
    };
    _isUpgrading = true;
    if (!EquipmentManager::Instance()->UpgradeEquipment(item, {this, onSuccess}, {this, onFailure}))
        _isUpgrading = false;
    // The flag is checked again because a callback may already have run inside the call.
    // EndUpgrade would then have hidden the waiting screen, and showing it now would leave it up
    // with nothing to close it.
    if (_isUpgrading) UIController::Instance()->UIWaitForServer->Show();
}

void UIInventory::EndUpgrade() {
    _isUpgrading = false;
    UIController::Instance()->UIWaitForServer->Hide();
}

void UIInventory::OnUpgraded(const Item& item) {
    UIEquipmentItem* card = AddItemToInventoryUI(item);
    UIEquipmentItem* slot = LoadoutPanel->GetSlotContents(item->Category());
    // The slot is a card of its own with its own stored costs, so it has to be refilled separately
    // when it holds the upgraded item.
    if (slot && slot->Holds(item->Id())) slot->SetEquipmentData(item, SlotType::Loadout);
    _equipmentInfo->UpdateContent();
    // A new level can change the item's place in the chosen order, so sorting comes before
    // scrolling.
    SortCards(*_currentList);

    ScrollToEquipmentItem(card);  // it may have a new place
    card->PulseScaleAnimation->Play();
    _equipmentInfo->StatPanelPulseScaleAnimation->Play();
    // The burst is switched off, moved and switched on again, so a second upgrade in quick
    // succession starts it anew at the right card.
    UpgradeBurst->SetActive(false);
    UpgradeBurst->SetPosition(card->Node().Position());
    UpgradeBurst->SetActive(true);
}
