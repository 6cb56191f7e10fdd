#pragma once
#include <clocale>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

// While it lives, the C library writes a decimal comma. The build makes the locale.
struct GermanSystem {
    GermanSystem() {
        auto locales = std::filesystem::canonical("/proc/self/exe").parent_path() / "locales";
        setenv("LOCPATH", locales.c_str(), 1);
        if (!std::setlocale(LC_ALL, "de_DE.UTF-8")) throw std::runtime_error("no German locale in " + locales.string());
    }
    ~GermanSystem() {
        std::setlocale(LC_ALL, "C");
        unsetenv("LOCPATH");
    }
};
