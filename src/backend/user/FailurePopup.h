#pragma once
#include "engine/core/Notice.h"
#include "foundation/Failure.h"

// How the player learns of a failure, or does not because it repairs itself.

enum class FailureRepairType { UserServerData, LootBoxData };  // what can be loaded anew instead

std::string ToString(const Failure& failure);  // in the player's language
std::string GetErrorCodeString(const Failure& failure);

void Popup(const Failure& failure);
bool TryRepair(const Failure& failure, FailureRepairType type);  // in silence; false: loading would not help
void PopupTryRepair(const Failure& failure, FailureRepairType type);

// Whoever keeps the loot boxes loads them, whatever it waits for.
inline Notice<> OnRepairLootBoxes;
