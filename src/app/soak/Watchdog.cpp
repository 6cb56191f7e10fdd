/*
 * Watches a running game in two ways: it listens to the log for errors, and once in 60 frames it
 * asks a list of worries whether their bad state is there. Look has to be called for each frame,
 * as its calls are the only measure of time. Either way ends in _isContent, which is never set
 * back to true. Errors are excused and worries not looked at while services are upset and for some
 * time after.
 */
#include "app/soak/Watchdog.h"

#include "app/script/ScreenObjects.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "engine/core/Log.h"
#include "engine/ui/Selectable.h"
#include "level/run/LevelManager.h"
#include "screens/UIController.h"
#include "services/backend/LocalBackend.h"
#include "tutorial/TutorialManager.h"

namespace {

constexpr int LookEvery = 60;              // frames: a second
constexpr int Aftermath = 30 * LookEvery;  // in which requests of a bad time may still fail

bool IsWaitingForServer() {
    const UIController* screens = UIController::Instance();
    return screens && screens->UIWaitForServer && screens->UIWaitForServer->IsVisible();
}

bool IsMenuLessonOn() { return TutorialManager::Instance() && TutorialManager::Instance()->IsMenuTutorialPlaying(); }
bool IsSchoolOn() { return TutorialManager::Instance() && TutorialManager::Instance()->GameTutorial.IsActive; }

bool IsNothingToPress() {
    // In a run it is normal that no control can be pressed.
    if (LevelManager::Instance() && LevelManager::Instance()->InPlay) return false;
    return std::ranges::none_of(Scenes::FindAll<Selectable>(), [](const Selectable* control) {
        return ScreenObjects::WhyUnusable(&control->Node()).empty();
    });
}

bool HasWrongWallet() {
    // Lunsa hands over the gift of the first lesson only when she has spoken of it.
    if (TutorialManager::Instance() && TutorialManager::Instance()->MenuATutorial.IsActive) return false;
    // Only a local backend lets its stored record be read; with another one there is nothing to
    // compare.
    auto* backend = dynamic_cast<LocalBackend*>(&BackendClient::Current());
    if (!backend || !backend->Authenticated() || !UserManager::Instance()) return false;
    const std::string& id = UserManager::Instance()->User->BackendPlayerID;
    const std::optional<host::Player> player = host::Player::Load(backend->TheServer().Home(), id);
    if (!player) return false;
    const Data::User::CurrencyData& owned = player->Record.Currencies;
    // One differing currency is enough. The game may briefly be behind the record, so the worry
    // has to last 30 looks before it counts.
    return owned.Rez != Currencies::Rez() || owned.Ruvizaz != Currencies::Ruvizaz();
}

}  // namespace

// Peace starts at the full aftermath, so errors count from the very first frame and not only after
// 30 seconds.
Watchdog::Watchdog()
    : _worries{{"The game waits for the backend", IsWaitingForServer, 60},
               {"Nothing can be pressed", IsNothingToPress, 60},
               {"The wallet differs from the backend's", HasWrongWallet, 30},
               {"A lesson in the menus goes on", IsMenuLessonOn, 300},
               {"A lesson in a run goes on", IsSchoolOn, 300, true}},
      _framesOfPeace(Aftermath) {
    _listener = engine::Log::Listen([this](const engine::LogEntry& entry) {
        // Whatever is neither information nor warning is bad, but a plain error is excused until
        // 1800 calm frames have passed.
        const bool isBad = entry.Type != engine::LogType::Information && entry.Type != engine::LogType::Warning;
        // An exception is a fault of the game's own, whatever its services do.
        const bool isExcused = entry.Type == engine::LogType::Error && _framesOfPeace < Aftermath;
        if (isBad && !isExcused) _isContent = false;
    });
}

// The listener holds a pointer to this object and must not outlive it.
Watchdog::~Watchdog() { engine::Log::StopListening(_listener); }

void Watchdog::Look(bool areServicesWell) {
    _framesOfPeace = areServicesWell ? _framesOfPeace + 1 : 0;
    // The frame is counted first, in good times and bad. After an upset, 1801 calm frames have to
    // pass before worries are looked at again.
    if (++_frame % LookEvery == 0 && _framesOfPeace > Aftermath) LookForWorries();
}

void Watchdog::LookForWorries() {
    for (Worry& worry : _worries) {
        // While time stands still, the count of such a worry is kept, neither raised nor reset.
        if (worry.IsOfTheRun && Time::Scale() == 0) continue;
        // Counts looks in a row, one each second: a single look without the bad state starts it
        // over. A patience of 60 is used up at the 60th look, and each further one logs again.
        worry.LastedFor = worry.IsThere() ? worry.LastedFor + 1 : 0;
        if (worry.LastedFor < worry.Patience) continue;
        Log::Error("{}, for {} s now.", worry.What, worry.LastedFor);
        // Set here as well, so the verdict does not wait for the log to deliver the entry.
        _isContent = false;
    }
}
