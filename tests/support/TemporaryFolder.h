#pragma once
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

// An empty folder that is gone after the test.
struct TemporaryFolder {
    std::string Path = "/tmp/tumblegrove-test-XXXXXX";

    TemporaryFolder() {
        if (!mkdtemp(Path.data())) throw std::runtime_error("cannot make a folder for the test");
    }
    ~TemporaryFolder() { std::filesystem::remove_all(Path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
};
