#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Dresses the rider.
class LunsaSkin : public Component {
public:
    void SetSkin(const std::string& skin) {}
};
