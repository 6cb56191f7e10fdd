/*
 * Keeps a carousel of cards and the widgets around it in step by polling. A frame first updates
 * the cards, then what is shown about the one in focus, then tabs, keys, badges, event results and
 * rewards. Title and buttons are redrawn only when the focused card or its lock changes;
 * ForgetTitle drops the remembered card to force this after a show or a change of language. The
 * title follows the card in focus, while the tabs and the play button follow the card that the
 * carousel is heading for.
 */
#include "screens/main/menu/UILevels.h"

#include "engine/input/Input.h"
#include "metagame/Meta.h"
#include "metagame/events/CelebrationManager.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "presentation/widgets/CarouselScrollView.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevelsItem.h"
#include "screens/main/menu/UILevelsRightSideMenu.h"
#include "simulation/input/InputManager.h"
#include "tutorial/TutorialManager.h"

// What lies in the header is named where the two files meet, in ui/root.json.
COMPONENT(UILevels, UIWindow, LevelsItemTemplate, (ButtonLevels, OptionalReference), (ButtonEvents, OptionalReference),
          (NotificationLevels, OptionalReference), (NotificationEvents, OptionalReference), ImageBackGlow,
          RightSideMenu, Carousel, SpeedScrollToSections, SpeedScrollChestLevel, ImageEventBanner, LabelEventTime,
          LabelEventType, LabelLevelTitle, LabelLevelSubtitle, LabelPlayButton, ImageTitleBackgroundNormal,
          ImageTitleBackgroundEvent, ButtonLevelInfo, LevelInfoMessageTextColor, PanelEventButtons, ButtonRewards,
          ButtonRewardsLabel, AnimationTitleBanner, PanelBestScore, ImageScoreType, SpriteScoreTypeSurvival,
          SpriteScoreTypeRace, SpriteScoreTypeTimed, LabelBestScoreHeader, LabelBestScore, PanelRank, LabelRank,
          LevelLeaderboardButton, UICurrencyDailyTicket, UICurrencyWeeklyTicket, ButtonPlay, AnimationPlayButtonJump,
          TutorialHighlightButtonPlay, PlayButtonNotification, IsDisplayingNormalLevels, StartGame, OpenLeaderboard,
          LevelInfoClicked, OnEventRewardsPressed, OnEventTicketsPressed, ScrollToFirstLootBoxLevel, ScrollToFirstLevel,
          ScrollToDailyEvent, ScrollToWeeklyEvent)

namespace {
// True for a press and, after a pause, again and again while it is held.
bool IsRepeated(float& keyRepeat, std::string_view button) {
    // Values below zero count as zero, so a rise from -0.3 to -0.1 is no repeat, but one from -0.1
    // to 0.1 is. Nothing exceeds infinity, which is how UpdateInputs mutes a key that was already
    // held.
    const float before = std::max(keyRepeat, 0.f);
    InputManager::Instance()->UpdateKeyRepeat(keyRepeat, button);
    return Input::IsButtonDown(button) || keyRepeat > before;
}
}  // namespace

void UILevels::OnStart() {
    LevelsItemTemplate->Node().SetActive(false);
    // Read once at the start, while the button still has the look that the scene gave it.
    _everydayRewardsButton = {ButtonRewards->Sprite(), ButtonRewards->Get<Button>()->Sprites,
                              ButtonRewardsLabel->Style(), ButtonRewardsLabel->GetColor()};
    LevelManager::Instance()->RegisterListener(this);
}

// Title and buttons get their texts from code, so a new language must force a redraw. Added and
// removed in pairs, so that a disabled screen is not called.
void UILevels::OnEnabled() { TranslationSystem::Instance().OnLanguageChanged.Add(this, &UILevels::ForgetTitle); }
void UILevels::OnDisabled() { TranslationSystem::Instance().OnLanguageChanged.RemoveAll(this); }

void UILevels::OnShow() {
    // The next UpdateCurrentLevel then draws the card even if it is the same as before, and the
    // title banner plays again.
    ForgetTitle();
    PopupBase* season = UIPopupContainer::Instance()->PopupCelebration.Get();
    if (season && CelebrationManager::Instance()->CanShowReminderPopup())
        UIPopupContainer::Instance()->ShowInTurn([season] { season->Show(); }, season);
}

// Also behind the menu's other screens, whose header has badges of this one.
void UILevels::OnFrame() {
    if (!UIController::Instance()->MainMenu.Get()->IsVisible()) return;

    // The cards come first, since the steps below read them through the carousel.
    CreateLevelItems(false);
    CreateEventItems();
    UpdateEventScore();
    UpdateCurrentLevel();
    UpdateMenuBarButtons();
    UpdateInputs();
    UpdateLevelsBadge();
    UpdateEventTimeRemaining();
    UpdateEventBadges();
    ShowEventResults();
    ShowInstantReward();
    ImageBackGlow->SetSprite(CelebrationManager::Instance()->CurrentLevelGlowSprite());
    FollowLevelUp();
}

// ---- the card in focus -----------------------------------------------------------------------------

UILevelsItem* UILevels::SelectedItem() const {
    const CarouselScrollViewItem* focused = Carousel->GetFocusedItem();
    return focused ? focused->Get<UILevelsItem>() : nullptr;
}

// While the carousel moves this is its destination, otherwise the card in focus. Callers must
// expect null, as there may be neither.
UILevelsItem* UILevels::ComingItem() const {
    const CarouselScrollViewItem* target = Carousel->CurrentMoveToTarget();
    return target ? target->Get<UILevelsItem>() : SelectedItem();
}

// Either is enough: a player of level 2 is not held back by an unfinished lesson.
bool UILevels::AreLevelsOpen() {
    return TutorialBase::IsDone(Data::Tutorial::TutorialSection::Game3) || Meta::Player().Level > 1;
}

void UILevels::UpdateCurrentLevel() {
    UILevelsItem* card = SelectedItem();
    // The lock is compared as well, so that a card which opens while it is in focus is redrawn.
    // Without a card the old drawing stays.
    if (!card || (card == _lastSelectedItem && card->IsLevelUnlocked() == _wasUnlocked)) return;
    _lastSelectedItem = card;
    _wasUnlocked = card->IsLevelUnlocked();

    DrawTitle(*card);
    DrawButtons(*card);
    PanelBestScore->SetActive(AreLevelsOpen() && card->IsLevelUnlocked());
    // What follows is for levels only: they have no rank, and their best score comes from
    // LevelData.
    if (card->IsEvent()) return;
    PanelRank->SetActive(false);
    DrawLevelBestScore(*card->LevelData);
}

void UILevels::DrawTitle(const UILevelsItem& card) {
    AnimationTitleBanner->Play();
    // A card can be unlocked before the levels as a whole are open. It then bears the tutorial's
    // title instead of its own, while a locked card shows its locked title and no subtitle.
    if (card.IsLevelUnlocked())
        LabelLevelTitle->SetText(AreLevelsOpen() ? card.Title() : Meta::Translate("UITutorialLevels_Title"));
    else
        LabelLevelTitle->SetText(Meta::Translate(card.TextLockedTitle));
    LabelLevelSubtitle->SetText(card.IsLevelUnlocked() ? card.Subtitle() : "");
    LabelEventType->SetText(card.TitleEventType());
    ImageTitleBackgroundNormal->Node().SetActive(!card.IsEvent());
    ImageTitleBackgroundEvent->Node().SetActive(card.IsEvent());
    ImageEventBanner->Node().SetActive(card.IsEvent());
}

void UILevels::DrawButtons(const UILevelsItem& card) {
    // Both are false for a locked card, which hides the event buttons, the info button and the
    // leaderboard together. The ticket counters ask only for the kind of event, so a locked event
    // shows them too.
    const bool isOpenEvent = card.IsLevelUnlocked() && card.IsEvent();
    const bool isOpenLevel = card.IsLevelUnlocked() && !card.IsEvent();
    PanelEventButtons->SetActive(isOpenEvent);
    ButtonLevelInfo->SetActive(isOpenEvent);
    LevelLeaderboardButton->Node().SetActive(isOpenLevel && AreLevelsOpen());
    UICurrencyDailyTicket->SetVisible(card.IsEventOf(Data::Event::EventType::Daily));
    UICurrencyWeeklyTicket->SetVisible(card.IsEventOf(Data::Event::EventType::Weekly));

    // An event adds a second line with its ticket sprite and a 1, at 80 percent size; a level adds
    // nothing.
    const std::string price = card.IsEvent() ? "\n" + card.TicketFontSprites() + " 1" : "";
    LabelPlayButton->SetText(UpperCase(Meta::Translate("UILevel_Play")) + "<size=80%>" + price + "<size=100%>");
}

void UILevels::UpdateEventTimeRemaining() {
    // Runs each frame because the time left keeps changing. It uses the card last drawn, so after
    // ForgetTitle it waits until UpdateCurrentLevel has drawn one again.
    const UILevelsItem* card = _lastSelectedItem;
    if (!card || !card->IsEvent()) return;
    ImageEventBanner->SetSprite(CelebrationManager::Instance()->GetEventBannerSprite(card->EventData->Celebration));
    LabelEventTime->SetText(card->TimeRemaining);
}

// The tabs change as soon as the carousel sets out.
void UILevels::UpdateMenuBarButtons() {
    const UILevelsItem* card = ComingItem();
    if (!card) return;
    _isDisplayingNormalLevels = !card->IsEvent();
    // This also runs behind the menu's other screens, where neither tab may look pressed. Hence
    // the test for visibility.
    ButtonLevels->OverrideIsPressedDown = IsVisible() && !card->IsEvent();
    ButtonEvents->OverrideIsPressedDown = IsVisible() && card->IsEvent();
}

void UILevels::UpdateInputs() {
    // Cleared first, so that an early return below ends the hold. After a popup or a move of the
    // carousel the button must be pressed anew.
    const bool wasSweatHeld = std::exchange(_isSweatHeld, false);
    if (!UIController::Instance()->IsCurrentWindow(this)) {
        _leftRepeat = _rightRepeat = std::numeric_limits<float>::infinity();  // what is held now does not count here
        return;
    }
    // Right goes before left when both are down. A move ends the input of this frame, so no run
    // starts along with it.
    if (IsRepeated(_rightRepeat, "MoveRight")) return Carousel->MoveCarouselByIncrement(1);
    if (IsRepeated(_leftRepeat, "MoveLeft")) return Carousel->MoveCarouselByIncrement(-1);
    if (!UIController::Instance()->TakesKeys(this)) return;
    // A press that has closed a popup is still held when that is gone, and starts nothing.
    _isSweatHeld = Input::IsButtonHeld("SweatController1") && (wasSweatHeld || Input::IsButtonDown("SweatController1"));
    // A hold calls Submit in every frame, not just the first. StartGame turns the later calls away
    // while a game is loading.
    if (_isSweatHeld || Input::IsButtonDown("PauseController1")) Submit();
}

// Lessons hide the button.
void UILevels::Submit() {
    if (ButtonPlay->Node().IsActive()) StartGame();
}

// When the level-up and whatever follows it have closed, on to what it has unlocked.
void UILevels::FollowLevelUp() {
    const UIPopupContainer& popups = *UIPopupContainer::Instance();
    if (!IsVisible()) {
        _hasLeveledUp = false;  // he has gone on by himself
    } else if (!_hasLeveledUp) {
        // Only noted here. The scroll waits until the popup has gone and this screen is the
        // current window again.
        _hasLeveledUp = popups.PopupLevelUp && popups.PopupLevelUp.Get()->IsVisible();
    } else if (UIController::Instance()->IsCurrentWindow(this)) {
        // Cleared before the scroll, so that one level-up causes one scroll.
        _hasLeveledUp = false;
        ScrollToUnlockedLevel();
    }
}
