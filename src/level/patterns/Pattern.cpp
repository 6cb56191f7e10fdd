#include "level/patterns/Pattern.h"

COMPONENT(Pattern, Component)
