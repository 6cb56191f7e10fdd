#pragma once
#include <string_view>

#include "engine/core/Component.h"

namespace engine {

// Resumes all started tasks, in the order of their start.
class TaskRunner {
public:
    static TaskHandle Start(Component& owner, Task task, std::string_view group);
    static void Stop(Component& owner);
    static void Stop(const Component& owner, std::string_view group);

    static void Resume();  // once per frame, after the frame hooks
    static size_t Count();
    static void Clear();

private:
    static void ResumeWhenReady(StartedTask& task);
    static void LogFailure(const StartedTask& task);
    static void FreeEnded();
};

}  // namespace engine
