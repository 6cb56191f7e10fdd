#pragma once
#include "Pattern.h"

// The pattern as the game reads it.
Json PatternFile(const Pattern& pattern);

// Its difficulties and every theme, or some of them, as the bits of an object's tag.
inline int TagOf(int difficulties, int themes = -1) { return difficulties | int(unsigned(themes) << FirstThemeBit); }
