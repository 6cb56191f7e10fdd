#include "simulation/rider/Lunsa.h"

#include "simulation/rider/LunsaSkin.h"

COMPONENT(Lunsa, Component, DistanceFromVazi, (LunsaSkin, OptionalReference))
