/*
 * Keeps achievement progress and best scores in one record on disk, and passes sign-in, sharing,
 * mail and reminders on to the platform services. The constructor reads the record,
 * PostAchievement and SendLeaderboardScore change and save it, and the Show methods join it with
 * resource data into lists for ServicePanel. InitPlatformServices has to succeed before a player
 * counts as authenticated; the first FrameUpdate after that reads the record again.
 */
#include "services/LocalGameServices.h"

#include "backend/request/SocialServices.h"
#include "engine/core/Log.h"
#include "engine/data/Digest.h"
#include "engine/data/KeptRecord.h"
#include "engine/data/Resources.h"
#include "services/ServicePanel.h"
#include "platform/Device.h"
#include "platform/Notifications.h"
#include "platform/SignIn.h"
#include "presentation/localization/TranslationSystem.h"
#include "startup/analytics/ShopLogger.h"
#include "startup/services/GameServicesManager.h"

RECORD(LocalGameServices::Achievement, void, Steps, IsReached)
RECORD(LocalGameServices::State, void, Achievements, Scores)

namespace {

namespace GooglePlay = SocialServices::GooglePlay;

const char* const GameServicesFile = "game_services.json";
constexpr int MostSteps = 10'000;  // above it the game counts by itself and posts the sum

SignIn& Account() { return SignIn::Of(SignIn::Provider::GooglePlay); }

std::string Words(std::string_view key) { return TranslationSystem::Instance().GetString(key); }

}  // namespace

LocalGameServices::LocalGameServices() : _state(ReadKept<State>(GameServicesFile)) {}
void LocalGameServices::Save() const { Keep(GameServicesFile, _state); }

// ---- account ----

void LocalGameServices::InitPlatformServices() {
    // The callback holds a bare this, so the object must still exist when the answer comes.
    Account().Initialize([this](const SignIn::Result& result) {
        _isInitialized = result.Succeeded;
        if (!_isInitialized) Log::Info("GameServicesManagerAndroid: Init failed");
    });
}

// Replaces the whole state in memory. A change has to be saved before this runs, or it is lost.
void LocalGameServices::FetchOnlineData() { _state = ReadKept<State>(GameServicesFile); }

void LocalGameServices::FrameUpdate() {
    // The flag falls only once a player is authenticated, so the test is repeated each frame until
    // then.
    if (!_fetchOnlineData || !IsPlayerAuthenticated()) return;
    _fetchOnlineData = false;
    FetchOnlineData();
}

void LocalGameServices::OnAppPause(bool pause) {
    if (!pause && _isInitialized && GameServicesManager::Instance()->LoadAchievementsOnAppResume) FetchOnlineData();
}

void LocalGameServices::Login() {
    ShopLogger::Log("GameServicesManagerAndroid: Login");
    // Connect stands in a lambda so that it is called when its turn comes, after the disconnect
    // and the pause of one second, and not while the chain is being built.
    GooglePlay::Disconnect().Delay(1s).Chain([] { return GooglePlay::Connect(); }).Run();
}
void LocalGameServices::Logout() { GooglePlay::Disconnect().Run(); }
bool LocalGameServices::IsPlayerAuthenticated() { return _isInitialized && Account().IsConnected(); }
std::string LocalGameServices::GetPlayerName() { return IsPlayerAuthenticated() ? Account().Name() : ""; }

// ---- device ----

std::string LocalGameServices::GetAdvertisingId() { return Device::Current().AdvertisingId(); }
void LocalGameServices::ShareNativePicture(const Picture& texture) { Device::Current().SharePicture(texture); }
void LocalGameServices::SendEmail(const std::string& subject, const std::string& body,
                                  const std::vector<std::string>& recipients, const Picture& texture) {
    Device::Current().ComposeMail(subject, body, recipients, texture);
}

void LocalGameServices::ScheduleLocalNotification(DateTime time, const std::string& message, bool, int badgeCount) {
    Notifications::Current().Schedule({"Vemmick: Tumblegrove", message, "Icon512x512.png", time, badgeCount});
}
void LocalGameServices::CancelAllLocalNotifications() { Notifications::Current().CancelAll(); }
void LocalGameServices::ClearLocalNotifications() { Notifications::Current().Clear(); }

void LocalGameServices::SaveCloudSaveGame(const std::string& key, const std::string& data, const std::string&,
                                          const Picture&, int64_t) {
    // The key becomes hexadecimal, so a slash or dots in it cannot lead to another folder.
    Files::Write("saved_games/" + Hex(key), data);
}

// ---- achievements ----

void LocalGameServices::PostAchievement(const GameServicesAchievement& achievement, int progress, int steps) {
    // The first post for an identifier creates its entry, with no steps.
    Achievement& kept = _state.Achievements[achievement.Id()];
    if (kept.IsReached) return;
    // Above MostSteps, progress is taken as the total so far: of 20,000 steps, a post of 20,000
    // reaches the goal and one of 19,999 does not. With a single step, a progress of 1 is enough.
    // Otherwise posts are added up: for 10 steps, posts of 4, 4 and 2 give 4, 8 and 10, and the
    // third reaches it.
    kept.IsReached = (steps > MostSteps && progress >= steps) || (steps <= 1 && progress >= 1);
    if (!kept.IsReached) {
        kept.Steps += progress;
        kept.IsReached = steps <= MostSteps && kept.Steps >= steps;
    }
    Save();
}

void LocalGameServices::ShowAchievementsUI() {
    ServicePanel::Lines lines;
    auto data = Resources::Load<AchievementsData>("services/achievements");
    // If the resource is absent, the loop runs over an empty list and the panel opens without
    // lines.
    for (const GameServicesAchievement& achievement :
         data ? data->Achievements : std::vector<GameServicesAchievement>()) {
        // Find creates no entry, so looking at the list leaves the record as it is; an achievement
        // never posted shows as not yet reached.
        const Achievement* kept = _state.Achievements.Find(achievement.Id());
        const std::string state = Words(kept && kept->IsReached ? "GameServices_Reached" : "GameServices_NotYet");
        lines.emplace_back(TranslationSystem::Instance().FormatString(achievement.Title, {achievement.TitleNumber}),
                           state);
    }
    ServicePanel::ShowList(Words("UISettings_Achievements"), lines);
}

// ---- leaderboards ----

void LocalGameServices::SendLeaderboardScore(const std::string& id, int64_t score) {
    // A new identifier starts at 0, so its first score is saved only if above 0. An equal score
    // does not rewrite the file.
    int64_t& best = _state.Scores[id];
    if (score <= best) return;
    best = score;
    Save();
}

std::pair<std::string, std::string> LocalGameServices::ScoreLine(const GameServicesLeaderboard& board) const {
    const int64_t* best = _state.Scores.Find(board.Id());
    // Scores are kept in hundredths: 12345 shows as 123.45 followed by the word for the unit. A
    // board with no entry shows a dash.
    return {Words(board.Title), best ? FormatNumber(double(*best) / 100, "0.00") + Words("Common_Meter") : "–"};
}

void LocalGameServices::ShowLeaderboardsUI() {
    ServicePanel::Lines lines;
    auto data = Resources::Load<LeaderboardsData>("services/leaderboards");
    for (const GameServicesLeaderboard& board : data ? data->Leaderboards : std::vector<GameServicesLeaderboard>())
        lines.push_back(ScoreLine(board));
    ServicePanel::ShowList(Words("UISettings_Leaderboards"), lines);
}

void LocalGameServices::ShowLeaderboard(const std::string& id) {
    auto data = Resources::Load<LeaderboardsData>("services/leaderboards");
    // An unknown identifier or absent resource opens no panel at all.
    const GameServicesLeaderboard* board = data ? data->GetLeaderboardById(id) : nullptr;
    if (board) ServicePanel::ShowList(Words("UISettings_Leaderboards"), {ScoreLine(*board)});
}
