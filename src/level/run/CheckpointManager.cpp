#include "level/run/CheckpointManager.h"

COMPONENT(CheckpointManager, Component)
