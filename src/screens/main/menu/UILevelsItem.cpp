/*
 * Runs one card of the level screen, filled with either a level or an event. Init stores the data,
 * clones the diorama that fits the theme and moves the visible content out of the card. From then
 * on each frame first settles the lock state, and the drawing steps that follow read it. A card
 * goes from locked to unlockable once the player meets its conditions, a tap starts the unlocking,
 * and the end of the colour animation completes it. Init must come before anything that asks for
 * the unlock level, since that reads the stored data.
 */
#include "screens/main/menu/UILevelsItem.h"

#include "foundation/EngineExtensions.h"
#include "level/run/LevelManager.h"
#include "metagame/Meta.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/animation/pulses/AnimationPulseColor.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/widgets/CarouselScrollView.h"
#include "screens/EventGoal.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItemDiorama.h"

COMPONENT(UILevelsItem, Component, Content, CarouselItem, AnimationPressed, AnimationLootboxRewardPressed,
          ImageEventGlow, ImageEventRace, ImageEventTimed, PanelLocked, LabelUnlockLevel, ColorDioramaLocked,
          (TextLockedTitle, TextKey), PanelLockedParalaxRatio, AnimationPulseImageLock, AnimationPulseTextUnlockLevel,
          AnimationLockUnlocked, AnimationLockTextFade, ParticleStars, ParticleSmallStars, BubbleLootboxReward,
          ImageLootboxReward, DioramaContainer, AnimationDioramaHover, DefaultDioramaTemplate, DioramaTemplates,
          IsLevelUnlocked, IsLevelUnlockable, AnimateDiorama, AnimateLootboxReward)

using Data::Event::EventType;
using Data::Event::Mode;

namespace {
// Dereferenced without a check, so it may be called only while the controller and its level screen
// exist.
UILevels& LevelScreen() { return *UIController::Instance()->LevelsMenu; }
}  // namespace

// ---- what it stands for ----------------------------------------------------------------------------

void UILevelsItem::Init(std::shared_ptr<::LevelData> level) {
    // The data must be in place before the shared Init, which reads the unlock level and the theme
    // from it.
    LevelData = std::move(level);
    LevelGUID = LevelData->GUID;
    Init(LevelData->Name);
}

void UILevelsItem::Init(std::shared_ptr<Data::Event::EventData> eventData) {
    EventData = std::move(eventData);
    // An event carries no level data, only this GUID; Theme and Title look the level up by it.
    LevelGUID = EventData->LevelGUID;
    Init(NameOf(EventData->Type));
}

void UILevelsItem::Init(const std::string& name) {
    Node().SetName(name);
    Content->Node().SetName("Content " + name);
    LoadDiorama();
    // Out of the card, the content no longer moves with it; FollowCard copies position and scale
    // from here on.
    Content->Node().SetParent(CarouselItem->Carousel().ScrollRect().Content->Node().Parent());
    // The number is set once here, while the lock code later swaps only the text key.
    LabelUnlockLevel->SetStringParameters({std::to_string(UnlockLevel())});
    CarouselItem->ClickedAction = [this] { AnimateDiorama(); };
    // A card that may be played when it is filled starts out unlocked, without a tap. Only one
    // that was locked while it existed passes through the unlocking.
    _lockedState = MayBePlayed() ? LockState::Unlocked : LockState::Locked;
    // Draws the card at once, so it does not show the template's state until the next frame.
    OnFrame();
}

void UILevelsItem::LoadDiorama() {
    // An event card can be filled again, and the diorama of the earlier event must go first.
    if (_diorama) Destroy(&_diorama->Node());
    const auto theme = Theme();
    // A missing theme equals none of the templates' themes, so an event in an unknown level gets
    // the default diorama.
    const auto themed = std::ranges::find_if(DioramaTemplates, [&](const auto& one) { return one->Theme == theme; });
    _diorama = Clone(themed == DioramaTemplates.end() ? DefaultDioramaTemplate : *themed, DioramaContainer);
    _diorama->AnimationPulseColor->MinColor = ColorDioramaLocked;
    _diorama->Node().MoveToFirst();
}

bool UILevelsItem::IsValidVersion() const {
    // Levels pass whatever the version. An event made for client version 12 stays shut on version
    // 11 and opens on 12.
    return !EventData || EventData->ClientVersion <= GameConfigurationManager::ClientVersion;
}

int UILevelsItem::UnlockLevel() const { return EventData ? EventData->UnlockPlayerLevel : LevelData->UnlockLevel; }
bool UILevelsItem::HasRequiredLevel() const { return Meta::Player().Level >= UnlockLevel(); }

std::optional<ThemeManager::ThemeType> UILevelsItem::Theme() const {
    const auto level = LevelData ? LevelData : LevelManager::Instance()->FindLevel(LevelGUID);
    return level ? std::optional(level->Theme) : std::nullopt;
}

// ---- its texts -------------------------------------------------------------------------------------

std::string UILevelsItem::Title() const {
    // A survival event is called by its level's title; the other modes show their goal instead.
    if (EventData && EventData->Mode != Mode::Survival) return EventGoalText(*EventData);
    return LevelManager::Instance()->TitleOf(LevelData ? LevelData->GUID : LevelGUID);
}

std::string UILevelsItem::Subtitle() const { return EventData ? EventManager::GetMutatorsName(*EventData) : ""; }

std::string UILevelsItem::TitleEventType() const {
    if (!EventData) return {};
    // Any event that is not daily is treated as weekly, here and in the ticket below.
    return Meta::Translate(IsEventOf(EventType::Daily) ? "UIEvent_Daily" : "UIEvent_Weekly");
}

std::string UILevelsItem::TicketFontSprites() const {
    if (!EventData) return {};
    return IsEventOf(EventType::Daily) ? FontSprites::DailyTicket : FontSprites::WeeklyTicket;
}

// ---- each frame ------------------------------------------------------------------------------------

void UILevelsItem::OnFrame() {
    if (!_diorama) return;  // it stands for nothing yet
    const bool isFocused = CarouselItem->IsFocused();
    // Comes first because the lock, the focus effects and the reward bubble all depend on the
    // state it sets.
    UpdateLockState();
    ShowLock(isFocused);
    ShowFocus(isFocused);
    FollowCard();
    UpdateLootBoxReward();
    UpdateTimeRemaining();
}

void UILevelsItem::UpdateLockState() {
    // Checked every frame, so even an unlocked card locks again if its conditions stop holding.
    if (!MayBePlayed()) return Lock();
    // Only a locked card moves on here; one that is unlocking or unlocked keeps its state.
    if (_lockedState == LockState::Locked) _lockedState = LockState::Unlockable;
    if (IsLevelUnlocked()) return;

    LabelUnlockLevel->Text = TapToUnlockString;
    const bool isLockAtRest = !AnimationPulseImageLock->IsPlaying() && !AnimationPulseTextUnlockLevel->IsPlaying();
    // Starts the pulse again whenever both parts have ended, so the lock keeps beckoning until it
    // is tapped. It is silent, since nobody tapped.
    if (IsLevelUnlockable() && isLockAtRest) AnimateLock(false);
    // The colour animation is the clock of the unlocking: when it stops, the card is open.
    if (_lockedState == LockState::Unlocking && !_diorama->AnimationPulseColor->IsPlaying())
        _lockedState = LockState::Unlocked;
}

void UILevelsItem::Lock() {
    _lockedState = LockState::Locked;
    // If the level is reached and the card still may not be played, only the version can be the
    // cause. A player at level 8 before an event for level 5 is told to update.
    LabelUnlockLevel->Text = HasRequiredLevel() ? UnlockVersionString : UnlockLevelString;
    // Takes back what an earlier Unlock may have left on the colour, the lock and its text.
    _diorama->AnimationPulseColor->ResetToDefaultState();
    AnimationLockUnlocked->ResetToDefaultState();
    AnimationLockTextFade->ResetToDefaultState();
}

void UILevelsItem::ShowLock(bool isFocused) {
    // The panel stays up while the card unlocks, so that the lock's own animations can be seen.
    PanelLocked->SetActive(isFocused && !IsLevelUnlocked());
    if (PanelLocked->IsActiveSelf()) {
        // The lock drifts against the card as it is dragged: 200 off centre with a ratio of 0.1
        // moves it by 20, along X only.
        SetLocalPosition(*PanelLocked, CarouselItem->OffsetFromCenter() * PanelLockedParalaxRatio, Axes::X);
    }
    // While it unlocks, the colour is the animation's.
    if (_lockedState != LockState::Unlocking)
        _diorama->ImageDiorama->SetColor(IsLevelUnlocked() ? White : ColorDioramaLocked);
    if (_diorama->Content) _diorama->Content->SetActive(IsLevelUnlocked());
}

void UILevelsItem::ShowFocus(bool isFocused) {
    if (isFocused) Content->Node().MoveToLast();
    // Started only when it is not running, or it would begin anew every frame.
    if (isFocused && !AnimationDioramaHover->IsPlaying()) AnimationDioramaHover->Play();
    if (!isFocused && AnimationDioramaHover->IsPlaying()) AnimationDioramaHover->Stop();
    _diorama->SetMoving(isFocused);

    // Also guards the reads of EventData below, which is null for a level.
    const bool isOpenEvent = IsEvent() && IsLevelUnlocked();
    if (isOpenEvent)
        ImageEventGlow->SetSprite(CelebrationManager::Instance()->GetLevelGlowingRaySprite(EventData->Celebration));
    ImageEventGlow->Node().SetActive(isOpenEvent && isFocused);
    ImageEventRace->Node().SetActive(isOpenEvent && EventData->Mode == Mode::Race);
    ImageEventTimed->Node().SetActive(isOpenEvent && EventData->Mode == Mode::Timed);
}

void UILevelsItem::FollowCard() {
    // The row's own offset is added to the card's: with the row at -300 and the card at 500, the
    // content lies at 200. This runs again late in the frame, to take up moves made after OnFrame.
    SceneObject& content = Content->Node();
    // A child already moves with its card, and copying the position would shift it twice.
    if (content.Parent() == &Node()) return;
    // Both lie in the same frame, so this is exact, and a card at rest is not drawn anew.
    content.SetLocalPosition(Node().Parent()->LocalPosition() + Node().LocalPosition());
    content.SetLocalScale(Node().LocalScale());
}

void UILevelsItem::UpdateLootBoxReward() {
    // The chest is looked up at most once a second, so the bubble may lag behind an unlock by that
    // long.
    if (Time::RealNow() < _lastTimeUpdatedLootBoxReward + 1) return;
    _lastTimeUpdatedLootBoxReward = Time::RealNow();

    const LootBoxManager& boxes = *LootBoxManager::Instance();
    // Events never show a chest. Without a mission both pointers stay null, which clears the
    // sprite and hides the bubble.
    const auto mission = !IsEvent() && boxes.IsFeatureActive() ? boxes.CurrentLevelLootBox(LevelGUID) : nullptr;
    const auto chest = mission ? boxes.GetLootBoxSprite(mission->Rarity) : nullptr;
    ImageLootboxReward->SetSprite(chest);
    BubbleLootboxReward->SetActive(chest && LevelScreen().DisplayLootBoxReward && IsLevelUnlocked());
}

void UILevelsItem::UpdateTimeRemaining() {
    if (EventData) TimeRemaining = _countdown.Until(EventData->ExpireDate);
}

// ---- taps ------------------------------------------------------------------------------------------

void UILevelsItem::AnimateDiorama() {
    // The order sorts the four states: unlockable starts the unlocking, locked and unlocking only
    // shake the lock, and unlocked goes on to the play button.
    if (IsLevelUnlockable()) return Unlock();
    if (!IsLevelUnlocked()) return AnimateLock(true);
    // A card never starts a run; it points to the button that does.
    AnimationPressed->Play();
    LevelScreen().AnimationPlayButtonJump->Play();
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_LevelUnlocked);
}

void UILevelsItem::Unlock() {
    // From here ShowLock leaves the colour alone, and UpdateLockState waits for the colour
    // animation started next.
    _lockedState = LockState::Unlocking;
    _diorama->AnimationPulseColor->Play();
    AnimationLockUnlocked->Play();
    AnimationLockTextFade->Play();
    ParticleStars->Play();
    ParticleSmallStars->Play();
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Results_ChestStamp);
}

void UILevelsItem::AnimateLock(bool playSound) {
    AnimationPulseImageLock->Play();
    AnimationPulseTextUnlockLevel->Play();
    if (playSound) SoundManager::Instance()->PlaySound(SoundIDs::UI::Button_LevelLocked);
}

void UILevelsItem::AnimateLootboxReward() {
    AnimationLootboxRewardPressed->Play();
    // The play button is pointed to only when the card is open.
    if (IsLevelUnlocked()) LevelScreen().AnimationPlayButtonJump->Play();
}
