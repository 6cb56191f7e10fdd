// What the buttons of the level screen do with the card in focus.
#include "backend/request/EventRequests.h"
#include "engine/core/Application.h"
#include "foundation/TextHelper.h"
#include "metagame/Meta.h"
#include "metagame/events/EventManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/EventGoal.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItem.h"
#include "simulation/run/RunUi.h"
#include "screens/social/events/PopupEventRewards.h"

namespace {
// Builds the failure handler of both leaderboard requests: the waiting window goes first, then the
// message comes. The key is kept as a view, not as a copy, so its text must outlive the request;
// the literals passed below do.
auto EndWaitWith(std::string_view textKey) {
    return [textKey](const Failure&) {
        UIController::Instance()->UIWaitForServer->Hide();
        Meta::ShowMessage(textKey);
    };
}
}  // namespace

void UILevels::StartGame() {
    LevelManager& levels = *LevelManager::Instance();
    UILevelsItem* card = ComingItem();  // not one that only passes by
    // A held button calls this again and again, and the loading flag keeps it from starting a
    // second run.
    if (levels.IsGameLoading || !card) return;

    const UIPopupContainer& popups = *UIPopupContainer::Instance();
    // An event for a newer game goes on, to be told of the update.
    if (!card->IsLevelUnlocked() && card->IsValidVersion()) {
        // A locked card has three cases, in this order: one that is ready to open plays its
        // animation, one whose level has been reached is left alone, and for the rest a message
        // names the level to reach.
        if (card->IsLevelUnlockable()) return card->AnimateDiorama();
        if (card->HasRequiredLevel()) return;  // it is opening
        const TranslationSystem& texts = TranslationSystem::Instance();
        return popups.PopupMessage->Show(texts.FormatString(UILevelsItem::UnlockLevelString, {card->UnlockLevel()}));
    }
    // Events go their own way here, so the test below, whether the levels are open, applies to
    // levels only.
    if (card->IsEvent()) return levels.TryStartEvent(card->EventData->GUID);
    if (!AreLevelsOpen()) return popups.PopupTutorialLevels.Get()->Show();
    levels.StartGame(card->LevelGUID);
}

void UILevels::Back() {
    // From an event, Back first leads to the levels, and only from there does it ask about
    // quitting. The flag turns once the carousel has set out, so a second press need not wait for
    // its arrival.
    if (!IsDisplayingNormalLevels()) return ScrollToFirstLootBoxLevel();
    UIPopupContainer::Instance()->PopupConfirmation->Show(Meta::Translate("Common_ExitConfirmation"),
                                                          Application::Quit);
}

// ---- leaderboards ----------------------------------------------------------------------------------

void UILevels::OpenLeaderboard() {
    // Takes the card in focus, unlike StartGame, because the button belongs to what the title
    // shows.
    const UILevelsItem* card = SelectedItem();
    if (!card) return;
    if (card->IsEvent())
        OpenEventLeaderboard(card->EventData);
    else
        OpenLevelLeaderboard(card->LevelData);
}

void UILevels::OpenLevelLeaderboard(const std::shared_ptr<LevelData>& level) {
    // The waiting window goes up before the request is made, so that even an answer that came at
    // once would find it there to hide.
    UIController::Instance()->UIWaitForServer->Show();
    // The lambda holds a share of the level, which keeps the data alive until the answer comes,
    // even if the card has gone by then.
    auto open = [level](const Backend::Request::Leaderboard::BoardResponse& board) {
        UIController::Instance()->UIWaitForServer->Hide();
        UIPopupContainer::Instance()->OpenLeaderboard(board.Data, *level);
    };
    LevelManager::Instance()->RequestLevelLeaderboard(*level, {this, open}, EndWaitWith("UILevel_NoLeaderboardEntry"));
}

void UILevels::OpenEventLeaderboard(const std::shared_ptr<Data::Event::EventData>& event) {
    UIController::Instance()->UIWaitForServer->Show();
    // Holds a share of the event for the same reason. Success and failure both have to hide the
    // waiting window, as nothing else here does.
    auto open = [event](const EventManager::Rows& rows) {
        UIController::Instance()->UIWaitForServer->Hide();
        UIPopupContainer::Instance()->OpenLeaderboard(rows, event);
    };
    EventManager::Instance()->RequestLeaderboard(*event, false, {this, open}, EndWaitWith("UIEvent_NoEntry"));
}

// ---- events ----------------------------------------------------------------------------------------

void UILevels::LevelInfoClicked() {
    const UILevelsItem* card = SelectedItem();
    if (!card || !card->IsEvent()) return;

    // The size tags are not closed: the text stays at 75 percent until the next paragraph begins
    // with 100 again.
    auto paragraph = [this](const std::string& heading, const std::string& text) {
        return "<size=100%>" + TextHelper::ColorizeText(LevelInfoMessageTextColor, heading) + "\n\n<size=75%>" + text;
    };
    const TranslationSystem& texts = TranslationSystem::Instance();
    // The mode's name makes two keys: a mode named X reads UIEvent_X for the heading and
    // UIEvent_X_Description for the text. A new mode needs both.
    const std::string mode = "UIEvent_" + NameOf(card->EventData->Mode);
    // The goal is put into both texts, in the form that the second argument of EventGoal selects.
    std::string message = paragraph(texts.FormatString(mode, {EventGoal(*card->EventData)}),
                                    texts.FormatString(mode + "_Description", {EventGoal(*card->EventData, true)}));
    // Each mutator adds its own heading and description under keys built the same way. Without
    // mutators the message is just the paragraph on the mode.
    for (Data::Event::Mutators mutator : card->EventData->Mutators) {
        const std::string rule = "Mutator_" + NameOf(mutator);
        message += "\n\n\n" + paragraph(texts.GetString(rule), texts.GetString(rule + "_Description"));
    }
    UIPopupContainer::Instance()->PopupMessage->Show(message);
}

void UILevels::OnEventTicketsPressed() {
    const UILevelsItem* card = SelectedItem();
    // The flag is true for a daily event; any other kind of event passes false.
    if (card && card->IsEvent()) RunUi::Current().ShowTicketsPopup(card->IsEventOf(Data::Event::EventType::Daily));
}

void UILevels::OnEventRewardsPressed() {
    const UILevelsItem* card = SelectedItem();
    if (card && card->IsEvent()) UIPopupContainer::Instance()->PopupEventRewards->Show(card->EventData);
}
