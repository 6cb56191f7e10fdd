#include "simulation/effects/BaseEffect.h"

#include "engine/core/Time.h"

void BaseEffect::Update() { DurationLeft -= engine::Time::Step(); }
