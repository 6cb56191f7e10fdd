#include "simulation/ghosts/VaziPlaybackRecorder.h"

COMPONENT(VaziPlaybackRecorder, Component)
