/*
 * Replaces the program's plain new and delete with malloc and free, counting each request, even
 * one that then fails.
 */
#include "Allocations.h"

#include <cstdlib>
#include <new>

namespace {
size_t Count = 0;
}

size_t Allocations() { return Count; }

void* operator new(size_t size) {
    ++Count;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
