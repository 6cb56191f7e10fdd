#pragma once
#include "Tables.h"

// What the game looks for by theme: the look of the ground, and the background.
void WriteWorlds(const Tables& tables, const Path& built);
// A template for each kind, with all of its looks.
void WriteSelectors(const Tables& tables, const Path& built);
