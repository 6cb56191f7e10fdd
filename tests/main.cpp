#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "support/CleanSlate.h"
#include "support/TemporaryFolder.h"

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    TemporaryFolder playerData;
    engine::Files::SetDataFolder(playerData.Path);
    CleanBetweenTests();
    return RUN_ALL_TESTS();
}
