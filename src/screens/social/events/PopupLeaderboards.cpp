/*
 * Shows ranked rows for a level or an event and lets the player switch between all players and
 * friends, and between the present event and the previous one. ShowLeaderboard makes fresh boards
 * and fills the first from the rows it is given. SetFilter and ToggleCurrentPreviousEvent move two
 * flags, from which ShownBoard picks the board to draw. A board without entries is requested, and
 * its reply goes through Populate, which completes the rows and draws them if that board is still
 * shown. OnFrame then adds the remaining rows in batches.
 */
#include "screens/social/events/PopupLeaderboards.h"

#include "backend/request/EventRequests.h"
#include "backend/user/FailurePopup.h"
#include "foundation/TimeHelper.h"
#include "level/run/LevelManager.h"
#include "metagame/social/FriendManager.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "screens/social/SocialScreens.h"
#include "screens/social/events/BoardEntries.h"
#include "screens/social/events/EventHeader.h"
#include "screens/social/events/UILeaderboardEntry.h"

COMPONENT(PopupLeaderboards, PopupBase, LabelTitle, PanelFilters, BoardEntryContainer, EntryTemplate, LabelCurrentRank,
          PanelLeaderboardSwitcher, ButtonPrevious, ButtonCurrent, LabelDate, GlobalButton, FriendButton, LabelType,
          ImageTitleBackgroundNormal, ImageTitleBackgroundEvent, LabelLevelName, EmptyNote, EmptyNoteText, OnFilterAll,
          OnFilterFriends, ToggleCurrentPreviousEvent)

using namespace SocialScreens;

void PopupLeaderboards::ShowLeaderboard(const Rows& entries, const LevelData* levelData,
                                        EventManager::Event eventData) {
    CurrentEvent = eventData;
    PreviousEvent = eventData ? EventManager::Instance()->GetPreviousEvent(eventData->Type) : nullptr;
    // An event must not count as its own predecessor; without a previous event the switcher is
    // hidden below.
    if (PreviousEvent && PreviousEvent->GUID == eventData->GUID) PreviousEvent = nullptr;
    _current = BoardsOf(CurrentEvent);
    _previous = BoardsOf(PreviousEvent);
    _isFriends = false;
    _isCurrent = true;
    // Rows of the last opening must go before the next batch is made, since CreateMoreEntries
    // takes their number as the index of the next entry.
    CleanBoardEntries();
    Show();

    LabelTitle->Text = eventData ? "UIEvent_Leaderboards" : "UILevel_FriendLeaderboard";
    SetNormalLevelInfo(levelData);
    SetEventLevelInfo();
    LabelType->Node().SetActive(eventData != nullptr);
    LabelType->Text = "UIEvent_GlobalLeaderboard";
    LabelCurrentRank->SetText("---");
    PanelFilters->SetActive(eventData && !FriendManager::Instance()->Friends().empty());
    PanelLeaderboardSwitcher->SetActive(PreviousEvent != nullptr);
    // Both flags were just reset, so this is the all-players board of the present event, or the
    // level's board.
    Populate(ShownBoard(), entries);
}

void PopupLeaderboards::OnFrame() {
    GlobalButton->OverrideIsPressedDown = !_isFriends;
    FriendButton->OverrideIsPressedDown = _isFriends;
    ButtonPrevious->Interactable = _isCurrent;
    ButtonCurrent->Interactable = !_isCurrent;
    CreateMoreEntries();
}

// ---- which board -----------------------------------------------------------------------------------

PopupLeaderboards::Boards PopupLeaderboards::BoardsOf(const EventManager::Event& event) {
    return {std::make_shared<Board>(Board{event, false}), std::make_shared<Board>(Board{event, true})};
}

// For example, _isCurrent false with _isFriends true gives _previous.Friends. The reference points
// into this popup, so code that must remember a board across a wait copies the pointer.
const std::shared_ptr<PopupLeaderboards::Board>& PopupLeaderboards::ShownBoard() const {
    const Boards& boards = _isCurrent ? _current : _previous;
    return _isFriends ? boards.Friends : boards.AllPlayers;
}

void PopupLeaderboards::SetNormalLevelInfo(const LevelData* levelData) {
    ImageTitleBackgroundNormal->SetActive(levelData != nullptr);
    if (levelData) LabelLevelName->SetText(LevelManager::Instance()->TitleOf(levelData->GUID));
}

void PopupLeaderboards::SetEventLevelInfo() {
    const EventManager::Event& event = ShownBoard()->Event;
    ImageTitleBackgroundEvent->SetEventLevelInfo(event.get());
    if (event) LabelDate->SetText(ShortDate(TimeHelper::FromMilliseconds(double(event->StartDate)).ToLocal()));
}

void PopupLeaderboards::SetFilter(bool isFriends) {
    _isFriends = isFriends;
    LabelType->Text = isFriends ? "UILevel_FriendLeaderboard" : "UIEvent_GlobalLeaderboard";
    const std::shared_ptr<Board>& board = ShownBoard();
    // A filled board is drawn again without a request. An empty one is asked for, whether its
    // reply is still out, failed or held no rows.
    if (!board->Entries.empty()) return PopulateEntries(*board);
    CleanBoardEntries();
    Request(board);
}

void PopupLeaderboards::ToggleCurrentPreviousEvent() {
    _isCurrent = !_isCurrent;
    // The fail path sets _isCurrent back to true, so the missing event is not used any further.
    if (!ShownBoard()->Event) return OnPreviousLeaderboardFail();
    SetEventLevelInfo();
    SetFilter(_isFriends);
}

// The board must have an event, which is dereferenced here. Both callbacks hold the board itself,
// so a reply still finds the one it was asked for after a switch or a new opening.
void PopupLeaderboards::Request(const std::shared_ptr<Board>& board) {
    auto populate = [this, board](const Rows& rows) { Populate(board, rows); };
    auto onFailed = [this, board](const Failure& failure) {
        // A failure matters only for the board on view, while a successful reply is kept in its
        // board even when another is shown.
        if (board != ShownBoard() || !IsVisible()) return;
        if (!_isCurrent) return OnPreviousLeaderboardFail();
        Log::Warning("{}", board->IsFriends ? "Failed to retrieve Daily Leaderboard data"
                                            : "Failed to retrieve Leaderboard data");
        ShowNote("BackendError_" + std::to_string(int(failure.Code)));
    };
    EventManager::Instance()->RequestLeaderboard(*board->Event, board->IsFriends, {this, populate}, {this, onFailed});
}

// Returns to the present event and keeps the chosen filter. SetFilter redraws that board if it has
// rows and requests it otherwise.
void PopupLeaderboards::OnPreviousLeaderboardFail() {
    Popups().AddPopupToDisplayStack(this);
    Popup({FailureCodes::LevelLeaderboard_FailedToFindEntry, {}});
    _isCurrent = true;
    SetEventLevelInfo();
    SetFilter(_isFriends);
}

// ---- its rows --------------------------------------------------------------------------------------

// The container runs the task, which must go on while a message stands in this popup's place.
void PopupLeaderboards::Populate(const std::shared_ptr<Board>& board, const Rows& rows) {
    Popups().StartTask(PopulateRoutine(board, rows));
}

// Takes its arguments by value because it can be suspended: the caller's rows may be gone by the
// time it resumes.
Task PopupLeaderboards::PopulateRoutine(std::shared_ptr<Board> board, Rows rows) {
    while (!EventManager::Instance()->IsGuestEventInfoReady()) co_await RealSeconds(0.1f);
    // Stored before the check below, so a board that arrives out of view is ready when the player
    // switches to it.
    board->Entries = CompleteBoard(rows, board->Event.get(), board->IsFriends);
    if (board == ShownBoard()) PopulateEntries(*board);
}

// The board passed in must be the shown one, since CreateMoreEntries reads ShownBoard. Only the
// first batch is made here.
void PopupLeaderboards::PopulateEntries(const Board& board) {
    CleanBoardEntries();
    CreateMoreEntries();
    // Cleaning hides the note, so this has to come after it.
    if (board.Entries.empty()) ShowNote("UIEvent_BoardEmpty");

    const auto own = std::ranges::find(board.Entries, Meta::PlayerID(), &LeaderboardEntry::UserId);
    // A player without an entry gets the text for rank 0.
    LabelCurrentRank->SetText(EventManager::GetRankString(own == board.Entries.end() ? 0 : own->Rank));
}

void PopupLeaderboards::CreateMoreEntries() {
    const Board& board = *ShownBoard();
    // The number of rows made is also the index of the next entry: after 3 rows of 5 comes
    // Entries[3], and once 5 are made the loop does nothing.
    for (int made = 0; made < RowsPerFrame && _entries.size() < board.Entries.size(); ++made)
        CreateEntryUI(board, board.Entries[_entries.size()]);
}

void PopupLeaderboards::CreateEntryUI(const Board& board, const LeaderboardEntry& entry) {
    UILeaderboardEntry& row = *_entries.emplace_back(Clone(EntryTemplate, &BoardEntryContainer->Node()));
    if (board.Event)
        row.InitializeEventEntry(entry, board.Event, board.IsFriends);
    else
        row.InitializeLevelEntry(entry);
}

void PopupLeaderboards::ShowNote(std::string_view textKey) {
    EmptyNoteText->Text = textKey;
    EmptyNote->SetActive(true);
}

void PopupLeaderboards::CleanBoardEntries() {
    // Clearing the list sets the next index back to 0 and leaves no reference to a destroyed row.
    for (UILeaderboardEntry* row : _entries) Destroy(&row->Node());
    _entries.clear();
    EmptyNote->SetActive(false);
    ScrollToTop(*BoardEntryContainer);
}
