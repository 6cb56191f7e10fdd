/*
 * Shows the fan chest, lets newly won fans fly into it and raises its bar as they land. Each frame
 * takes the chest from the manager, launches the difference between its Progress and
 * _lastFanProgress as particles, and then runs the base update. Each particle that ends calls
 * UpdateProgress, which takes what the spawner still holds off the number shown. _lastFanProgress
 * is the amount handed over so far, and _pendingParticleFans is the batch that has to land before
 * the chest closes.
 */
#include "screens/store/chests/UIFanChestItem.h"

#include "level/run/LevelManager.h"
#include "presentation/animation/containers/AnimationContainerGroup.h"
#include "presentation/widgets/UIParticleSpawner.h"
#include "screens/Share.h"
#include "screens/UIController.h"
#include "screens/store/chests/ChestActions.h"
#include "screens/store/chests/PopupFanChestDetails.h"
#include "screens/store/chests/UIFanChest.h"

COMPONENT(UIFanChestItem, UILootBoxItemBase, LabelFan, ImageFanProgress, ImageFanProgressGainPreview,
          FanParticleSpawner, LabelFanGainAmount, AnimationFanGainAmount, AnimationOpenChest, AnimationCloseChest,
          PendingParticleFans)

Data::LootBoxRarity UIFanChestItem::Rarity() const { return LootBoxManager::Instance()->CurrentFanChestRarity(); }
int UIFanChestItem::TimeRemaining() const { return _data ? 0 : LootBoxManager::TimeReloadRemaining(); }

bool UIFanChestItem::CanOpen() const {
    // Fans that still wait behind a popup do not count yet.
    const bool isFull = _data && float(_lastFanProgress) >= LootBoxManager::Config().FanChestTotal;
    return isFull && FanParticleSpawner->HeldAmount() < 1;
}

void UIFanChestItem::OnOpenLootBox() {
    if (CanOpen())
        ChestActions::OpenFanChest(_data);
    else
        UIPopupContainer::Instance()->PopupFanChestDetails->Show(_data);
}

void UIFanChestItem::OnStart() {
    FanParticleSpawner->OnParticleEnded = [this](int) { UpdateProgress(); };
}

void UIFanChestItem::OnDisabled() {
    if (!FanParticleSpawner || !ImageFanProgress) return;  // the scene is being taken down
    AnimationCloseChest->Stop();
    AnimationOpenChest->Stop();
    AnimationFanGainAmount->Stop();
    // Zeroed before UpdateProgress, so that CountLandedFans returns early and starts neither the
    // gain label nor the closing on a slot that goes off.
    _pendingParticleFans = 0;
    FanParticleSpawner->Clear();
    UpdateProgress();  // those that were in the air count too
}

// ---- each frame ----

void UIFanChestItem::FrameUpdate() {
    TakeChest();
    FollowProgress();  // before the layout: a chest is not ready while fans are on their way
    UILootBoxItemBase::FrameUpdate();
}

void UIFanChestItem::TakeChest() {
    const auto& chests = LootBoxManager::Instance()->FanChests();
    _data = chests.empty() ? nullptr : chests.begin()->second;
    // Goes on when a chest has appeared or gone since the last frame; one that directly replaces
    // another does not count as a change here.
    if (std::exchange(_lastHasData, HasData()) == HasData()) return;
    RefreshAtOnce();
    PopupFanChestDetails& details = *UIPopupContainer::Instance()->PopupFanChestDetails;
    if (details.IsVisible()) details.Show(_data);
}

void UIFanChestItem::FollowProgress() {
    if (!_data) {
        // -1 differs from a Progress of 0 too, so the next chest gets its bar drawn before it has
        // any fans.
        _lastFanProgress = -1;
        return;
    }
    if (_data->Progress == _lastFanProgress) return;
    if (IsLoadingCompleted()) {
        // Leaving before _lastFanProgress is updated keeps the difference, so a later frame
        // launches it together with whatever has come in since.
        if (!UIPopupContainer::Instance()->IsScreenFree()) return;  // nobody would see them
        LaunchFans(_data->Progress - std::max(0, _lastFanProgress));
    }
    _lastFanProgress = _data->Progress;
    UpdateProgress();
}

void UIFanChestItem::LaunchFans(int count) {
    const auto* fans =
        UIController::Instance()->UIFanChest->GetFanSpritesByTheme(LevelManager::Instance()->CurrentTheme);
    // The count is negative when a chest with less progress has taken the place of another.
    // Without a flight the caller still updates the bar, which then jumps.
    if (count < 1 || !fans) return;
    FanParticleSpawner->Sprites = *fans;
    FanParticleSpawner->SpawnParticles(count);
    _pendingParticleFans += count;
    AnimationOpenChest->Play();
}

// ---- the bar ----

void UIFanChestItem::UpdateProgress() {
    if (!_data) return;
    const float total = LootBoxManager::Config().FanChestTotal;
    // With _lastFanProgress at 14 and 4 fans held, 10 have landed. The -1 of a chest not yet
    // followed counts as 0.
    const int landed = std::max(0, _lastFanProgress) - FanParticleSpawner->HeldAmount();
    ImageFanProgressGainPreview->SetValue(SafeShare(float(_data->Progress), total));
    ImageFanProgress->SetValue(SafeShare(float(landed), total));
    LabelFan->SetText(fmt::format("{}/<size=80%>{}", landed, int(total)));
    LabelFan->SetColor(ColorLabelUnlocking);
    CountLandedFans();
}

void UIFanChestItem::CountLandedFans() {
    const int inAir = FanParticleSpawner->HeldAmount();
    // In a batch of 4 with 1 still held, 3 have landed and the label says +3. Once none is held it
    // says +4 and the batch is closed.
    if (_pendingParticleFans <= inAir) return;
    LabelFanGainAmount->SetText(fmt::format("+{}", _pendingParticleFans - inAir));
    AnimationFanGainAmount->Play(false);
    if (inAir > 0) return;
    _pendingParticleFans = 0;
    AnimationCloseChest->Play();
    RefreshAtOnce();  // it may be full now
}
