// The two longest lists of other players, filled to their limits: no frame of their opening takes more than 16 ms of
// CPU, the backend's work included, and scrolling through them asks for no memory.
#include <benchmark/benchmark.h>

#include "SeasonedGame.h"
#include "engine/render/Window.h"
#include "metagame/events/EventManager.h"
#include "metagame/social/FriendManager.h"
#include "screens/social/events/UILeaderboardEntry.h"
#include "screens/social/friends/FriendEntry.h"
#include "services/backend/Content.h"
#include "support/Allocations.h"

namespace {

constexpr int FullList = 50;

// Moves calendar and frames together, a sixtieth of a second each: 120 frames are two seconds for
// the backend as well.
void Play(SeasonedGame& game, int frames) {
    while (frames-- > 0) {
        game.AdvanceCalendar(1.0 / 60);
        game.DrawnFrame();
    }
}

// Opens the window and times each frame, checks that it holds enough rows of type Row, then
// scrolls it from top to end once. The backend must still be working when this is called, since
// the rows may come from it; it is made idle only for the scrolling.
template <class Row>
void OpenAndScroll(benchmark::State& state, SeasonedGame& game, UIWindow& window, const std::function<void()>& open) {
    constexpr double MostSeconds = 0.016;
    constexpr int FramesOfOpening = 40, FramesOfScrolling = 300;
    double worst = 0;
    for (auto _ : state)
        for (int frame = 0; frame < FramesOfOpening; ++frame) {
            // The time of this thread alone. The call that opens the list belongs to the first
            // frame, so its cost is judged with that frame.
            const double start = SecondsOfThisThread();
            if (frame == 0) open();
            Play(game, 1);
            worst = std::max(worst, SecondsOfThisThread() - start);
        }
    if (window.Node().GetAllInChildren<Row>().size() < FullList) return state.SkipWithError("the list is not full");

    // From here on no answer can bring new rows or work of the backend into the count.
    BackendClient::Use(game.Server);
    ScrollView& list = *window.Node().GetInChildren<ScrollView>();
    auto scrollToEnd = [&] {
        const int64_t before = CountAllocations();
        for (int frame = 1; frame <= FramesOfScrolling; ++frame) {
            list.SetShare({0, 1 - float(frame) / FramesOfScrolling});
            game.DrawnFrame();
        }
        return CountAllocations() - before;
    };
    state.counters["worst frame, ms"] = worst * 1000;
    const double start = SecondsOfThisThread();
    // There is no trial run before it: whatever a row needs when it first comes into sight is
    // counted.
    const int64_t allocations = scrollToEnd();  // for the first time
    // The mean of 300 frames: 0.6 s in all would be 2 ms.
    state.counters["scrolling, ms"] = (SecondsOfThisThread() - start) * 1000 / FramesOfScrolling;

    if (allocations > 0) state.SkipWithError(fmt::format("scrolling asks for memory {} times", allocations).c_str());
    if (worst > MostSeconds) state.SkipWithError(fmt::format("a frame takes {:.1f} ms", worst * 1000).c_str());
}

// The backend is kept after settling, because it has to receive the requests and answer them. The
// frames after each step give it time to do so before the list is opened.
void FullFriendList(benchmark::State& state) {
    Window::Open(Window::Kind::ForPictures);
    SeasonedGame game;
    if (!game.IsLoaded()) return state.SkipWithError("the game does not start");
    game.SettleInMenu(true);
    const auto content = host::Content::Shipped();
    for (const host::SeededPlayer& player : content->Players)
        FriendManager::Instance()->SendFriendRequest(player.FriendCode, {}, {});
    Play(game, 120);
    game.AdvanceCalendar(60);  // they say yes, as many as fit
    Play(game, 180);

    UIWindow& friends = *UIController::Instance()->FriendsMenu.Get();
    OpenAndScroll<FriendEntry>(state, game, friends, [&] { friends.Show(); });
}
// Once only: a second round would find the window open already and the backend idle.
BENCHMARK(FullFriendList)->Iterations(1)->Unit(benchmark::kMillisecond);

// The calendar jumps 20 hours at once, and three seconds of frames follow in which the game can
// take that in.
void FullBoard(benchmark::State& state) {
    Window::Open(Window::Kind::ForPictures);
    SeasonedGame game;
    if (!game.IsLoaded()) return state.SkipWithError("the game does not start");
    game.SettleInMenu(true);
    game.AdvanceCalendar(20 * 3600);
    Play(game, 180);

    UIPopupContainer& popups = *UIPopupContainer::Instance();
    const EventManager::Event event = EventManager::Instance()->GetCurrentEvents().front();
    // Runs when the rows arrive, which may be some frames after the request. It refers to the
    // event and the popups above, so both must live until OpenAndScroll is done.
    auto show = [&](const EventManager::Rows& rows) { popups.OpenLeaderboard(rows, event); };
    auto ask = [&] { EventManager::Instance()->RequestLeaderboard(*event, false, show, {}); };
    OpenAndScroll<UILeaderboardEntry>(state, game, *popups.PopupLeaderboards.Get(), ask);
}
BENCHMARK(FullBoard)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
