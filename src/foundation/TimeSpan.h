#pragma once
#include <chrono>
#include <string>

#include "foundation/Engine.h"

// A signed stretch of time in ticks of 100 ns, written 2s, 500ms or 36h.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
using namespace std::chrono_literals;

// [-][d.]hh:mm:ss[.fffffff], for instance "00:00:02" and "1.12:00:00".
std::string ToText(TimeSpan span);
