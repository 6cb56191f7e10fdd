#include "engine/core/Recycled.h"

namespace engine {

std::pmr::memory_resource& RecycledMemory() {
#if __has_feature(address_sanitizer)
    return *std::pmr::new_delete_resource();  // or it could not see a use after the end
#else
    static auto& memory = *new std::pmr::synchronized_pool_resource;  // outlives every coroutine
    return memory;
#endif
}

}  // namespace engine
