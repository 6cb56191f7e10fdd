#pragma once
#include <limits>

#include "backend/records/User.h"
#include "backend/user/GameConfigurationManager.h"
#include "foundation/EngineExtensions.h"
#include "foundation/Failure.h"
#include "metagame/rules/EntryOf.h"

// The few things that every manager of the progression reaches for. For their source files only.
namespace Meta {

// A countdown stands at this while its request is out: no frame's time can lower it.
constexpr float Held = std::numeric_limits<float>::max();

// Both are replaced whole from time to time: use them at once.
inline const Data::GameConfiguration& Config() { return *GameConfigurationManager::Instance(); }
Data::User::Server& Player();

const std::string& PlayerID();
void SavePlayer();
void ReloadPlayer();  // after a reply that lacks what it gave him
int64_t ServerNow();  // milliseconds since 1970

void Count(Data::Statistic::Stat stat, double increment = 1);
void Deliver(const std::vector<Data::User::EquipmentRewardData>& items,
             const std::vector<Data::User::SkinRewardData>& skins);

std::string Translate(std::string_view key);
void ShowMessage(std::string_view key);
// For requests that repeat by themselves, so that their messages do not pile up.
bool IsShown(const Failure& failure);
void PopupOnce(const Failure& failure);

using Rules::EntryOf;

// A list of a reply, without its holes.
template <class T>
std::vector<Data::Shared<T>> Present(std::vector<Data::Shared<T>> list) {
    std::erase(list, nullptr);
    return list;
}

}  // namespace Meta
