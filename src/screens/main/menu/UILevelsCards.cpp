// The cards of the level screen, and the ways to them.
#include "metagame/Meta.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/widgets/CarouselScrollView.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItem.h"

using Data::Event::EventType;

// ---- making them -----------------------------------------------------------------------------------

void UILevels::CreateLevelItems(bool forceUpdate) {
    if (!IsVisible()) return;
    const LevelList& levels = LevelManager::Instance()->AllLevels();
    // Cards made plus levels passed over must cover the whole list. With 12 levels of which 2 were
    // passed over, 10 cards are enough and the pass is skipped.
    const bool isComplete = int(_levelItems.size()) >= int(levels.size()) - _nonPlayableLevelCount;
    if (isComplete && !forceUpdate) return;

    // Counted anew on each pass. Adding to the old count would make the check above call the row
    // complete too early.
    _nonPlayableLevelCount = 0;
    for (const std::shared_ptr<LevelData>& level : levels) {
        // A level outside 1 to MaxLevel gets no card but is still counted, or the row would never
        // seem complete.
        if (level->UnlockLevel < 1 || level->UnlockLevel > Meta::Config().Player.MaxLevel) {
            ++_nonPlayableLevelCount;
        } else if (!FindLevelItem([&](const UILevelsItem& card) { return card.LevelGUID == level->GUID; })) {
            _levelItems.emplace_back(&CreateItem())->Init(level);
        }
    }
    SortItems();
}

void UILevels::CreateEventItems() {
    if (!IsVisible() || Time::RealNow() < _lastTimeUpdatedEventItems + 1) return;
    _lastTimeUpdatedEventItems = Time::RealNow();

    for (const EventManager::Event& event : EventManager::Instance()->GetCurrentEvents()) {
        // One card serves each event type. When the next event of that type comes, its card is
        // filled again instead of a second one being made.
        UILevelsItem* card = FindEventItem(event->Type);
        if (!card) {
            _eventItems.emplace_back(&CreateItem())->Init(event);
            SortItems();
        } else if (card->EventData->GUID != event->GUID) {
            // The card object stays the same while its event changes, so comparing cards alone
            // would not show the change.
            ForgetTitle();
            card->Init(event);
        }
    }
}

UILevelsItem& UILevels::CreateItem() {
    UILevelsItem& card = *Clone(LevelsItemTemplate, LevelsItemTemplate->Node().Parent());
    card.Node().SetActive(true);
    return card;
}

void UILevels::SortItems() {
    // Only a copy is sorted: _levelItems keeps the order in which cards were made, and the sibling
    // indices carry the order on screen. Cards with equal unlock levels stay in the order they
    // were made.
    std::vector<Ref<UILevelsItem>> levels = _levelItems;
    std::ranges::stable_sort(levels, {}, [](const Ref<UILevelsItem>& card) { return card->UnlockLevel(); });
    for (size_t rank = 0; rank < levels.size(); ++rank) levels[rank]->Node().SetSiblingIndex(int(rank));
    // Each event card goes behind everything before it, so the order here puts daily after the
    // levels and weekly at the very end.
    for (EventType type : {EventType::Daily, EventType::Weekly})
        if (UILevelsItem* card = FindEventItem(type)) card->Node().MoveToLast();
}

UILevelsItem* UILevels::FindLevelItem(const std::function<bool(const UILevelsItem&)>& condition) const {
    for (const Ref<UILevelsItem>& card : _levelItems)
        if (condition(*card)) return card;
    return nullptr;
}

UILevelsItem* UILevels::FindEventItem(EventType type) const {
    for (const Ref<UILevelsItem>& card : _eventItems)
        if (card->IsEventOf(type)) return card;
    return nullptr;
}

// ---- the ways to them ------------------------------------------------------------------------------

bool UILevels::TryScrollToFirstLootBoxLevel(bool animateMoveToItem) {
    // The screen is shown even when no card is found and the answer is false.
    Show();
    const Ref card = FindLevelItem(
        [](const UILevelsItem& one) { return LootBoxManager::Instance()->HasMissionsForLevel(one.LevelGUID); });
    if (!card) return false;
    const float speed = animateMoveToItem ? SpeedScrollChestLevel : 0;
    Carousel->MoveCarouselToItem(card->CarouselItem, [card] { card->AnimateLootboxReward(); }, speed);
    return true;
}

void UILevels::ScrollToFirstLootBoxLevel() {
    if (!TryScrollToFirstLootBoxLevel(true)) ScrollToFirstLevel(false);
}

void UILevels::ScrollToFirstLevel(bool animatePlayDiorama) {
    // SortItems gives index 0 to the card with the lowest unlock level.
    UILevelsItem* first = FindLevelItem([](const UILevelsItem& card) { return card.Node().SiblingIndex() == 0; });
    ScrollToSection(first, animatePlayDiorama);
}

void UILevels::ScrollToLevelByTheme(ThemeManager::ThemeType theme) {
    ScrollToSection(FindLevelItem([theme](const UILevelsItem& card) { return card.Theme() == theme; }), false);
}

void UILevels::ScrollToEvent(EventType eventType, bool animatePlayDiorama) {
    // Without a card for this event the call does nothing, not even show the screen; the other
    // section scrolls show it regardless.
    if (UILevelsItem* card = FindEventItem(eventType)) ScrollToSection(card, animatePlayDiorama);
}

// Coming from another screen, the card is simply there.
void UILevels::ScrollToSection(UILevelsItem* card, bool animatePlayDiorama) {
    // Read before Show, which would otherwise hide whether the player was already here.
    const float speed = IsVisible() ? SpeedScrollToSections : 0;
    Show();
    if (!card) return;
    std::function<void()> onArrival;
    // On arrival the card acts as if tapped, so one that is ready to unlock will unlock.
    if (animatePlayDiorama) onArrival = [card = Ref(card)] { card->AnimateDiorama(); };
    Carousel->MoveCarouselToItem(card->CarouselItem, std::move(onArrival), speed);
}

void UILevels::ScrollToUnlockedLevel() {
    const int reached = Meta::Player().Level;
    // Only an exact match counts: at level 7 a card for level 6 is not taken, and with no card for
    // 7 the screen is not shown.
    UILevelsItem* card = FindLevelItem([reached](const UILevelsItem& one) { return one.UnlockLevel() == reached; });
    if (!card) return;
    Show();
    auto onArrival = [] { SoundManager::Instance()->PlaySound(SoundIDs::UI::New_Unlock); };
    Carousel->MoveCarouselToItem(card->CarouselItem, onArrival, SpeedScrollChestLevel);
}
