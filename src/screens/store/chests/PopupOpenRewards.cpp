/*
 * Plays the opening of a chest whose rewards are already known. Show fills two sets of tiles from
 * the same contents, one for the steps and one for the summary, dresses the chest and starts its
 * animation. Nothing advances until OnChestOpen sets _isChestOpened; from then on OnFrame and
 * Submit move the step index, and SetItemStepIndex derives from it which tile or panel is seen.
 * Past the last tile comes the summary, and hiding the popup clears both sets.
 */
#include "screens/store/chests/PopupOpenRewards.h"

#include "backend/user/UserManager.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/animation/AnimatedContent.h"
#include "presentation/animation/events/AnimationEvent.h"
#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/windows/PopupStack.h"
#include "screens/store/rewards/TileEntrance.h"
#include "screens/store/rewards/UIRewardedItemEquipment.h"
#include "screens/store/rewards/UIRewardedItemSkin.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "screens/store/skins/UISkinSparkle.h"

COMPONENT(PopupOpenRewards, PopupBase, StepByStepRewardedItemsSpawner, SummaryRewardedItemsSpawner, PanelSummary,
          SummaryList, MinSummaryZoom, MaxSummaryZoom, AnimationStepByStepItem, PanelItemCount, LabelItemCount,
          SolidRewardContainer, PanelItemDetails, AnimationItemDetailsChanged, LabelItemTitle, LabelItemSubtitle,
          LabelItemRarity, AnimationOpenChest, AnimationChestJump, ImageClosedSequence, ImageBackSequence,
          ImageFrontSequence, ImageBack, ImageFront, OpenSound, GlowMask, OnChestOpen, ItemsLeft)

namespace {

constexpr int MostTilesInRow = 8;  // of the summary

// The three fan rarities share a look and SilverShop borrows that of Silver. The others go by
// name, with Bronze for a name that has no look. The result may still be null, which DressChest
// accepts.
const LootBoxManager::UIChestData* ChestLookOf(Data::LootBoxRarity rarity) {
    using enum Data::LootBoxRarity;
    using ChestType = LootBoxManager::ChestType;
    const LootBoxManager& chests = *LootBoxManager::Instance();
    if (rarity == Fan1 || rarity == Fan2 || rarity == Fan3) return chests.FindEventChest(ChestType::Fan);
    const LootBoxManager::UIChestData* look = chests.FindEventChest(NameOf(rarity == SilverShop ? Silver : rarity));
    return look ? look : chests.FindEventChest(ChestType::Bronze);
}

// Counts a touch in the frame in which it ends, so a finger held down does not run through the
// tiles.
bool WasPointerReleased() {
    return std::ranges::any_of(Input::Touches(), [](const Touch& touch) { return touch.Phase == TouchPhase::Ended; });
}

// Items and outfits come as cards, which are larger than the tile of a currency.
bool IsCardTile(UIRewardedItem& tile) { return tile.Get<UIRewardedItemEquipment>() || tile.Get<UIRewardedItemSkin>(); }

void DelaySparkles(UIRewardedItem& tile, float seconds) {
    if (auto* skin = tile.Get<UIRewardedItemSkin>()) skin->Sparkles->SetDelay(seconds);
}

// The last frame also gives the image its size. Without frames the image is switched off, so
// nothing of an earlier chest stays.
void ShowLastFrame(Image& image, const std::vector<std::shared_ptr<Sprite>>& frames) {
    image.SetEnabled(!frames.empty());
    if (frames.empty()) return;
    image.SetSprite(frames.back());
    image.SetNativeSize();
}

}  // namespace

void PopupOpenRewards::ShowLootBoxReward(Data::LootBoxRarity rarity, const Data::LootBox::LootBoxDropData& dropData) {
    Show(ChestLookOf(rarity), dropData.RuvizazDropped, dropData.RezDropped, dropData.XPEarned,
         dropData.EquipmentDropped, dropData.SkinsDropped);
}

void PopupOpenRewards::ShowEventReward(Data::CelebrationType type, int ruvizaz, int rez, int xp,
                                       const Equipments& equipments, const Skins& skins) {
    Show(LootBoxManager::Instance()->FindEventChest(NameOf(type)), ruvizaz, rez, xp, equipments, skins);
}

void PopupOpenRewards::Show(const LootBoxManager::UIChestData* chestData, int ruvizaz, int rez, int xp,
                            const Equipments& equipments, const Skins& skins) {
    if (IsVisibleOrAnimating()) {
        // The lambda copies both lists, as the references may be gone by the time it runs. Of the
        // look it keeps only the pointer, which has to stay valid until then.
        PopupStack::Instance()->AddPopupToDisplayStack(
            [=, this] { Show(chestData, ruvizaz, rez, xp, equipments, skins); });
        return;
    }
    Show();
    // What he gets in place of an outfit stands on that outfit's tile.
    for (const Data::User::SkinRewardData& skin : skins) ruvizaz -= skin.RuvizazSubstitute;
    // A total of 500 Ruvizaz with a substitute of 200 leaves 300 for the currency tile here;
    // FillRewards passes the 200 on with the outfit.
    const Contents contents{ruvizaz, rez, xp, equipments, skins};
    FillStepByStepRewards(contents);
    FillSummaryRewards(contents);
    // Hides the tiles and panels until the chest is open; OnFrame then moves on to 0.
    SetItemStepIndex(-1);

    // Cleared before the animation starts, since a cue of that animation sets it.
    _isChestOpened = false;
    DressChest(chestData);
    AnimationOpenChest->Play();
}

void PopupOpenRewards::OnHidden() {
    _isChestOpened = false;
    StepByStepRewardedItemsSpawner->Clear();
    SummaryRewardedItemsSpawner->Clear();
    UserManager::Instance()->TryLevelUp();
}

void PopupOpenRewards::DressChest(const LootBoxManager::UIChestData* chest) {
    // No look means a default one, which takes the same path and clears what the last chest left
    // behind.
    const LootBoxManager::UIChestData look = chest ? *chest : LootBoxManager::UIChestData();
    GlowMask->SetLocalPosition(look.GlowMaskPosition);
    ImageClosedSequence->Sprites = look.ImageClosed;
    ImageBackSequence->Sprites = look.ImageBack;
    ImageFrontSequence->Sprites = look.ImageFront;
    ImageClosedSequence->TargetObject().Get<Image>()->SetEnabled(!look.ImageClosed.empty());
    ShowLastFrame(*ImageBack, look.ImageBack);
    ShowLastFrame(*ImageFront, look.ImageFront);
    OpenSound->SoundID = look.Sound;
}

// ---- the tiles ----

void PopupOpenRewards::FillRewards(UIRewardedItemsSpawner& spawner, const Contents& contents) {
    spawner.Clear();
    spawner.SetRuvizaz(contents.Ruvizaz, false);
    spawner.SetRez(contents.Rez, false);
    spawner.SetXP(contents.XP, false);
    // Has to run before items and outfits are added: at this point the spawner holds only currency
    // tiles, and later the cards would get this ground too.
    for (UIRewardedItem* currency : spawner.Items()) currency->ImageContainer->SetSprite(SolidRewardContainer);

    for (const Data::User::EquipmentRewardData& item : contents.Items)
        if (item.Equipment)
            spawner.AddEquipment(item.Equipment->EquipmentID, item.Count, UIEquipmentItem::SlotType::Chest);
    // Skips an outfit without a record or without a configuration under its ID.
    for (const Data::User::SkinRewardData& outfit : contents.Outfits)
        if (outfit.Skin && SkinsManager::Instance()->GetSkinConfigFromID(outfit.Skin->SkinID))
            spawner.AddSkin(outfit.Skin->SkinID, outfit.Count, outfit.RuvizazSubstitute);
}

void PopupOpenRewards::FillStepByStepRewards(Contents contents) {
    // Contents came by value, so the summary still shows the XP.
    contents.XP = 0;  // not worth a tap of its own
    FillRewards(*StepByStepRewardedItemsSpawner, contents);
    for (UIRewardedItem* tile : StepByStepRewardedItemsSpawner->Items()) {
        // Cards are larger to begin with, so they get the smaller factor.
        tile->Node().SetLocalScale(IsCardTile(*tile) ? 1.4f : 1.8f);
        DelaySparkles(*tile, 0.5f);
    }
}

void PopupOpenRewards::FillSummaryRewards(const Contents& contents) {
    FillRewards(*SummaryRewardedItemsSpawner, contents);
    int place = 0;
    for (UIRewardedItem* tile : SummaryRewardedItemsSpawner->Items()) {
        tile->ShowRarityText = IsCardTile(*tile);
        tile->Node().SetLocalScale(IsCardTile(*tile) ? 0.85f : 1.1f);
        SpringIn(*tile, place++, 0.5f);
        DelaySparkles(*tile, 1);
    }
}

// ---- one by one ----

int PopupOpenRewards::ItemsLeft() const {
    const int count = int(StepByStepRewardedItemsSpawner->Items().size());
    // With 5 tiles, index 0 gives 5, index 4 gives 1 and index 5 gives 0. The clamp keeps index -1
    // at 5 instead of 6.
    return std::clamp(count - _currentStepByStepItemIndex, 0, count);
}

void PopupOpenRewards::OnFrame() {
    if (!_isChestOpened) return;
    // The first frame after the opening brings up the first tile, or the summary at once if there
    // are no tiles.
    if (_currentStepByStepItemIndex < 0) SetItemStepIndex(0);
    // Once the summary shows, taps no longer count here; Submit is what closes the popup then.
    if (ItemsLeft() > 0 && WasPointerReleased()) ShowNext();
}

void PopupOpenRewards::Submit() {
    if (!_isChestOpened) return;
    ItemsLeft() > 0 ? ShowNext() : Hide();
}

void PopupOpenRewards::ShowNext() {
    SetItemStepIndex(_currentStepByStepItemIndex + 1);
    // The chest jumps only if another tile came out, not on the way to the summary.
    if (ItemsLeft() > 0) AnimationChestJump->Play();
}

// The index has three ranges. With 3 tiles, -1 shows nothing, 0 to 2 show that one tile with its
// details, and 3 shows the summary.
void PopupOpenRewards::SetItemStepIndex(int index) {
    // Stored first because ItemsLeft, used for the label below, reads it.
    _currentStepByStepItemIndex = index;
    const auto& tiles = StepByStepRewardedItemsSpawner->Items();
    const int count = int(tiles.size());
    for (int i = 0; i < count; ++i) tiles[size_t(i)]->Node().SetActive(i == index);

    const bool isRevealing = index >= 0 && index < count;
    PanelItemCount->SetVisible(isRevealing);
    PanelItemDetails->SetVisible(isRevealing);
    PanelSummary->SetActive(index >= count);
    if (index >= count) ShowSummary();
    if (!isRevealing) return;

    const UIRewardedItem& tile = *tiles[size_t(index)];
    AnimationStepByStepItem->Play();
    SoundManager::Instance()->PlaySound(SoundIDs::UI::LootChest_ItemGet);
    LabelItemCount->SetText(std::to_string(ItemsLeft()));
    AnimationItemDetailsChanged->Play();
    LabelItemTitle->SetText(tile.Title);
    LabelItemSubtitle->SetText(tile.Subtitle);
    LabelItemRarity->SetText(tile.RarityText);
}

void PopupOpenRewards::ShowSummary() {
    Rectangle& content = *SummaryRewardedItemsSpawner->Content;
    GridLayout& grid = *content.Node().Get<GridLayout>();
    // At least 1, as no tiles would make no rows and the columns are divided by the rows.
    const int count = std::max(int(SummaryRewardedItemsSpawner->Items().size()), 1);
    // Rounds up: 8 tiles make 1 row, 9 make 2. Those 9 then get (9 + 1) / 2 = 5 columns, so the
    // rows hold 5 and 4 tiles instead of 8 and 1.
    const int rows = (count + MostTilesInRow - 1) / MostTilesInRow;
    grid.FixedColumns = (count + rows - 1) / rows;  // so that no row is much shorter than the others

    const Vector2 size = Vector2(grid.FixedColumns, rows) * (grid.Cell + grid.Spacing);
    // How far the grid could be scaled on each axis to fill the visible part of the list.
    const Vector2 zoom = SummaryList->Viewport->Local().Size / size;
    // The tighter axis decides. A view of 1000 by 400 and a grid of 800 by 500 give 1.25 and 0.8,
    // so 0.8 is taken, if the limits allow it. Where the minimum is larger than that, the grid
    // exceeds the view and has to be scrolled.
    content.Node().SetLocalScale(std::clamp(std::min(zoom.x, zoom.y), MinSummaryZoom, MaxSummaryZoom));
    content.SetAnchoredPosition({0, 0});

    // The layout must settle before the scroll position is set, so that the position applies to
    // the new size of the content.
    Canvas::SettleLayouts();
    SummaryList->SetShare({0, 1});
}
