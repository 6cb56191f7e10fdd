#include "backend/user/UserSurroundings.h"
#include "simulation/run/GameManager.h"

namespace {

// The game as the player's account sees it.
class AccountScreens : public UserSurroundings {
public:
    bool IsGameRunning() const override { return GameManager::Instance() != nullptr; }
    bool IsEditingPatterns() const override { return IsGameRunning() && GameManager::Instance()->IsEditing; }
};

const bool areSurroundingsOpen = UserSurroundings::Open<AccountScreens>();

}  // namespace
