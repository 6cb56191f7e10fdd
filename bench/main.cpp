#include <cstdio>
#include <map>
#include <string>
#include <vector>

#include "Ratio.h"

namespace {

std::vector<Ratio>& Ratios() {
    static std::vector<Ratio> ratios;
    return ratios;
}

// Prints what stands alone, and keeps the best time of each side of a ratio: the others were disturbed.
class Reporter : public benchmark::ConsoleReporter {
public:
    std::map<std::string, double> Nanoseconds;
    bool HasFailed = false;

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs)
            if (run.error_occurred) return HasFailed = true, ConsoleReporter::ReportRuns({run});
        if (!Nanoseconds.contains(runs.front().run_name.function_name)) return ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            double& best = Nanoseconds[run.run_name.function_name];
            double time = run.cpu_accumulated_time / double(run.iterations) * 1e9;
            if (best == 0 || time < best) best = time;
        }
    }
};

}  // namespace

bool AddRatio(const Ratio& ratio, void (*measured)(benchmark::State&), void (*against)(benchmark::State&)) {
    Ratios().push_back(ratio);
    // Many short runs: on a busy machine some of them go undisturbed.
    benchmark::RegisterBenchmark(ratio.Measured, measured)->MinTime(0.005)->Repetitions(ratio.Repetitions);
    benchmark::RegisterBenchmark(ratio.Against, against)->MinTime(0.005)->Repetitions(ratio.Repetitions);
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
    Reporter reporter;
    for (const Ratio& ratio : Ratios()) reporter.Nanoseconds[ratio.Measured] = reporter.Nanoseconds[ratio.Against] = 0;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    bool isFastEnough = !reporter.HasFailed;
    for (const Ratio& ratio : Ratios()) {
        double measured = reporter.Nanoseconds[ratio.Measured], against = reporter.Nanoseconds[ratio.Against];
        if (measured == 0 || against == 0) continue;  // filtered out
        std::printf("%s: %.2f times %s (at most %g)\n", ratio.What, measured / against, ratio.Baseline, ratio.AtMost);
        isFastEnough &= measured <= against * ratio.AtMost;
    }
    return isFastEnough ? 0 : 1;
}
