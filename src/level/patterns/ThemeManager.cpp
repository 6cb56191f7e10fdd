#include "level/patterns/ThemeManager.h"

ENUMERATION(ThemeManager::ThemeType, NightMountain, Vape, Halloween, Gold, Christmas, Beach, CringeCavern,
            CandyWonderland, Zoo, Moltrane, Tutorial)
