#include "engine/core/Component.h"

#include "engine/core/TaskRunner.h"

COMPONENT(engine::Component, void, IsEnabled, SetEnabled)

namespace engine {

const ClassInfo& Component::Class() const {
    if (!_class) _class = Registry::FindClass(typeid(*this));
    if (!_class) throw std::logic_error(std::string("a component's class is not registered: ") + typeid(*this).name());
    return *_class;
}

TaskHandle Component::StartTask(Task task, std::string_view group) {
    return TaskRunner::Start(*this, std::move(task), group);
}
void Component::StopTasks() { TaskRunner::Stop(*this); }
void Component::StopTasks(std::string_view group) { TaskRunner::Stop(*this, group); }

}  // namespace engine
