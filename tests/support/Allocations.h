#pragma once
#include <cstdint>

// How often this program has asked for memory, on all threads.
int64_t CountAllocations();
