#pragma once
#include "foundation/Singleton.h"

// The looks that a level can have.
class ThemeManager : public Singleton<ThemeManager> {
public:
    enum class ThemeType {
        NightMountain,
        Vape,
        Halloween,
        Gold,
        Christmas,
        Beach,
        CringeCavern,
        CandyWonderland,
        Zoo,
        Moltrane,
        Tutorial,
    };
};
