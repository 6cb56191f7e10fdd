#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class GameResult;

// Draws the chest that a run has picked up, and names it or says that there was no room for it. False, and nothing is
// touched, when there is none.
bool ShowFoundChest(const GameResult& result, Image& image, RichTextLabel& label);
