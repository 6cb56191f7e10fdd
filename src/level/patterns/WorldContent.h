#pragma once
#include "level/patterns/PatternData.h"

// The templates and pictures of the world that is played.
namespace WorldContent {

// Reads all that the theme's patterns place, one file in each step, so that no frame of the run has to wait for one.
// The pictures of menus and other worlds give up their memory.
Steps<> Load(ThemeManager::ThemeType theme, PatternList patterns);
Task LoadWhileFramesGoOn(ThemeManager::ThemeType theme, PatternList patterns);
void Unload();  // the pictures of the run make room for those of the menus

}  // namespace WorldContent
