#include "support/CleanSlate.h"

#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserSurroundings.h"

// Registers, before main runs, a step after each test that resets the configuration and the
// surroundings.
static const bool isBackendPutBack = AfterEachTest([] {
    GameConfigurationManager::Reset();
    UserSurroundings::Use(nullptr);
});
