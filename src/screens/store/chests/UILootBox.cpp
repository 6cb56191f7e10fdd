/*
 * Keeps a row of chest slots in step with the manager's boxes and runs the flight of a newly won
 * chest. Each frame it takes its visibility from the level menu and, if shown, hands each slot the
 * box stored under its index. A slot that finds a new box calls AnimateChestGain, and
 * CurrentLootboxGainAnimated then tells the slots which box is still under way, until OnFrame sees
 * that the animation has ended.
 */
#include "screens/store/chests/UILootBox.h"

#include "presentation/animation/transitions/AnimationMove.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"

COMPONENT(UILootBox, AnimatedContent, LootBoxTemplate, AnimationGainChest, AnimationGainChestMove,
          AnimationGainChestImage, LootBoxCount)

void UILootBox::OnStart() {
    constexpr float HomeBarHeight = 14;
    if (UIController::DeviceHasVirtualHomeBar())
        Node().SetLocalPosition(Node().LocalPosition() + Vector2(0, HomeBarHeight));
}

void UILootBox::OnFrame() {
    const UILevels& levels = *UIController::Instance()->LevelsMenu;
    SetVisible(levels.IsVisible() && levels.IsDisplayingNormalLevels());
    if (!IsVisible()) return;
    UpdateItems();
    // Letting go of the box ends the wait of its slot, which then shows the picture and plays its
    // landing.
    if (CurrentLootboxGainAnimated && !AnimationGainChest->IsPlaying()) CurrentLootboxGainAnimated = nullptr;
}

// ---- the slots ----

const Data::OrderedMap<int, LootBoxManager::Box>& UILootBox::LootBoxes() const {
    return LootBoxManager::Instance()->LootBoxes();
}

void UILootBox::Create(int count) {
    // Runs at each show, but makes just the slots that are lacking: with 4 wanted and 4 there,
    // nothing happens. Surplus slots are not removed.
    while (LootBoxCount() < count) {
        UILootBoxItem* slot = Clone(LootBoxTemplate, LootBoxTemplate->Node().Parent());
        slot->Node().SetLocalScale(1);
        slot->Node().SetActive(true);
        _uiLootBoxes.push_back(slot);
    }
}

void UILootBox::UpdateItems() {
    // The index is the key, so gaps stay gaps: with boxes under 0 and 2, slot 1 gets null and is
    // empty.
    for (int index = 0; index < LootBoxCount(); ++index)
        _uiLootBoxes[size_t(index)]->SetData(LootBoxes().ValueOr(index, nullptr));
}

bool UILootBox::IsFilled() const {
    for (int index = 0; index < LootBoxCount(); ++index)
        if (!_uiLootBoxes[size_t(index)]->Shows(LootBoxes().ValueOr(index, nullptr))) return false;
    return IsVisible();
}

UILootBoxItem* UILootBox::GetLootBoxItemByIndex(int index) const {
    return index >= 0 && index < LootBoxCount() ? _uiLootBoxes[size_t(index)].Get() : nullptr;
}

UILootBoxItem* UILootBox::GetReadyToUnlockLootBox() const {
    for (UILootBoxItem* slot : _uiLootBoxes)
        if (slot->HasData() && !slot->HasStartedUnlocking()) return slot;
    return nullptr;
}

UILootBoxItem* UILootBox::GetUnlockingLootBox() const {
    for (UILootBoxItem* slot : _uiLootBoxes)
        if (slot->HasStartedUnlocking()) return slot;
    return nullptr;
}

bool UILootBox::HasChestToOpen() const {
    // Asks for the time directly, since CanOpen relies on a sample that the slot takes in its own
    // frames.
    return std::ranges::any_of(_uiLootBoxes, [](const UILootBoxItem* slot) {
        return slot->HasStartedUnlocking() && slot->TimeRemaining() < 1;
    });
}

// ---- the flight ----

void UILootBox::AnimateChestGain(SceneObject& destination, const LootBoxManager::Box& lootboxData) {
    // A second chest won during a flight gets none of its own; its slot finds that it is not the
    // one in flight and shows it at once.
    if (CurrentLootboxGainAnimated) return;
    CurrentLootboxGainAnimated = lootboxData;
    AnimationGainChestImage->SetSprite(LootBoxManager::Instance()->GetLootBoxSprite(lootboxData->Rarity));
    AnimationGainChest->Node().SetActive(true);
    AnimationGainChest->Node().MoveToLast();
    Canvas::SettleLayouts();  // slots that were just made are not in their places yet
    AnimationGainChestMove->MoveInInfo.EndPosition = {PositionType::Transform, &destination};
    AnimationGainChest->Stop();
    AnimationGainChest->Play();
}
