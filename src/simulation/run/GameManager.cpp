#include "simulation/run/GameManager.h"

COMPONENT(GameManager, Component)
