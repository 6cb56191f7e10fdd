#pragma once
#include "level/patterns/PatternData.h"

// The templates and pictures of the world that is played.
namespace WorldContent {

// Reads all that the theme's patterns place, so that no frame of the run has to wait for a file. The pictures of
// menus and other worlds give up their memory.
void Load(ThemeManager::ThemeType theme, const PatternList& patterns);
void Unload();  // the pictures of the run make room for those of the menus

}  // namespace WorldContent
