#pragma once
#include "services/backend/Player.h"

namespace host {

// The players who come with the game. They stand on boards, answer friend requests, take challenges and
// send some, so that nobody plays alone. What they do follows from stored times and from who they are.
bool IsSeeded(World& world, const std::string& player);

// Whenever somebody signs in: makes those who are missing, and has them seen lately.
void ShowUp(World& world);

// Their results belong to a board as soon as somebody looks at it. They follow what players here reach, in an
// event until the first of those has entered it; none of them is as fast as a ball at its top speed.
void PutSeededPlayersOn(World& world, const std::string& board);
void FixUsualSpeed(World& world, const std::string& event);

// At some levels one of them asks for the player's friendship.
void AskForFriendship(Player& player);

}  // namespace host
