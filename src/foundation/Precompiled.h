// What nearly every file of the game includes.
#pragma once
#include "engine/Precompiled.h"  // first: it says how the JSON library is read

#include "engine/Engine.h"
#include "engine/data/Json.h"
