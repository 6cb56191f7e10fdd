#pragma once
#include <memory_resource>

namespace engine {

// Memory for small things that come and go during play, such as coroutines: what is freed serves the next one.
std::pmr::memory_resource& RecycledMemory();

// The base of a promise type whose coroutines live there.
struct InRecycledMemory {
    static void* operator new(size_t size) { return RecycledMemory().allocate(size); }
    static void operator delete(void* memory, size_t size) { RecycledMemory().deallocate(memory, size); }
};

}  // namespace engine
