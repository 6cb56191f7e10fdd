#pragma once
#include "backend/records/Equipment.h"
#include "presentation/windows/UIWindow.h"
#include "screens/main/profile/UIAchievement.h"

class ActionButtonVisual;
class UIAutoScrollRect;
class UIEquipmentStat;

// One long page about the player: who he is, what his equipment makes of the pair, and what he has achieved.
class UIPlayerInfo : public UIWindow {
public:
    using AchievementMap = Data::OrderedMap<int, UIAchievement::Record>;  // by statistic

    Ref<RichTextLabel> PlayerName, LevelText, ChangeNameButtonText;
    Ref<Image> TorvekSkinImage, LunsaSkinImage;
    Ref<Button> ChangeNameButton;
    Ref<SceneObject> ProfilePanel;  // the parent of each panel is a section of the page
    Vector2 ProfileScrollOffset{0, 0};
    Ref<RichTextLabel> TimePlayed, BestDistance, BestDailyRank, BestWeeklyRank;
    Ref<RichTextLabel> FavouriteTorvekSkinName, FavouriteLunsaSkinName;
    Ref<Image> FavouriteTorvekImage, FavouriteLunsaImage;

    Ref<SceneObject> StatsPanel;
    Vector2 StatsScrollOffset{0, 0};
    Ref<UIEquipmentStat> StatTemplate;
    Ref<SceneObject> TorvekStatsPanel, LunsaStatsPanel;

    Ref<SceneObject> AchievementsPanel;  // its first child is the head line
    Vector2 AchievementScrollOffset{0, 0};
    Ref<UIAchievement> AchievementTemplate;
    Ref<SceneObject> ClaimAllButton;
    Ref<::UIAutoScrollRect> UIAutoScrollRect;
    Ref<SceneObject> NotificationAchievements;
    Ref<SceneObject> NotificationProfile;  // the same badge, on the way here
    Ref<ActionButtonVisual> TabProfile, TabStats, TabAchievements;

    void UpdatePlayerProfile();
    void UpdatePlayerEquipmentStats();
    void UpdateAchievements(const AchievementMap& achievements);
    bool ShouldShowAchievementUI(const UIAchievement::Record& record) const;
    void OnUserUpdated();

    void ClaimAll();
    void ChangeName();
    void ScrollToPlayerProfile() { ScrollTo(*ProfilePanel, ProfileScrollOffset); }
    void ScrollToStatsPanel() { ScrollTo(*StatsPanel, StatsScrollOffset); }
    void ScrollToAchievementsPanel() { ScrollTo(*AchievementsPanel, AchievementScrollOffset); }
    void Back() override;

    void OnFrame() override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Redraw();
    void ShowCurrentSkins();
    void ShowRecords();
    void ShowFavouriteSkins();

    UIEquipmentStat& StatRow(Data::Equipment::Stats stat, SceneObject& panel);
    static void OrderStats(SceneObject& panel);
    void OrderAchievements();

    void UpdateNotification();
    Task ScrollToWaitingReward();
    void ScrollTo(SceneObject& panel, Vector2 offset);
    void UpdateTabs();

    Data::OrderedMap<int, Ref<UIAchievement>> _achievementUIs;  // by statistic
    double _lastAchievementNotificationTime = 0;                // real seconds
    int _changeNamePrice = 0;
    Data::OrderedMap<int, Ref<UIEquipmentStat>> _stats;  // by stat
};
