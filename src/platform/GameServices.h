#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Time.h"
#include "engine/render/Assets.h"
#include "platform/Service.h"

// An achievement under the game's own name, with its identifier at the platform.
struct GameServicesAchievement {
    std::string Name, GPGSId;
    int Steps = 0;        // up to 1: reached at once
    std::string Title;    // key of a text, for a platform that has no name of its own for it
    int TitleNumber = 0;  // its {0}

    const std::string& Id() const { return GPGSId; }
};

struct GameServicesLeaderboard {
    struct Entry {
        std::string Name;
        int64_t Value = 0;
    };
    std::string Name, GPGSId;
    std::string Title;  // as of an achievement
    std::vector<std::shared_ptr<Entry>> Entries;

    const std::string& Id() const { return GPGSId; }
    void CopyFromLeaderboard(const GameServicesLeaderboard& source) { *this = source; }
};

// The lists of the content, "services/achievements" and "services/leaderboards". Names match exactly.
class AchievementsData : public engine::Asset {
public:
    std::vector<GameServicesAchievement> Achievements;
    const GameServicesAchievement* GetAchievementById(std::string_view id) const;
    const GameServicesAchievement* GetAchievementByName(std::string_view name) const;
};
class LeaderboardsData : public engine::Asset {
public:
    std::vector<GameServicesLeaderboard> Leaderboards;
    const GameServicesLeaderboard* GetLeaderboardById(std::string_view id) const;
    const GameServicesLeaderboard* GetLeaderboardByName(std::string_view name) const;
};

// The platform's own services around a game: account, achievements, boards, saved games, reminders.
class IGameServicesManager : public Service<IGameServicesManager> {
public:
    using Picture = std::shared_ptr<engine::Texture>;

    virtual ~IGameServicesManager() = default;
    virtual void InitPlatformServices() = 0;
    virtual void FetchOnlineData() = 0;
    virtual void FrameUpdate() = 0;  // every frame
    virtual bool ArePlatformServicesInited() = 0;
    virtual void Login() = 0;
    virtual void Logout() = 0;
    virtual bool IsConnected() = 0;
    virtual bool IsConnecting() = 0;
    virtual bool IsPlayerAuthenticated() = 0;
    virtual std::string GetPlayerName() = 0;
    virtual bool IsTVPlatform() = 0;
    virtual std::string GetAdvertisingId() = 0;  // empty when refused
    virtual void ShareNativePicture(const Picture& texture) = 0;
    virtual void SendEmail(const std::string& subject, const std::string& body,
                           const std::vector<std::string>& recipients, const Picture& texture) = 0;
    virtual void OnAppPause(bool pause) = 0;
    virtual bool HasCloudFeature() = 0;
    virtual bool IsCloudInited() = 0;
    virtual void LoadCloudSaveGame(const std::string& key) = 0;
    virtual void SaveCloudSaveGame(const std::string& key, const std::string& data, const std::string& description,
                                   const Picture& cover, int64_t playedTime) = 0;
    virtual void ShowAchievementsUI() = 0;
    virtual void ResetAchievements() = 0;
    virtual void PostAchievement(const GameServicesAchievement& achievement, int progress, int steps) = 0;
    virtual void ShowLeaderboardsUI() = 0;
    virtual void ShowLeaderboard(const std::string& id) = 0;
    virtual void SendLeaderboardScore(const std::string& id, int64_t score) = 0;
    virtual void FetchLeaderboardScoresOnline(const std::string& id, int scoreCount) = 0;
    virtual void FillLeaderboardsWithScores(GameServicesLeaderboard& leaderboard) = 0;
    virtual void RequestNotificationPermissions() = 0;
    virtual void ScheduleLocalNotification(engine::DateTime time, const std::string& message, bool useSound,
                                           int badgeCount) = 0;
    virtual void CancelAllLocalNotifications() = 0;
    virtual void ClearLocalNotifications() = 0;  // from the tray, and the badge
    virtual void CancelCloseNotifications(int64_t ticks) = 0;
};
