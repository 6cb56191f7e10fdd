/*
 * Replaces the global operator new and delete with malloc and free, and counts each request in an
 * atomic, since any thread may ask.
 */
#include "support/Allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace {
std::atomic<int64_t> Count;
}

int64_t CountAllocations() { return Count; }

void* operator new(size_t size) {
    ++Count;
    // malloc(0) may return null, which would look like a lack of memory.
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++Count;
    return std::malloc(size ? size : 1);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
