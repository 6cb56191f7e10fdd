#pragma once
#include <cstdint>
#include <string>

namespace engine {

// A coroutine owned by a component, resumed once per frame after all frame hooks.
//   Task Door::Open() { while (!_unlocked) co_await NextFrame(); co_await Seconds(0.5f); ... }
//   StartTask(Open());
// Write tasks as member functions, take parameters by value, and wait with a loop. Never put a
// lambda that captures a text, list or shared pointer inside a co_await expression: the compiler
// destroys such captures twice.
class Task;
struct StartedTask;

// Names a started task. One that has ended is simply no longer running.
class TaskHandle {
public:
    bool IsRunning() const;
    void Stop();

private:
    friend class TaskRunner;
    StartedTask* _task = nullptr;  // used again for other tasks, never freed
    uint64_t _number = 0;
};

}  // namespace engine

#include "engine/core/TaskDetail.h"
