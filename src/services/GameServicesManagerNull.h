/*
 * Implements IGameServicesManager with constant answers and commands that drop their arguments, so
 * callers can use the interface without a branch for such platforms. It holds no state: calls may
 * come in any order, and no call changes a later answer.
 */
#pragma once
#include "engine/core/Log.h"
#include "foundation/Engine.h"
#include "platform/GameServices.h"

// A platform without game services: ready at once, never signed in. "gameServices": false in the settings takes it.
class GameServicesManagerNull final : public IGameServicesManager {
public:
    void InitPlatformServices() override {}
    void FetchOnlineData() override {}
    void FrameUpdate() override {}
    // True even before InitPlatformServices is called, so code that waits for the services goes on
    // at once.
    bool ArePlatformServicesInited() override { return true; }
    void Login() override {}
    void Logout() override {}
    bool IsConnected() override { return false; }
    // False together with IsConnected: Login starts no attempt that a caller could wait for.
    bool IsConnecting() override { return false; }
    bool IsPlayerAuthenticated() override { return false; }
    // Empty, like the advertising ID below, so callers must cope with a missing name.
    std::string GetPlayerName() override { return {}; }
    bool IsTVPlatform() override { return false; }
    std::string GetAdvertisingId() override { return {}; }
    void ShareNativePicture(const Picture&) override {}
    // The one command that leaves a trace: it writes to the log and returns normally, so the
    // caller learns of no failure.
    void SendEmail(const std::string&, const std::string&, const std::vector<std::string>&, const Picture&) override {
        Log::Info("Email could not been send.");
    }
    void OnAppPause(bool) override {}
    // Tells callers not to count on cloud saves; the load and save below return without a result
    // or a callback.
    bool HasCloudFeature() override { return false; }
    bool IsCloudInited() override { return false; }
    void LoadCloudSaveGame(const std::string&) override {}
    void SaveCloudSaveGame(const std::string&, const std::string&, const std::string&, const Picture&,
                           int64_t) override {}
    void ShowAchievementsUI() override {}
    void ResetAchievements() override {}
    void PostAchievement(const GameServicesAchievement&, int, int) override {}
    void ShowLeaderboardsUI() override {}
    void ShowLeaderboard(const std::string&) override {}
    void SendLeaderboardScore(const std::string&, int64_t) override {}
    void FetchLeaderboardScoresOnline(const std::string&, int) override {}
    // The leaderboard comes by reference and is left just as the caller passed it.
    void FillLeaderboardsWithScores(GameServicesLeaderboard&) override {}
    void RequestNotificationPermissions() override {}
    // Nothing is scheduled, which is why the cancel and clear methods below have nothing to undo.
    void ScheduleLocalNotification(DateTime, const std::string&, bool, int) override {}
    void CancelAllLocalNotifications() override {}
    void ClearLocalNotifications() override {}
    void CancelCloseNotifications(int64_t) override {}
};
