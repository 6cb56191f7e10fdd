// What nearly every file of the game includes.
#pragma once
#include "engine/Engine.h"
#include "engine/Precompiled.h"
#include "engine/data/Json.h"
