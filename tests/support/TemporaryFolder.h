#pragma once
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "engine/data/Files.h"

// An empty folder that is gone after the test.
struct TemporaryFolder {
    std::string Path = "/tmp/tumblegrove-test-XXXXXX";

    TemporaryFolder() {
        if (!mkdtemp(Path.data())) throw std::runtime_error("cannot make a folder for the test");
    }
    ~TemporaryFolder() {
        engine::Files::Finish();  // a player's file may still be on its way into it
        std::filesystem::remove_all(Path);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
};
