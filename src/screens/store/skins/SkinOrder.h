#pragma once
#include "backend/records/Skins.h"

int CopiesToUnlock(const Data::SkinConfigData& skin);

// Whether the skins screen lists it for this player, today.
bool IsSkinListed(const Data::SkinConfigData& skin);

// What he can do most with comes first: unlock, wear, buy cheaply, go on collecting.
bool IsSkinListedBefore(const Data::SkinConfigData& a, const Data::SkinConfigData& b);
