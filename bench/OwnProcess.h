#pragma once
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <vector>

#include <fmt/ranges.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "support/TemporaryFolder.h"

// A benchmark that needs a fresh program starts itself again, and hands over what it has found there.
class OwnProcess {
public:
    static bool IsThis() { return std::getenv(FileVariable); }
    static void Report(const std::vector<double>& findings) {
        std::ofstream(std::getenv(FileVariable)) << fmt::format("{}", fmt::join(findings, "\n"));
    }
    // Nothing when it has failed.
    static std::vector<double> Run(const char* benchmark) {
        TemporaryFolder folder;
        const std::string file = folder.Path + "/findings";
        const std::string command = fmt::format("{}={} /proc/{}/exe --benchmark_filter='^{}/' >/dev/null 2>&1",
                                                FileVariable, file, getpid(), benchmark);
        if (std::system(command.c_str()) != 0) return {};
        std::ifstream input(file);
        return {std::istream_iterator<double>(input), {}};
    }

private:
    static constexpr const char* FileVariable = "VAZI_FINDINGS";
};
