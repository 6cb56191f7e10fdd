#include "app/LostWindow.h"

#include <csignal>
#include <utility>

#include "engine/core/Application.h"
#include "engine/core/Log.h"

#include <SDL.h>
#include <SDL_syswm.h>  // last: the macros of X11 have everyday names

namespace {

bool IsLost = false;

// Only X11 needs this. Other displays ask the game to quit.
int OnLost(Display*) {
    if (!std::exchange(IsLost, true)) engine::Log::Error("The game ends, because its window is gone.");
    engine::Application::Quit();
    return 0;
}

int OnRefusedRequest(Display* display, XErrorEvent* event) {
    if (event->error_code == BadDrawable) return OnLost(display);
    if (!IsLost) engine::Log::WarningOnce("The display refused a request with error {}.", event->error_code);
    return 0;
}

// The library would end the program by itself. It has locked the display for the thread that met the error, and another
// one may wait for it.
void LetTheGameEnd(Display* display, void*) { XUnlockDisplay(display); }

// While the game is minimised it draws nothing, and so meets no error.
int OnDisplayEvent(void*, SDL_Event* event) {
    if (event->type != SDL_SYSWMEVENT) return 1;
    const XEvent& said = event->syswm.msg->msg.x11.event;
    if (said.type == DestroyNotify) OnLost(said.xany.display);
    return 0;  // nobody else reads these
}

}  // namespace

void SurviveRefusedRequests() { XSetErrorHandler(OnRefusedRequest); }

bool IsWindowLost() { return IsLost; }

void EndWhenWindowIsLost() {
    auto onHangUp = [](int) { std::raise(SIGTERM); };  // which asks the game to quit
    if (std::signal(SIGHUP, onHangUp) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);

    XSetIOErrorHandler(OnLost);
    SDL_SysWMinfo window;
    SDL_VERSION(&window.version);
    if (!SDL_GetWindowWMInfo(SDL_GL_GetCurrentWindow(), &window) || window.subsystem != SDL_SYSWM_X11) return;
    XSetIOErrorExitHandler(window.info.x11.display, LetTheGameEnd, nullptr);
    SDL_SetEventFilter(OnDisplayEvent, nullptr);
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}
