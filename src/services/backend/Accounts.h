#pragma once
#include <variant>

#include "backend/request/BackendClient.h"
#include "services/backend/World.h"

namespace host {

// Who may sign in as whom. Each answers with the player's id, or with why not.
struct Refusal {
    std::string Text;
};
using AccountAnswer = std::variant<std::string, Refusal>;

AccountAnswer Register(World& world, const engine::JsonTree& data);
AccountAnswer Authenticate(World& world, const engine::JsonTree& data);
AccountAnswer ChangeDetails(World& world, const std::string& player, const engine::JsonTree& data);
// `player` is the one signed in, or empty.
AccountAnswer Connect(World& world, const std::string& player, BackendRequest::Kind kind, const engine::JsonTree& data);

// Others who are linked to a sign-in service that the player is linked to.
engine::JsonTree PlatformFriends(World& world, const std::string& player);

}  // namespace host
