#pragma once
#include <cstddef>

// How often the program has asked for memory with `new` so far.
size_t Allocations();
