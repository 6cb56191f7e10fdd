#pragma once
#include <string>

#include <benchmark/benchmark.h>

// Two ways to do the same in one run. Printed is how many times longer the first one takes, which
// means the same on every machine.
//   RATIO("cloning a template", "making it by hand", 4, Clone, ByHand);
struct Ratio {
    const char* What;
    const char* Baseline;
    double AtMost;
    std::string Measured;  // the names of the two
    std::string Against;
    int Repetitions = 100;
};
bool AddRatio(Ratio ratio, void (*measured)(benchmark::State&), void (*against)(benchmark::State&));

#define RATIO(what, baseline, atMost, measured, against) \
    static const bool ratioOf##measured = AddRatio({what, baseline, atMost, #measured, #against}, measured, against)
