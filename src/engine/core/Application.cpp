/*
 * Keeps program-wide state in variables of this file behind static functions: leaving, focus,
 * pause, frame rate and start options. Quit only sets a flag that others ask for. SetPaused and
 * SetFocus swap in the new value first and tell the components only if it differs from the old.
 */
#include "engine/core/Application.h"

#include <algorithm>
#include <atomic>

#include "engine/core/SceneObjectAccess.h"

namespace engine {

namespace {
bool Quitting = false;
bool Focus = true;
// Atomic, unlike its neighbours, because other threads may ask for it.
std::atomic<bool> Paused = false;
int FramesPerSecond = 60;
std::map<std::string, std::string>& Options() {
    static std::map<std::string, std::string> options;
    return options;
}
}  // namespace

void Application::Quit() { Quitting = true; }
bool Application::IsQuitting() { return Quitting; }

const std::string& Application::Version() {
    static const std::string version = GAME_VERSION;
    return version;
}

int Application::FrameRate() { return FramesPerSecond; }
void Application::SetFrameRate(int rate) { FramesPerSecond = std::clamp(rate, 1, 1000); }

bool Application::HasFocus() { return Focus; }
bool Application::IsPaused() { return Paused; }

void Application::SetPaused(bool paused) {
    if (Paused.exchange(paused) != paused) SceneObjectAccess::TellPaused(paused);
}

void Application::SetFocus(bool focus) {
    if (std::exchange(Focus, focus) != focus) SceneObjectAccess::TellFocus(focus);
}

const std::string* Application::Option(const std::string& name) {
    auto found = Options().find(name);
    // Points into the map itself, so SetOptions ends its validity.
    return found == Options().end() ? nullptr : &found->second;
}
void Application::SetOptions(std::map<std::string, std::string> options) { Options() = std::move(options); }

}  // namespace engine
