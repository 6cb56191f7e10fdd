#pragma once
#include <memory>
#include <string>

#include "backend/records/Skins.h"

class Vazi;

// Knows all skins, those that the player owns and those that he wears.
class SkinsManager {
public:
    static SkinsManager* Instance() { return nullptr; }

    std::shared_ptr<Data::SkinConfigData> CurrentTorvekSkinConfig() const { return nullptr; }
    std::shared_ptr<Data::SkinConfigData> CurrentLunsaSkinConfig() const { return nullptr; }
    std::shared_ptr<Data::SkinConfigData> GetSkinConfigFromID(int id) const { return nullptr; }
    // Of an owned one that the ball or its rider does not wear.
    std::string GetRandomTorvekSkinName(const Vazi& vazi) const { return {}; }
    std::string GetRandomLunsaSkinName(const Vazi& vazi) const { return {}; }
};
