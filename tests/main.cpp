#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "support/TemporaryFolder.h"

// It holds its settings until the end, where the leak check does not find them.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    TemporaryFolder playerData;
    engine::Files::SetDataFolder(playerData.Path);
    return RUN_ALL_TESTS();
}
