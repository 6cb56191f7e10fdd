#pragma once
#include "foundation/Routine.h"
#include "platform/SignIn.h"

// The services that players sign in with, as routines.
namespace SocialServices {

enum class Services { GooglePlay, GameCenter, Facebook, Guest };  // kept in the player's file

Services DeviceService();  // the device's own

namespace GooglePlay {
RoutineOf<> Initialize();
RoutineOf<> Connect();
RoutineOf<> Disconnect();
RoutineOf<std::string> GetAuthCode();
RoutineOf<std::string> GetToken();
}  // namespace GooglePlay

namespace GameCenter {
RoutineOf<> Connect();
RoutineOf<SignIn::Signature> GetSignature();
}  // namespace GameCenter

namespace Facebook {
RoutineOf<> Connect();
RoutineOf<> Disconnect();
RoutineOf<std::string> GetToken();
}  // namespace Facebook

}  // namespace SocialServices
