#pragma once
#include <span>
#include <vector>

#include "engine/core/Math.h"

// Points along a line with its corners rounded off, equally far apart: as near to `spacing` as its length
// allows. The first and the last corner are kept.
std::vector<engine::Vector2> RoundedLine(std::span<const engine::Vector2> corners, float spacing);
