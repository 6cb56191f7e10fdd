#pragma once
#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

// Calls `work` with each number below `count`, on all cores.
template <class F>
void InParallel(size_t count, F work) {
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.emplace_back([&] {
            for (size_t at; (at = next++) < count;) work(at);
        });
}
