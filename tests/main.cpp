#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "support/TemporaryFolder.h"

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    TemporaryFolder playerData;
    engine::Files::SetDataFolder(playerData.Path);
    return RUN_ALL_TESTS();
}
