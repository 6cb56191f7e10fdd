/*
 * Hands a component's tasks to TaskRunner with the component itself as owner, passing on the group
 * where one is given.
 */
#include "engine/core/Component.h"

#include "engine/core/TaskRunner.h"

COMPONENT(engine::Component, void, IsEnabled, SetEnabled)

namespace engine {

TaskHandle Component::StartTask(Task task, std::string_view group) {
    return TaskRunner::Start(*this, std::move(task), group);
}
void Component::StopTasks() { TaskRunner::Stop(*this); }
void Component::StopTasks(std::string_view group) { TaskRunner::Stop(*this, group); }

}  // namespace engine
