/*
 * Plays the game with random input, one step for each frame. Advance runs before a frame: it
 * counts it, ends an upset of the services when its time is over, may arm the kill, picks a pilot
 * for a new run, resumes Play and lets the watchdog look. Play is an endless coroutine that
 * pauses, draws an act by weight and yields its steps; after each stretch, once the menu is there,
 * it follows the lit controls into a run instead. The draws here come from one seeded generator,
 * so adding, dropping or moving one changes all that follows for the same seed.
 */
#include "app/soak/RandomPlayer.h"

#include <csignal>

#include <sys/time.h>

#include "app/script/ScreenObjects.h"
#include "backend/records/Cheats.h"
#include "backend/request/BackendClient.h"
#include "backend/user/UserManager.h"
#include "devtools/autopilot/Autopilot.h"
#include "engine/core/Application.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/input/InputEvent.h"
#include "engine/render/Window.h"
#include "engine/ui/InputField.h"
#include "foundation/EnumInfo.h"
#include "level/run/LevelManager.h"
#include "screens/UIController.h"
#include "services/StandIn.h"
#include "services/backend/Events.h"

namespace {

constexpr const char* HourFile = "hour.txt";
constexpr int Second = 60;       // in frames
constexpr int LastMoments = 10;  // frames before the end, in which the program may be killed
// Random acts go on for at least 7200 frames between two searches for a run.
constexpr int Stretch = 120 * Second;
constexpr int SearchForRun = 120 * Second;  // with all that a lesson asks for on the way

// The names are built once, at the first call. Those of the backend's events share the prefix
// "Backend.", and UpsetService draws from the whole list.
const std::vector<std::string>& ServiceNames() {
    static const std::vector<std::string> all = [] {
        std::vector<std::string> names = {
            "Backend.Login",      "Backend.Authentication", "Backend.Registration",       "Device.Network",
            "RewardedVideo.Load", "RewardedVideo.Show",     "InviteLinks.MakeShortLink",  "Offerwall.Request",
            "GooglePlay.Connect", "Facebook.Connect",       "Analytics.CheckDependencies"};
        for (const host::Feature* feature : host::AllFeatures())
            for (const host::Event& event : feature->Events) names.push_back(std::string("Backend.") + event.Key);
        return names;
    }();
    return all;
}

bool IsInMenu() {
    const UIController* windows = UIController::Instance();
    return windows && windows->MainMenu.Get()->IsVisible();
}

}  // namespace

RandomPlayer::RandomPlayer(uint64_t seed, std::shared_ptr<ManualClock> clock, int64_t frames)
    : _random(seed), _clock(std::move(clock)), _lastFrame(frames), _steps(Play()) {
    // A settings file that is already there stays as it is.
    if (!Files::Exists("settings.json")) Files::Write("settings.json", R"({"backend": {"cheats": true}})");
    // The file holds the ticks as decimal text, as LeaveOff writes them. Without it the clock
    // keeps the start it was given.
    if (const std::optional<std::string> hour = Files::Read(HourFile)) _clock->Start.Ticks = std::stoll(*hour);
}

bool RandomPlayer::Advance() {
    ++_frame;
    // The frame is counted up first, so the initial _calmAt of 0 never matches; only UpsetService
    // sets a frame to wait for.
    if (_frame == _calmAt) CalmServices();
    if (_frame == _lastFrame - LastMoments) MaybeKill();
    // Before the steps, so that what Play and FindRun read in _wasInRun belongs to this frame.
    ChoosePilot();
    _steps.Next();
    // After the steps: services that this frame's act has upset are already in _upset, and the
    // watchdog excuses their errors from now on.
    _watchdog.Look(_upset.empty());
    return _watchdog.IsContent();
}

bool RandomPlayer::HasFoundFault() const {
    // The watchdog hears of errors through its listener, so entries still waiting in the log have
    // to reach it before it is asked.
    Log::Deliver();
    return !_watchdog.IsContent();
}

Steps<> RandomPlayer::Play() {
    int64_t stretchEnd = Stretch;
    while (true) {
        // A run whose time stands still counts as a screen: there he waits at most 30 frames
        // between acts, in flight up to 1200, so that the run gets somewhere.
        const bool isFlying = _wasInRun && Time::Scale() > 0;
        // Counts down to 0 inclusive, so even a draw of 0 waits one frame. An act without steps of
        // its own, such as Obey outside the menu, thus still costs time.
        for (int pause = _random.Next(isFlying ? 20 * Second : Second / 2); pause >= 0; --pause) co_yield Empty;
        co_yield (this->*ChooseAct())();
        // The end of a stretch in the middle of a run or on another screen is not acted on; random
        // acts go on until the menu is visible.
        if (_frame < stretchEnd || !IsInMenu()) continue;
        co_yield FindRun();
        // Counted from the end of the search, however long that took, so a whole stretch follows.
        stretchEnd = _frame + Stretch;
    }
}

// Whatever he has done: who follows what is lit from here gets into a run, and has the menu that is his.
Steps<> RandomPlayer::FindRun() {
    // An upset service could keep him from the run. None is upset again during the search, since
    // UpsetService is itself an act of Play.
    CalmServices();
    Log::Info("{}: he follows what is lit", _frame);
    std::string last;
    for (const int64_t end = _frame + SearchForRun; !Beginner::HasArrived();) {
        const Beginner::Move move = _beginner.NextMove();
        // Logs a move only when its name differs from the one before; the exchange has already put
        // the new name into last when it is logged.
        if (!move.Name.empty() && std::exchange(last, move.Name) != move.Name) Log::Info("{}: {}", _frame, last);
        if (move.Do) co_yield move.Do;
        // Half a second passes after each move, and also when there was none to do, so the loop
        // moves toward its end either way.
        for (int pause = Second / 2; pause > 0; --pause) co_yield Empty;
        // The limit is looked at only after a move and its pause, so no move is cut short. By then
        // the services have been calm for 7200 frames, far more than the watchdog's 1800 of
        // aftermath, so this error is not excused.
        if (_frame < end) continue;
        Log::Error("Who follows what is lit {}; the last was {}.", _wasInRun ? "misses a tab" : "gets into no run",
                   last);
        co_return;
    }
}

RandomPlayer::Act RandomPlayer::ChooseAct() {
    using P = RandomPlayer;
    // Weights, not percentages: they add up to 1332, so PressControl comes in about 45 of 100
    // draws and JumpInTime in about 1 of 440.
    static constexpr std::pair<int, Act> acts[] = {
        {600, &P::PressControl}, {200, &P::Obey},      {150, &P::PressAnywhere}, {80, &P::Drag},
        {80, &P::PressKey},      {40, &P::PressBack},  {30, &P::Type},           {30, &P::TurnWheel},
        {100, &P::Buy},          {5, &P::Prosper},     {5, &P::Resize},          {3, &P::JumpInTime},
        {5, &P::LeaveForAWhile}, {4, &P::UpsetService}};
    // Summed from the table, so a new act needs only its row there.
    static const int sum = std::transform_reduce(std::begin(acts), std::end(acts), 0, std::plus(),
                                                 [](const auto& act) { return act.first; });
    // With an input field in focus, half of the acts are typing, whatever the weights say.
    if (InputField::Focused() && _random.Next(2)) return &P::Type;
    int drawn = _random.Next(sum);
    // Takes each weight off the draw until it falls below zero. A draw of 700 leaves 100 after
    // PressControl and -100 after Obey, so Obey is chosen.
    for (const auto& [weight, act] : acts)
        if ((drawn -= weight) < 0) return act;
    // The draw is below the sum, so the loop has returned before this; the line only gives the
    // function a value on every path.
    return &P::PressControl;
}

// Most runs are played by somebody who can, or no run would last.
void RandomPlayer::ChoosePilot() {
    const LevelManager* levels = LevelManager::Instance();
    const bool isInRun = levels && levels->InPlay;
    // The exchange notes the new state on every call; the rest runs only in the first frame of a
    // run, so a pilot stays for the whole of it.
    if (std::exchange(_wasInRun, isInRun) || !isInRun) return;
    _autopilot = &Autopilot::Engage(OneOf(Pilot::All()), _random.Next(1000));
    // In one run of five the pilot is engaged but switched off, and only the random acts play.
    _autopilot->SetEnabled(_random.Next(5) != 0);
}

// ---- the end -----------------------------------------------------------------------------------------

RandomPlayer::~RandomPlayer() { LeaveOff(); }

// Runs from the destructor and also before a kill, because a killed program runs no destructors.
// Where both happen, the later hour replaces the earlier.
void RandomPlayer::LeaveOff() const {
    Log::Info("{}: the end", _frame);
    Files::Write(HourFile, std::to_string(_clock->UtcNow().Ticks));
}

// In the middle of whatever the last frames do, or while the game closes.
void RandomPlayer::MaybeKill() {
    if (_random.Next(2)) return;
    // The hour is saved before the timer is armed, so the next game can go on from it wherever the
    // kill strikes.
    LeaveOff();
    // _Exit may be called in a signal handler. It ends the program at once, with status 0, without
    // running destructors or exit handlers.
    std::signal(SIGALRM, [](int) { std::_Exit(0); });
    // The empty interval makes the timer fire once. The draw starts at 1 because a value of 0
    // would disarm it; the longest wait is just under 0.4 s of real time, not of the game's clock.
    const itimerval alarm{.it_interval = {}, .it_value = {.tv_sec = 0, .tv_usec = _random.Next(1, 400'000)}};
    setitimer(ITIMER_REAL, &alarm, nullptr);
}

// ---- with his hands ----------------------------------------------------------------------------------

Steps<> RandomPlayer::PressControl() {
    constexpr int Looks = 3;
    const std::vector<const SceneObject*> controls = UsableControls();
    if (controls.empty()) return PressAnywhere();

    std::string newest;
    const SceneObject* chosen = nullptr;
    // Looks at three random controls and keeps the one pressed least. With counts of 4, 1 and 2
    // the second wins; on a tie the earlier stays. Paths not met before enter the map with 0, so
    // new controls are favoured, yet known ones still get their turn.
    for (int look = 0; look < Looks; ++look) {
        const SceneObject* seen = OneOf(controls);
        const std::string path = ScreenObjects::PathOf(*seen);
        if (!chosen || _presses[path] < _presses[newest]) chosen = seen, newest = path;
    }
    ++_presses[newest];
    Log::Info("{}: press {}", _frame, newest);
    // Only the place is handed on, not the control, which may be gone while the press lasts.
    return Press(ScreenObjects::MiddleOf(*chosen));
}

// From the way to the shop to the last yes, before which its offers may have changed.
Steps<> RandomPlayer::Buy() {
    if (_random.Next(10) == 0) co_yield JumpInTime();
    // Collected after the jump in time, whose frame may have changed the scene; controls found
    // earlier might no longer exist.
    std::vector<const SceneObject*> ways = UsableControls();
    // Keeps the way into the shop, the offers and the confirmation. Each call presses just one of
    // them, so a purchase comes about over several calls.
    std::erase_if(ways, [](const SceneObject* control) {
        const std::string& name = control->Name();
        return name != "ButtonShop" && name != "OkButton" && name.find("Buy") == name.npos;
    });
    if (!ways.empty()) co_yield Press(ScreenObjects::MiddleOf(*OneOf(ways)));
}

// For once, so that he gets into the midst of every lesson.
Steps<> RandomPlayer::Obey() {
    // One move at most, and only in the menu. It comes from the same _beginner that FindRun uses.
    if (IsInMenu())
        if (const Beginner::Move move = _beginner.NextMove(); move.Do) co_yield move.Do;
}

Steps<> RandomPlayer::PressAnywhere() { return Press(RandomPlace()); }

// The place is taken by value because a coroutine may outlive the caller's arguments.
Steps<> RandomPlayer::Press(Vector2 place) {
    _hand.Uses = _random.Next(4) ? ScriptedHand::Tool::Touch : ScriptedHand::Tool::Mouse;
    co_yield _hand.Press(place);
    // Four presses of five are taps of 0 to 3 frames; the fifth may be held for almost two
    // seconds.
    for (int held = _random.Next(5) ? _random.Next(4) : _random.Next(2 * Second); held > 0; --held) co_yield Empty;
    co_yield _hand.Release();
}

Steps<> RandomPlayer::Drag() {
    const Vector2 from = RandomPlace(), to = RandomPlace();
    // At least one frame, as the count is the divisor below.
    const int frames = _random.Next(1, Second / 2);
    co_yield _hand.Press(from);
    // Starts at 1 and ends at the full count: with 4 frames the hand stands at 0.25, 0.5, 0.75 and
    // 1 of the way, so it lets go exactly at the end point.
    for (int frame = 1; frame <= frames; ++frame)
        co_yield _hand.MoveTo(glm::mix(from, to, float(frame) / float(frames)));
    co_yield _hand.Release();
}

Steps<> RandomPlayer::PressKey() {
    static const auto& keys = EnumInfo<KeyCode>::Values();
    static const auto& buttons = EnumInfo<PadButton>::Values();
    using enum InputEvent::Kind;
    const bool isPad = _random.Next(4) == 0;
    const int code = isPad ? int(OneOf(buttons)) : int(OneOf(keys));
    Input::Feed({isPad ? PadDown : KeyDown, code});
    // Waits at least one frame, so down and up never fall into the same one. The device and code
    // drawn above stay fixed, so the key that goes up is the one that went down.
    for (int held = _random.Next(Second); held >= 0; --held) co_yield Empty;
    Input::Feed({isPad ? PadUp : KeyUp, code});
    co_yield Empty;
}

Steps<> RandomPlayer::PressBack() { return _hand.PressBack(); }

// Mostly in place of what stands there, or no name would ever be a good one.
Steps<> RandomPlayer::Type() {
    // Ordinary names beside those that try a field: only spaces, too long, other scripts, emoji,
    // markup and placeholders for formatting.
    static constexpr const char* texts[] = {"Wobbler", "Bo7",  "x",      "  ",       "a long name that fits nowhere",
                                            "ÄßŁ",     "你好", "🙂🙂🙂", "JUN2JUN7", "<b>%s</b>{0}'; --"};
    using enum InputEvent::Kind;
    // Control and A select the old text, so that what is typed next replaces it. In one of four
    // cases this is left out and the text joins what is there.
    if (_random.Next(4))
        for (const char* key : {"key down LeftControl", "key down A", "key up A", "key up LeftControl"})
            Input::Feed(key);
    co_yield Empty;
    Input::Feed({.What = Text, .Typed = OneOf(texts)});
    co_yield Empty;
}

Steps<> RandomPlayer::TurnWheel() {
    Input::Feed({.What = InputEvent::Kind::Wheel, .Value = _random.Range(-5, 5)});
    co_yield Empty;
}

// ---- what happens to him -----------------------------------------------------------------------------

// With his level, the shelves of the shop change too.
Steps<> RandomPlayer::Prosper() {
    using Data::Cheat::CheatType;
    static constexpr std::pair<CheatType, int> gifts[] = {
        {CheatType::GainRez, 500}, {CheatType::GainRuvizaz, 5000}, {CheatType::GainXP, 3000}};
    const auto& [gift, amount] = OneOf(gifts);
    Log::Info("{}: {} {}", _frame, NameOf(gift), amount);
    // Loads the user again from the server once the reply is there; until then the wallet shown
    // lags behind the backend's, which the watchdog tolerates only for a while. The manager is
    // looked up on arrival, as it may not exist by then.
    auto look = [](const BackendReply&) {
        if (UserManager* users = UserManager::Instance()) users->Load(UserManager::Providers::Server);
    };
    BackendRequest request = BackendRequest::Event("Cheats");
    request.Set("cheatType", int(gift)).Set("cheatData", {{"Amount", amount}});
    BackendClient::Current().Send(request, look, {});
    co_yield Empty;
}

Steps<> RandomPlayer::Resize() {
    const int width = _random.Next(320, 2000), height = _random.Next(180, 1200);
    Log::Info("{}: the window has {} x {}", _frame, width, height);
    Window::Resize(width, height);
    co_yield Empty;
    Window::ReadRgb();  // frames are drawn only for somebody who looks
}

// Mostly forward, as the hours go; now and then somebody sets the clock.
Steps<> RandomPlayer::JumpInTime() {
    static constexpr double seconds[] = {30, 600, 3600, 8 * 3600, 24 * 3600, 8 * 24 * 3600};
    const double jump = OneOf(seconds);
    Log::Info("{}: {} s pass", _frame, jump);
    // Three of four jumps let the time pass. The rest shift only the start of the clock, half of
    // them backward, so one jump of eight goes into the past.
    if (_random.Next(4))
        _clock->Advance(jump);
    else
        _clock->Start = _clock->Start.AddMilliseconds(_random.Next(2) ? jump * 1000 : -jump * 1000);
    co_yield Empty;
}

Steps<> RandomPlayer::LeaveForAWhile() {
    // Focus goes before the pause and comes back after it. No frame is drawn in between: the game
    // sees up to 1000 s pass within a single one.
    Application::SetFocus(false);
    Application::SetPaused(true);
    _clock->Advance(_random.Range(0, 1000));
    Application::SetPaused(false);
    Application::SetFocus(true);
    co_yield Empty;
}

Steps<> RandomPlayer::UpsetService() {
    static const StandIn::Behaviour fails{.Fail = "not today"},
        behaviours[] = {fails, {.Late = 2}, {.Late = 30}, {.Silent = true}, {.Lost = true}};
    // The last upset is undone first, so _upset and _calmAt describe one upset only.
    CalmServices();
    // Advance calms the services at this frame, between one and thirty seconds from now.
    _calmAt = _frame + _random.Next(Second, 30 * Second);
    if (_random.Next(3) == 0) {
        Log::Info("{}: the backend is away", _frame);
        // The name is noted in _upset in the same step, which is how CalmServices knows what to
        // restore.
        StandIn::Set(_upset.emplace_back("Backend"), fails);
    } else {
        // One behaviour is drawn for all services of this upset, and each service then has a
        // chance of one in four. If none is hit, _upset stays empty and the watchdog sees a good
        // time.
        const StandIn::Behaviour& behaviour = OneOf(behaviours);
        Log::Info("{}: services {}", _frame,
                  behaviour.Fail     ? "fail"
                  : behaviour.Silent ? "are silent"
                  : behaviour.Lost   ? "act, and their answers get lost"
                                     : "come late");
        for (const std::string& name : ServiceNames())
            if (_random.Next(4) == 0) StandIn::Set(_upset.emplace_back(name), behaviour);
    }
    co_yield Empty;
}

void RandomPlayer::CalmServices() {
    // The exchange empties _upset while its old names are gone through, each getting the default
    // behaviour back. With nothing upset it does nothing, so it can be called at any time.
    for (const std::string& name : std::exchange(_upset, {})) StandIn::Set(name, {});
}

// A control is usable when no reason against it is found, the same test by which the watchdog
// decides that nothing can be pressed. The pointers are meant for use at once, before another
// frame changes the scene.
std::vector<const SceneObject*> RandomPlayer::UsableControls() {
    std::vector<const SceneObject*> controls;
    for (const Selectable* control : Scenes::FindAll<Selectable>())
        if (ScreenObjects::WhyUnusable(&control->Node()).empty()) controls.push_back(&control->Node());
    return controls;
}

// Fractions of the screen times its present size, so places still fit after Resize.
Vector2 RandomPlayer::RandomPlace() { return Vector2(_random.Range(0, 1), _random.Range(0, 1)) * Input::ScreenSize(); }
