#include "hazards/zones/StickyStuffTarget.h"

COMPONENT(StickyStuffTarget, Component)
