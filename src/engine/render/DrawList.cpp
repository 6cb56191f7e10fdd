#include "engine/render/DrawList.h"
