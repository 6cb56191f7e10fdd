#pragma once
#include "backend/request/BackendClient.h"
#include "foundation/Engine.h"

// Messages that the backend sends unasked. A manager says which of them it handles, until it is gone:
//
//   Backend::OnMessage("User_GainXP", this, &UserManager::OnGainXP);
//   Backend::OnMessage("Reward_Acquired", this, &RewardManager::OnRewardAcquired);
//
// The objectives' progress and the shop's stock go straight to their managers this way.
// The handler takes the record that the message carries, or nothing. A message that does not fit is
// logged and dropped.
namespace Backend {

// ---- what they carry; challenges also carry a whole Data::Challenge::Entry ----
struct GainXP {
    int Amount = 0;
    int64_t Total = 0;
    std::string Reason;
};
struct ProgressObjective {
    int Id = 0;
    int Progress = 0;
};
struct ReduceShopEquipment {
    int Index = 0;
    int Left = 0;
};
struct ChallengeID {
    std::string challengeID;
};

void OnMessage(std::string_view code, Ref<Object> owner, std::function<void(const JsonTree&)> handle);

template <class Owner, class Base, class Record>
void OnMessage(std::string_view code, Owner* owner, void (Base::*handle)(const Record&)) {
    OnMessage(code, Ref<Object>(owner), [=](const JsonTree& data) { (owner->*handle)(Json::FromTree<Record>(data)); });
}
template <class Owner, class Base>
void OnMessage(std::string_view code, Owner* owner, void (Base::*handle)()) {
    OnMessage(code, Ref<Object>(owner), [=](const JsonTree&) { (owner->*handle)(); });
}

}  // namespace Backend
