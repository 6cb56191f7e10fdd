#pragma once
#include <functional>
#include <utility>

// What a dialog does for its caller. It may outlive that caller: capture a Ref where the caller can be destroyed.
using DialogAction = std::function<void()>;

// Runs the action, if there is one, and forgets it. It is taken out first, since it may put another in its place.
inline void RunOnce(DialogAction& action) {
    if (const DialogAction taken = std::exchange(action, nullptr)) taken();
}
