#include "foundation/Routine.h"

namespace Routine {

// Shared, so that an immediate success costs nothing.
const RoutineOf<>& Success() {
    static const RoutineOf<> success = Poll([] { return Result::Success(); });
    return success;
}

RoutineOf<> Delay(TimeSpan delay) { return Success().Delay(delay); }

Steps<> Yield(std::shared_ptr<IRoutine> started) {
    while (!started->IsResolved()) co_yield Empty;
}

}  // namespace Routine
