#pragma once
#include "foundation/Door.h"

// What the managers of the progression ask of the run.
class MetaRun : public Door<MetaRun> {};
