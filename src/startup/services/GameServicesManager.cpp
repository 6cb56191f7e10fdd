/*
 * Passes the game's calls on to the platform's services and adds what the game needs around them:
 * checks of the connection, a lookup by name and a list of delayed actions. FindLeaderboard is the
 * common step that turns a name into a listed board, whose id then goes to the platform. The frame
 * update serves the platform first and then runs the actions that are due.
 */
#include "startup/services/GameServicesManager.h"

#include "engine/data/Digest.h"
#include "engine/data/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"

COMPONENT(GameServicesManager, Component, LeaderboardsData, AchievementsData, LoadLearboardsOnAppResume,
          LoadAchievementsOnAppResume, LoadSaveGamesOnAppResume, DefaultLeaderboardScoreCount, GoogleSaveGameKey)

void GameServicesManager::OnFrame() {
    Platform().FrameUpdate();
    // The index moves on only past an action that still waits, since erasing one shifts the next
    // into its place.
    for (size_t i = 0; i < _actions.size();) {
        _actions[i].Delay -= Time::RealDelta();
        if (_actions[i].Delay > 0) {
            ++i;
            continue;
        }
        // The function is moved out and its entry erased before the call, because the call may add
        // actions and so move the whole list in memory. The loop still reaches an added action in
        // this frame and takes the frame's time off it, so one with a delay of 0 runs at once.
        std::function<void()> due = std::move(_actions[i].Function);
        _actions.erase(_actions.begin() + ptrdiff_t(i));
        due();  // may add further ones
    }
}

void GameServicesManager::AddAction(std::function<void()> function, float delay) {
    _actions.push_back({std::move(function), delay});
}

void GameServicesManager::OnAppPaused(bool paused) {
    Platform().OnAppPause(paused);
    // The boards are loaded again only on the return to the game, never on leaving it.
    if (!paused && IsConnected() && LoadLearboardsOnAppResume) FetchLeaderboardsScoresOnline();
}

// ---- account and device ----

Task GameServicesManager::StartLogin() {
    co_await Seconds(1);
    Login();
}

void GameServicesManager::FetchOnlineData() {
    if (IsConnected()) Platform().FetchOnlineData();
}

std::string GameServicesManager::GetAdvertisingId() const {
    if (std::string id = Platform().GetAdvertisingId(); !id.empty()) return id;
    // Without an identifier from the device, one is made at the first need and kept in the
    // preferences, so later calls give the same. This getter can therefore write, though it is
    // const.
    if (Preferences::Text("UniqueID").empty()) Preferences::SetText("UniqueID", NewIdentifier());
    return Preferences::Text("UniqueID");
}

void GameServicesManager::ShareNativeScreenshot() {
    if (!Camera::Main()) return;
    // The main camera draws once more into a target of the window's size in pixels, and that
    // picture is shared.
    auto size = glm::ivec2(Window::PixelSize());
    auto screenshot = RenderTarget::Create(size.x, size.y);
    Camera::Main()->DrawOnce(screenshot);
    ShareNativePicture(screenshot->Picture());
}

// ---- achievements and boards ----

void GameServicesManager::PostAchievement(std::string_view name, int progress, int overrideSteps) {
    if (!IsConnected() || progress < 1 || !AchievementsData) return;
    // An override of 1 or more replaces the achievement's own number of steps, and the default of
    // 0 keeps it. For an achievement of 10 steps, an override of 5 sends 5.
    if (const GameServicesAchievement* achievement = AchievementsData->GetAchievementByName(name))
        Platform().PostAchievement(*achievement, progress, overrideSteps >= 1 ? overrideSteps : achievement->Steps);
}

// A missing list gives null just as an unknown name does, so callers need a single check.
const GameServicesLeaderboard* GameServicesManager::FindLeaderboard(std::string_view name) const {
    return LeaderboardsData ? LeaderboardsData->GetLeaderboardByName(name) : nullptr;
}

void GameServicesManager::SendLeaderboardScore(std::string_view leaderboardName, int64_t score) {
    const GameServicesLeaderboard* board = FindLeaderboard(leaderboardName);
    if (board && IsConnected()) Platform().SendLeaderboardScore(board->Id(), score);
}

void GameServicesManager::ShowLeaderboard(std::string_view leaderboardName) {
    if (const auto* board = FindLeaderboard(leaderboardName)) Platform().ShowLeaderboard(board->Id());
}

void GameServicesManager::FetchLeaderboardsScoresOnline() {
    if (!LeaderboardsData) return;
    for (const GameServicesLeaderboard& board : LeaderboardsData->Leaderboards)
        Platform().FetchLeaderboardScoresOnline(board.Id(), DefaultLeaderboardScoreCount);
}

void GameServicesManager::FetchLeaderboardScoresOnline(std::string_view name) {
    if (const auto* board = FindLeaderboard(name))
        Platform().FetchLeaderboardScoresOnline(board->Id(), DefaultLeaderboardScoreCount);
}

std::optional<GameServicesLeaderboard> GameServicesManager::GetLeaderboard(std::string_view name) const {
    const GameServicesLeaderboard* listed = FindLeaderboard(name);
    if (!listed) return {};
    // The scores are filled into a copy, which keeps them out of the shared list of boards.
    GameServicesLeaderboard board;
    board.CopyFromLeaderboard(*listed);
    Platform().FillLeaderboardsWithScores(board);
    return board;
}

// ---- saved games ----

void GameServicesManager::LoadCloudSaveGame(const std::string& key) {
    if (IsConnected()) Platform().LoadCloudSaveGame(key);
}

// Without a connection the save is dropped and nothing is reported, so a caller that depends on it
// has to check IsConnected first.
void GameServicesManager::SaveCloudSaveGame(const std::string& key, const std::string& data,
                                            const std::string& description, const Picture& cover, int64_t playedTime) {
    if (IsConnected()) Platform().SaveCloudSaveGame(key, data, description, cover, playedTime);
}
