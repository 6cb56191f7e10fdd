/*
 * Makes known to the engine a graphic that draws nothing.
 */
#include "presentation/widgets/TouchZone.h"

COMPONENT(TouchZone, Graphic)
