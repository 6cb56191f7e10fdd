#include "simulation/rider/LunsaSkin.h"

COMPONENT(LunsaSkin, Component)
