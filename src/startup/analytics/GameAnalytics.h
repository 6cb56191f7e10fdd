#pragma once

class BaseMode;

// Tells the analytics service what happens in the game.
namespace GameAnalytics {
inline void VaziDeath(const BaseMode* mode) {}
}  // namespace GameAnalytics
