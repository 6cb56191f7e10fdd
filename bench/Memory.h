#pragma once
#include <fstream>
#include <string>

#include <unistd.h>

// What a process has in memory, with its part of the system's libraries.
inline double MegabytesOf(pid_t process) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string word; status >> word;)
        if (double kilobytes; word == "VmRSS:" && status >> kilobytes) return kilobytes / 1024;
    return 0;
}
