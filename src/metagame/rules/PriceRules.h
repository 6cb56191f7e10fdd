#pragma once
#include "backend/records/GameConfiguration.h"

// What skins and offered items cost.
namespace Rules {

constexpr int FirstRiderSkin = 2000;
constexpr bool IsBallSkin(int id) { return id < FirstRiderSkin; }
// The rider's skin that goes with one of the ball.
constexpr int RiderSkinFor(int ballSkin) { return ballSkin + 1000; }

// Rez for the copies still missing; half of it while the shop offers the skin, unless only the shop has it.
int SkinPrice(const Data::GameConfiguration::SkinsConfig& config, Data::SkinRarity rarity, int copiesOwned,
              bool isOffered);

constexpr int FirstRezPackFactor = 2;  // each pack gives so much more the first time

// Each copy bought since the offer began makes the next one dearer.
int64_t OfferedItemPrice(int cost, int timesBought, int amount);

}  // namespace Rules
