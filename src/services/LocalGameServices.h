/*
 * Declares a game services manager that works from a record in memory and on disk, while other
 * services handle the account and the device. State is read and saved as a whole; the two flags
 * beside it are not saved and start afresh with each object. Methods with an empty body accept the
 * call and change nothing.
 */
#pragma once
#include "engine/data/OrderedMap.h"
#include "foundation/Engine.h"
#include "platform/GameServices.h"

// Achievements and best scores of this data folder, shown as plain lists; the account is that of Google
// Play.
class LocalGameServices final : public IGameServicesManager {
public:
    LocalGameServices();

    void InitPlatformServices() override;
    void FetchOnlineData() override;
    void FrameUpdate() override;
    bool ArePlatformServicesInited() override { return _isInitialized; }
    void Login() override;
    void Logout() override;
    bool IsConnected() override { return _isInitialized; }  // keeping them takes no account
    // Stays false even during the pause inside Login, so a caller cannot tell from it that a login
    // is under way.
    bool IsConnecting() override { return false; }
    // Stricter than IsConnected, since the account must be connected too. After Logout the two can
    // differ.
    bool IsPlayerAuthenticated() override;
    std::string GetPlayerName() override;
    bool IsTVPlatform() override { return false; }
    std::string GetAdvertisingId() override;
    void ShareNativePicture(const Picture& texture) override;
    void SendEmail(const std::string& subject, const std::string& body, const std::vector<std::string>& recipients,
                   const Picture& texture) override;
    void OnAppPause(bool pause) override;
    bool HasCloudFeature() override { return true; }
    bool IsCloudInited() override { return true; }
    void LoadCloudSaveGame(const std::string& key) override {}  // nobody takes the result
    // Only the key and the data are used; description, cover and played time are dropped.
    void SaveCloudSaveGame(const std::string& key, const std::string& data, const std::string& description,
                           const Picture& cover, int64_t playedTime) override;
    void ShowAchievementsUI() override;
    void ResetAchievements() override {}
    void PostAchievement(const GameServicesAchievement& achievement, int progress, int steps) override;
    void ShowLeaderboardsUI() override;
    void ShowLeaderboard(const std::string& id) override;
    void SendLeaderboardScore(const std::string& id, int64_t score) override;
    void FetchLeaderboardScoresOnline(const std::string& id, int scoreCount) override {}
    void FillLeaderboardsWithScores(GameServicesLeaderboard& leaderboard) override {}
    void RequestNotificationPermissions() override {}
    void ScheduleLocalNotification(DateTime time, const std::string& message, bool useSound, int badgeCount) override;
    void CancelAllLocalNotifications() override;
    void ClearLocalNotifications() override;
    void CancelCloseNotifications(int64_t ticks) override {}

    struct Achievement {
        // The sum of the progress posted. A post that meets the goal by itself, as with a single
        // step, sets IsReached without adding here, so this can be 0 for a reached achievement.
        int Steps = 0;
        // Once set, later posts return early and leave the entry alone.
        bool IsReached = false;
    };
    struct State {
        OrderedMap<std::string, Achievement> Achievements;  // by identifier
        // Best score by leaderboard identifier, in hundredths; SendLeaderboardScore only raises
        // it.
        OrderedMap<std::string, int64_t> Scores;
    };
    // Refers to the live state, which FetchOnlineData replaces, so pointers to entries should not
    // be held across that call.
    const State& Kept() const { return _state; }

private:
    void Save() const;
    std::pair<std::string, std::string> ScoreLine(const GameServicesLeaderboard& board) const;

    bool _isInitialized = false;
    bool _fetchOnlineData = true;  // once, after the first sign-in
    State _state;
};
