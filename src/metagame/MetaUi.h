#pragma once
#include "foundation/Door.h"

// What the managers of the progression ask of screens and tutorials.
class MetaUi : public Door<MetaUi> {};
