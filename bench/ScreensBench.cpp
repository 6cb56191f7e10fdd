/*
 * Opens the game's screens one after another and takes for each the thread's time in its longest
 * frame. A single ScreenOpener goes through the tabs, the popups and the screens of a run, and
 * collects the costs and the name of a screen that did not show. The order counts: the tabs end on
 * the levels, which the later parts scroll and press. The benchmark then fails on a missing screen
 * or on one over the limit.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "DecodedSounds.h"
#include "SeasonedGame.h"
#include "engine/render/Window.h"
#include "level/run/LevelManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/profile/UIPlayerInfo.h"
#include "screens/main/run/UIPause.h"
#include "screens/social/events/PopupEventRewards.h"
#include "screens/social/friends/PopupChallengeFriend.h"
#include "screens/store/chests/PopupFanChestDetails.h"
#include "screens/store/chests/PopupLootBoxDetails.h"

namespace {

// Opens screens one after another and keeps what each has cost.
class ScreenOpener {
public:
    explicit ScreenOpener(SeasonedGame& game) : _game(game) {}

    // Its cost is the longest frame from the press on: lists that wait for the backend are filled some frames later.
    void Open(UIWindow* screen, const std::function<void()>& press) {
        constexpr int FramesToOpen = 45;
        double longest = 0;
        bool wasShown = false;
        for (int frame = 0; frame < FramesToOpen; ++frame) {
            const double start = SecondsOfThisThread();
            if (frame == 0) press();
            _game.DrawnFrame();
            longest = std::max(longest, SecondsOfThisThread() - start);
            // Showing up in one frame is enough, as a screen may appear late or be gone again by
            // the last frame.
            wasShown |= screen->IsVisible();
        }
        Milliseconds[screen->Node().Name()] = longest * 1000;
        if (!wasShown) NotShown = screen->Node().Name();
        // Runs outside the timed frames, so closing is not charged to a screen, and the next one
        // starts with no popup open.
        ClosePopups();
    }
    void Open(UIWindow* screen) {
        Open(screen, [screen] { screen->Show(); });
    }

    std::map<std::string, double> Milliseconds;
    std::string NotShown;

private:
    void ClosePopups() {
        // Another popup may be visible after one is closed, so it asks again, with half a second
        // at 60 Hz for each to go.
        while (UIPopupContainer::Instance()->HasVisiblePopup()) {
            UIPopupContainer::Instance()->CloseCurrentPopup();
            Loop::Frames(30);
        }
    }

    SeasonedGame& _game;
};

void OpenTheTabs(ScreenOpener& opener) {
    const UIController& windows = *UIController::Instance();
    opener.Open(windows.InventoryMenu.Get());
    opener.Open(windows.UISkins.Get());
    opener.Open(windows.FriendsMenu.Get());
    opener.Open(windows.ShopMenu.Get());
    opener.Open(Scenes::FindFirst<UIPlayerInfo>());
    opener.Open(windows.LevelsMenu.Get());
}

void OpenThePopups(ScreenOpener& opener) {
    const UIPopupContainer& popups = *UIPopupContainer::Instance();
    for (PopupBase* popup :
         {popups.PopupSettings.Get(), popups.PopupAudioSettings.Get(), popups.PopupControlSettings.Get(),
          popups.PopupChangeLanguage.Get(), popups.PopupCredits.Get(), popups.PopupPrivacy.Get(),
          popups.PopupLinkSettings.Get(), popups.PopupChangeName.Get(), popups.PopupLevelUp.Get(),
          popups.PopupDailyObjectives.Get(), popups.PopupDailyRewards.Get(), popups.PopupCelebration.Get(),
          popups.PopupFriendSendRequest.Get(), popups.PopupFriendReceivedRequest.Get()})
        opener.Open(popup);

    // The chest popups need something to show, so they take the first entry; both collections must
    // hold one.
    const auto fanChest = LootBoxManager::Instance()->FanChests().begin()->second;
    opener.Open(popups.PopupFanChestDetails.Get(), [&] { popups.PopupFanChestDetails->Show(fanChest); });
    const auto chest = LootBoxManager::Instance()->LootBoxes().begin()->second;
    opener.Open(popups.PopupLootBoxDetails.Get(), [&] { popups.PopupLootBoxDetails->Show(chest); });

    UILevels& levels = *UIController::Instance()->LevelsMenu;
    levels.ScrollToFirstLevel(false);
    Loop::Frames(120);
    opener.Open(popups.PopupLeaderboards.Get(), [&] { levels.OpenLeaderboard(); });
    opener.Open(popups.PopupEventResults.Get(), [&] {
        levels.Hide();  // so that the carousel jumps there
        levels.ScrollToDailyEvent();
    });
    // These two presses are meant for the event, so they follow the scroll to it.
    opener.Open(popups.PopupEventRewards.Get(), [&] { levels.OnEventRewardsPressed(); });
    opener.Open(popups.PopupEventTickets.Get(), [&] { levels.OnEventTicketsPressed(); });
}

// Keep the order: the pause screen needs a run in play, quitting from it brings the results, and
// the challenge comes after them. The waits of 3 and 6 seconds at 60 Hz let the carousel come to
// rest and the run get going.
void OpenTheScreensOfARun(ScreenOpener& opener) {
    const UIController& windows = *UIController::Instance();
    windows.LevelsMenu->ScrollToFirstLevel(false);
    Loop::Frames(180);
    windows.LevelsMenu->StartGame();
    Loop::Frames(6 * 60);

    opener.Open(windows.PauseMenu.Get());
    opener.Open(windows.GameOverMenu.Get(), [&] { windows.PauseMenu->ConfirmQuit(); });
    const auto& challenge = windows.UIPopupContainer->PopupChallengeFriend;
    opener.Open(challenge.Get(), [&] { challenge->ShowChallenge(); });

    LevelManager::Instance()->ReturnToMainMenu();  // the world is put away behind the transition's cover
    opener.Open(windows.MainMenu.Get(), [&] { windows.GameOverMenu.Get()->Hide(); });
}

// A virtual machine takes many times longer than a device to hand out a fresh page of memory; that is not the screens'.
void KeepSpareMemoryMapped() {
    constexpr size_t Spare = 24 << 20;
    // The block of 24 MB stays below this threshold of 25, so it comes from the heap and not from
    // a mapping that is undone when it is freed.
    mallopt(M_MMAP_THRESHOLD, Spare + (1 << 20));
    // The freed block stays with the process, as the heap is trimmed only with more than 48 MB
    // free at its end.
    mallopt(M_TRIM_THRESHOLD, 2 * Spare);
    // Writing every byte makes the system hand out the pages now.
    std::vector<char> touched(Spare, 1);
    benchmark::DoNotOptimize(touched.data());
}

// The seasoned player opens the screens for the first time. None holds up a frame at 60 Hz, counted up to the
// finished list of what is drawn.
void ScreensOpenWithinAFrame(benchmark::State& state) {
    constexpr double FrameMilliseconds = 1000.0 / 60;
    Window::Open(Window::Kind::ForPictures);
    SeasonedGame game;
    if (!game.IsLoaded()) return state.SkipWithError("the game does not start");
    game.SettleInMenu(true);
    // Done ahead, so that decoding does not fall into the timed frames of a screen that plays a
    // sound.
    DecodeAllSounds();
    KeepSpareMemoryMapped();

    ScreenOpener opener(game);
    for (auto _ : state) {
        OpenTheTabs(opener);
        OpenThePopups(opener);
        OpenTheScreensOfARun(opener);
    }

    if (!opener.NotShown.empty()) return state.SkipWithError((opener.NotShown + " does not open").c_str());
    std::string slow;
    for (const auto& [screen, milliseconds] : opener.Milliseconds)
        if (milliseconds > FrameMilliseconds) slow += fmt::format("{} takes {:.1f} ms. ", screen, milliseconds);
    const auto slowest = std::ranges::max_element(opener.Milliseconds, {}, [](const auto& one) { return one.second; });
    state.counters["screens"] = double(opener.Milliseconds.size());
    state.counters["the slowest, " + slowest->first + ", ms"] = slowest->second;
    if (!slow.empty()) state.SkipWithError(slow.c_str());
}
// One iteration, as a second would find screens that have been opened before.
BENCHMARK(ScreensOpenWithinAFrame)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
