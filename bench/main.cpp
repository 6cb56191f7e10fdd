#include <cstdio>
#include <map>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "Ratio.h"

namespace {

std::vector<Ratio>& Ratios() {
    static std::vector<Ratio> ratios;
    return ratios;
}

// "MainMenuAtRest/5" becomes "main menu at rest/5".
std::string InWords(const std::string& name) {
    std::string words;
    for (char letter : name) {
        const bool isCapital = std::isupper(static_cast<unsigned char>(letter));
        if (isCapital && !words.empty() && words.back() != '/') words += ' ';
        words += isCapital ? char(std::tolower(letter)) : letter;
    }
    return words;
}

void PrintRow(const std::string& what, const std::string& found) {
    std::puts(fmt::format("{:<52} {}", what, found).c_str());
    std::fflush(stdout);
}

// The failure's text, or nothing. Newer versions of the library name it anew.
template <class Run>
const std::string* Failure(const Run& run) {
    if constexpr (requires { run.error_message; })
        return run.error_occurred ? &run.error_message : nullptr;
    else
        return run.skipped ? &run.skip_message : nullptr;
}

// Prints a table as the benchmarks end, and keeps the best time of each side of a ratio: the others were disturbed.
class Table : public benchmark::BenchmarkReporter {
public:
    std::map<std::string, double> Nanoseconds;
    bool HasFailed = false;

    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        const Run& first = runs.front();
        if (const std::string* failure = Failure(first)) {
            HasFailed = true;
            PrintRow(InWords(first.run_name.function_name), "FAILED: " + *failure);
            return PrintCounters(first);
        }
        auto side = Nanoseconds.find(first.run_name.function_name);
        if (side == Nanoseconds.end()) return PrintAlone(first);
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            const double time = run.cpu_accumulated_time / double(run.iterations) * 1e9;
            if (side->second == 0 || time < side->second) side->second = time;
        }
    }

private:
    static void PrintAlone(const Run& run) {
        PrintRow(InWords(run.benchmark_name().substr(0, run.benchmark_name().find("/iterations"))),
                 fmt::format("{:.4g} {}", run.GetAdjustedRealTime(), benchmark::GetTimeUnitString(run.time_unit)));
        PrintCounters(run);
    }
    static void PrintCounters(const Run& run) {
        for (const auto& [name, counter] : run.counters) PrintRow("    " + name, fmt::format("{:.4g}", counter.value));
    }
};

}  // namespace

bool AddRatio(Ratio ratio, void (*measured)(benchmark::State&), void (*against)(benchmark::State&)) {
    // A filter that finds one side finds the other as well.
    ratio.Measured += "/" + ratio.Against;
    ratio.Against = ratio.Measured + "/against";
    Ratios().push_back(ratio);
    // Many short runs: on a busy machine some of them go undisturbed.
    benchmark::RegisterBenchmark(ratio.Measured.c_str(), measured)->MinTime(0.005)->Repetitions(ratio.Repetitions);
    benchmark::RegisterBenchmark(ratio.Against.c_str(), against)->MinTime(0.005)->Repetitions(ratio.Repetitions);
    return true;
}

// Answers 1 when something takes longer than it may, or has found a fault.
int main(int count, char** arguments) {
    // Both sides of a ratio by turns, so that a busy machine slows them alike.
    char interleaved[] = "--benchmark_enable_random_interleaving=true";
    std::vector<char*> all(arguments, arguments + count);
    all.insert(all.begin() + 1, interleaved);
    count = int(all.size());
    benchmark::Initialize(&count, all.data());
    if (benchmark::ReportUnrecognizedArguments(count, all.data())) return 1;
    Table table;
    for (const Ratio& ratio : Ratios()) table.Nanoseconds[ratio.Measured] = table.Nanoseconds[ratio.Against] = 0;
    benchmark::RunSpecifiedBenchmarks(&table);
    bool isFastEnough = !table.HasFailed;
    for (const Ratio& ratio : Ratios()) {
        double measured = table.Nanoseconds[ratio.Measured], against = table.Nanoseconds[ratio.Against];
        if (measured == 0 || against == 0) continue;  // filtered out
        const bool isWithin = measured <= against * ratio.AtMost;
        PrintRow(ratio.What, fmt::format("{}{:.2f} times {}, at most {}",
                                         isWithin ? "" : "FAILED: ", measured / against, ratio.Baseline, ratio.AtMost));
        isFastEnough &= isWithin;
    }
    return isFastEnough ? 0 : 1;
}
