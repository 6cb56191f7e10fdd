#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class GameResult;

// Draws and names the chest that a run has picked up. False, and nothing is touched, when there is none.
bool ShowFoundChest(const GameResult& result, Image& image, RichTextLabel& label);
