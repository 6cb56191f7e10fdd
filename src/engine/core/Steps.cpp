/*
 * Runs a step sequence to its end in one call and counts nested drains, also when a step throws.
 */
#include "engine/core/Steps.h"

namespace engine {

namespace {
int Draining = 0;
}

void StepSequence::Drain() {
    struct Depth {
        Depth() { ++Draining; }
        ~Depth() { --Draining; }
    } depth;
    while (Next()) {
    }
}

bool StepSequence::IsDraining() { return Draining > 0; }

}  // namespace engine
