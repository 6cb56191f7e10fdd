#pragma once
#include "backend/user/Currencies.h"
#include "level/run/LevelManager.h"
#include "presentation/windows/UIWindow.h"

class ActionButtonVisual;
class AnimatedContent;
class CarouselScrollView;
class TranslatedText;
class UILevelsItem;
class UILevelsRightSideMenu;

// Where runs begin: a carousel of the levels and the two events, and around it all about the card in focus.
class UILevels : public UIWindow, public ILevelManagerListener {
public:
    Ref<UILevelsItem> LevelsItemTemplate;
    Ref<ActionButtonVisual> ButtonLevels, ButtonEvents;  // the header's tabs
    Ref<SceneObject> NotificationLevels, NotificationEvents;
    Ref<Image> ImageBackGlow;
    Ref<UILevelsRightSideMenu> RightSideMenu;
    Ref<CarouselScrollView> Carousel;
    float SpeedScrollToSections = 1, SpeedScrollChestLevel = 1;  // times the carousel's own

    Ref<Image> ImageEventBanner;
    Ref<RichTextLabel> LabelEventTime, LabelEventType, LabelLevelTitle, LabelLevelSubtitle, LabelPlayButton;
    Ref<Image> ImageTitleBackgroundNormal, ImageTitleBackgroundEvent;
    Ref<SceneObject> ButtonLevelInfo;
    Color LevelInfoMessageTextColor = White;  // of its headings
    Ref<SceneObject> PanelEventButtons;
    Ref<Image> ButtonRewards;
    Ref<RichTextLabel> ButtonRewardsLabel;
    Ref<AnimationUnit> AnimationTitleBanner;

    Ref<SceneObject> PanelBestScore;
    Ref<Image> ImageScoreType;
    std::shared_ptr<Sprite> SpriteScoreTypeSurvival, SpriteScoreTypeRace, SpriteScoreTypeTimed;
    Ref<TranslatedText> LabelBestScoreHeader;
    Ref<RichTextLabel> LabelBestScore;
    Ref<SceneObject> PanelRank;
    Ref<RichTextLabel> LabelRank;
    Ref<Button> LevelLeaderboardButton;

    Ref<AnimatedContent> UICurrencyDailyTicket, UICurrencyWeeklyTicket;
    Ref<Button> ButtonPlay;
    Ref<AnimationUnit> AnimationPlayButtonJump;
    Ref<SceneObject> TutorialHighlightButtonPlay, PlayButtonNotification;

    bool DisplayLootBoxReward = true;  // cards show the chest that waits in their level

    UILevelsItem* SelectedItem() const;  // in focus, or none
    UILevelsItem* ComingItem() const;    // that the carousel is on its way to, else the one in focus
    // The carousel rests on a level, or is on its way to one.
    bool IsDisplayingNormalLevels() const { return _isDisplayingNormalLevels; }

    // ---- for the card in focus, in UILevelsActions.cpp ----
    void StartGame();
    void OpenLeaderboard();
    void LevelInfoClicked();
    void OnEventRewardsPressed();
    void OnEventTicketsPressed();
    void Back() override;
    void Submit() override;  // as the play button

    // ---- these show the screen too, in UILevelsCards.cpp ----
    bool TryScrollToFirstLootBoxLevel(bool animateMoveToItem);  // false: no level holds a chest
    void ScrollToFirstLootBoxLevel();                           // or else to the first one
    void ScrollToFirstLevel(bool animatePlayDiorama);
    void ScrollToLevelByTheme(ThemeManager::ThemeType theme);
    // Without such a card, these do nothing.
    void ScrollToEvent(Data::Event::EventType eventType, bool animatePlayDiorama);
    void ScrollToDailyEvent() { ScrollToEvent(Data::Event::EventType::Daily, false); }
    void ScrollToWeeklyEvent() { ScrollToEvent(Data::Event::EventType::Weekly, false); }
    void ScrollToUnlockedLevel();  // the one that the player's level opens

    void LevelsUpdated() override { CreateLevelItems(true); }

    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

protected:
    void OnShow() override;

private:
    static constexpr std::string_view BestDistanceText = "Common_BestDistance", BestScoreText = "Common_BestScore";

    struct ButtonLook {
        std::shared_ptr<Sprite> Ground;
        Selectable::Pictures States;
        std::shared_ptr<TextStyle> Style;
        Color Ink;
    };

    // ---- in UILevels.cpp ----
    void UpdateCurrentLevel();
    void DrawTitle(const UILevelsItem& card);
    void DrawButtons(const UILevelsItem& card);
    void ForgetTitle() { _lastSelectedItem = nullptr; }
    void UpdateMenuBarButtons();
    void UpdateInputs();
    void UpdateEventTimeRemaining();
    void FollowLevelUp();
    static bool AreLevelsOpen();

    // ---- in UILevelsCards.cpp ----
    void CreateLevelItems(bool forceUpdate);
    void CreateEventItems();
    UILevelsItem& CreateItem();
    void SortItems();
    UILevelsItem* FindLevelItem(const std::function<bool(const UILevelsItem&)>& condition) const;
    UILevelsItem* FindEventItem(Data::Event::EventType type) const;
    void ScrollToSection(UILevelsItem* card, bool animatePlayDiorama);

    // ---- in UILevelsActions.cpp ----
    void OpenLevelLeaderboard(const std::shared_ptr<LevelData>& level);
    void OpenEventLeaderboard(const std::shared_ptr<Data::Event::EventData>& event);

    // ---- in UILevelsScores.cpp ----
    void DrawLevelBestScore(const LevelData& level);
    void UpdateEventScore();
    void DressRewardsButton(Data::CelebrationType celebration);
    void DrawEventBestScore(Data::Event::Mode mode);
    void DrawEventRank(const Data::Event::EventData& event);
    void UpdateLevelsBadge();
    void UpdateEventBadges();
    void ShowEventResults();
    void ShowInstantReward();
    void ClaimInstantReward(const std::string& rewardID, CurrencyUpdateReason reason);

    std::vector<Ref<UILevelsItem>> _levelItems;  // in the order of the level list
    std::vector<Ref<UILevelsItem>> _eventItems;
    int _nonPlayableLevelCount = 0;
    double _lastTimeUpdatedEventItems = -1;

    // What was last drawn.
    Ref<UILevelsItem> _lastSelectedItem;
    bool _wasUnlocked = false;
    double _lastEventBestScore = -1;
    int64_t _lastEventBestRank = -1, _totalEventPlayer = -1;

    ButtonLook _everydayRewardsButton;
    bool _hasLeveledUp = false;
    bool _isSweatHeld = false;  // since it was pressed on this screen
    float _leftRepeat = 0, _rightRepeat = 0;
    bool _isDisplayingNormalLevels = true;
};
