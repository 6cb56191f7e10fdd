#pragma once
#include <functional>

#include "engine/core/Notice.h"
#include "foundation/Singleton.h"
#include "platform/GameServices.h"

// The game's way to the platform's account, achievements, boards, saved games and reminders. Achievements and
// boards go by the game's own names here. It outlives all scenes.
class GameServicesManager : public Singleton<GameServicesManager> {
public:
    using Picture = IGameServicesManager::Picture;

    std::shared_ptr<::LeaderboardsData> LeaderboardsData;
    std::shared_ptr<::AchievementsData> AchievementsData;
    bool LoadLearboardsOnAppResume = true;
    bool LoadAchievementsOnAppResume = true;
    bool LoadSaveGamesOnAppResume = true;  // for a platform that keeps them
    int DefaultLeaderboardScoreCount = 20;
    std::string GoogleSaveGameKey = "save_game";

    // ---- account and device ----
    bool ArePlatformServicesInited() const { return Platform().ArePlatformServicesInited(); }
    void Login() { Platform().Login(); }  // success shows only in IsConnected
    Task StartLogin();                    // a second later
    void Logout() { Platform().Logout(); }
    bool IsConnected() const { return Platform().IsConnected(); }
    bool IsDisconnected() const { return !IsConnected(); }
    bool IsConnecting() const { return Platform().IsConnecting(); }
    bool IsPlayerAuthenticated() const { return Platform().IsPlayerAuthenticated(); }
    std::string GetPlayerName() const { return Platform().GetPlayerName(); }
    void FetchOnlineData();
    bool IsTVPlatform() const { return Platform().IsTVPlatform(); }
    std::string GetAdvertisingId() const;  // the device's, or one that the game has made up once
    void ShareNativePicture(const Picture& texture) { Platform().ShareNativePicture(texture); }
    void ShareNativeScreenshot();

    // ---- achievements and boards: unknown names and players who are not signed in are passed over ----
    void PostAchievement(std::string_view name, int progress = 1, int overrideSteps = 0);
    void ShowAchievementUI() { Platform().ShowAchievementsUI(); }
    void ResetAchievements() { Platform().ResetAchievements(); }
    void SendLeaderboardScore(std::string_view leaderboardName, int64_t score);
    void ShowLeaderboardsUI() { Platform().ShowLeaderboardsUI(); }
    void ShowLeaderboard(std::string_view leaderboardName);
    void FetchLeaderboardsScoresOnline();
    void FetchLeaderboardScoresOnline(std::string_view name);
    std::optional<GameServicesLeaderboard> GetLeaderboard(std::string_view name) const;

    // ---- saved games ----
    bool HasCloudFeature() const { return Platform().HasCloudFeature(); }
    const std::string& GetMainCloudSaveGameKey() const { return GoogleSaveGameKey; }
    void LoadCloudSaveGame(const std::string& key);
    void SaveCloudSaveGame(const std::string& key, const std::string& data, const std::string& description,
                           const Picture& cover, int64_t playedTime);
    Notice<> OnCloudDataSaved, OnCloudDataLoaded;
    void EmitOnCloudDataSaved() { OnCloudDataSaved(); }  // for a platform that tells
    void EmitOnCloudDataLoaded() { OnCloudDataLoaded(); }

    // ---- reminders ----
    void RequestNotificationPermissions() { Platform().RequestNotificationPermissions(); }
    void ScheduleLocalNotification(DateTime time, const std::string& message, bool useSound, int badgeCount) {
        Platform().ScheduleLocalNotification(time, message, useSound, badgeCount);
    }
    void CancelAllLocalNotifications() { Platform().CancelAllLocalNotifications(); }
    void ClearLocalNotifications() { Platform().ClearLocalNotifications(); }
    void CancelCloseNotifications(int64_t ticks) { Platform().CancelCloseNotifications(ticks); }

    void AddAction(std::function<void()> function, float delay);  // seconds of real time

    void OnStart() override { Platform().InitPlatformServices(); }
    void OnFrame() override;
    void OnAppPaused(bool paused) override;

private:
    struct DelayedAction {
        std::function<void()> Function;
        float Delay;
    };
    static IGameServicesManager& Platform() { return IGameServicesManager::Current(); }
    const GameServicesLeaderboard* FindLeaderboard(std::string_view name) const;

    std::vector<DelayedAction> _actions;
};
