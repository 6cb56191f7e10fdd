#pragma once
#include <memory>

#include "backend/records/Skins.h"

// What the ball and its rider wear in the present run: the player's skins, or those of the player whose
// run is shown. None: unchanged.
struct SkinsOfRun {
    std::shared_ptr<Data::SkinConfigData> Torvek, Lunsa;

    static SkinsOfRun Find(bool isGhostReplay);
};
