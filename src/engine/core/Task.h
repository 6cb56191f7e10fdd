#pragma once
#include <coroutine>
#include <memory>
#include <string>

namespace engine {

// A coroutine owned by a component, resumed once per frame after all frame hooks.
//   Task Door::Open() { while (!_unlocked) co_await NextFrame(); co_await Seconds(0.5f); ... }
//   StartTask(Open());
// Write tasks as member functions, take parameters by value, and wait with a loop. Never put a
// lambda that captures a text, list or shared pointer inside a co_await expression: the compiler
// destroys such captures twice.
class Task;

class TaskHandle {
public:
    bool IsRunning() const;
    void Stop();

private:
    friend class TaskRunner;
    std::weak_ptr<void> _task;
};

}  // namespace engine

#include "engine/core/TaskDetail.h"
