#include "app/LostWindow.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Preferences.h"

#include <X11/Xlib.h>  // last: its macros have everyday names

// Only X11 needs this: its library ends the program by itself. Other displays ask the game to quit.
namespace {

[[noreturn]] int End(Display*) {
    engine::Log::Error("The game ends, because its window is gone.");
    engine::Application::SetPaused(true);
    engine::Preferences::Save();
    std::exit(1);
}

int OnRefusedRequest(Display* display, XErrorEvent* event) {
    if (event->error_code == BadDrawable) End(display);
    engine::Log::WarningOnce("The display refused a request with error {}.", event->error_code);
    return 0;
}

}  // namespace

void EndWhenWindowIsLost() {
    XSetIOErrorHandler(End);
    XSetErrorHandler(OnRefusedRequest);
}
