#include <cstdlib>

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "support/CleanSlate.h"
#include "support/TemporaryFolder.h"

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LC_TIME", "LANGUAGE"}) unsetenv(variable);
    setenv("LANG", "en_US.UTF-8", true);  // a new player's game speaks the system's language
    TemporaryFolder playerData;
    engine::Files::SetDataFolder(playerData.Path);
    CleanBetweenTests();
    return RUN_ALL_TESTS();
}
