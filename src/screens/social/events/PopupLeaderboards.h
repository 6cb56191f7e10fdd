#pragma once
#include "metagame/events/EventManager.h"
#include "presentation/windows/PopupBase.h"

class ActionButtonVisual;
class EventHeader;
struct LevelData;
class TranslatedText;
class UILeaderboardEntry;

// The friends' board of a level, or the four boards of an event: of all players or of friends, this time or last.
class PopupLeaderboards : public PopupBase {
public:
    using Rows = EventManager::Rows;

    Ref<TranslatedText> LabelTitle, LabelType;
    Ref<SceneObject> PanelFilters, PanelLeaderboardSwitcher;
    Ref<Rectangle> BoardEntryContainer;
    Ref<UILeaderboardEntry> EntryTemplate;
    Ref<RichTextLabel> LabelCurrentRank, LabelDate;
    Ref<Button> ButtonPrevious, ButtonCurrent;
    Ref<ActionButtonVisual> GlobalButton, FriendButton;
    Ref<EventHeader> ImageTitleBackgroundEvent;
    Ref<SceneObject> ImageTitleBackgroundNormal;
    Ref<RichTextLabel> LabelLevelName;  // on that
    Ref<SceneObject> EmptyNote;
    Ref<TranslatedText> EmptyNoteText;

    EventManager::Event CurrentEvent, PreviousEvent;  // of its kind; none on a level's board

    // With the first board, which the caller has fetched; of a level or of an event.
    void ShowLeaderboard(const Rows& entries, const LevelData* levelData, EventManager::Event eventData);

    void OnFilterAll() { SetFilter(false); }
    void OnFilterFriends() { SetFilter(true); }
    void ToggleCurrentPreviousEvent();

    void OnFrame() override;

private:
    // Each opening has its own, so that a late reply fills a board that nobody shows.
    struct Board {
        EventManager::Event Event;  // none: of a level
        bool IsFriends = false;
        std::vector<LeaderboardEntry> Entries;  // the best first; empty until it is complete
    };
    struct Boards {
        std::shared_ptr<Board> AllPlayers, Friends;
    };
    static Boards BoardsOf(const EventManager::Event& event);
    const std::shared_ptr<Board>& ShownBoard() const;

    void SetNormalLevelInfo(const LevelData* levelData);  // none: an event's board
    void SetEventLevelInfo();
    void SetFilter(bool isFriends);
    void Request(const std::shared_ptr<Board>& board);
    void OnPreviousLeaderboardFail();
    void ShowNote(std::string_view textKey);

    void Populate(const std::shared_ptr<Board>& board, const Rows& rows);
    Task PopulateRoutine(std::shared_ptr<Board> board, Rows rows);
    void PopulateEntries(const Board& board);
    void CreateMoreEntries();
    void CreateEntryUI(const Board& board, const LeaderboardEntry& entry);
    void CleanBoardEntries();

    bool _isFriends = false, _isCurrent = true;
    Boards _current = BoardsOf(nullptr), _previous = BoardsOf(nullptr);
    std::vector<Ref<UILeaderboardEntry>> _entries;
};
