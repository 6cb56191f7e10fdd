/*
 * Keeps the started routines in one list and gives each a step in the passes its flags name. Start
 * makes the manager when there is none and appends to its list. Step marks and closes a routine
 * that ends or throws, and drops the ended ones after the loop.
 */
#include "foundation/RoutineManager.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"

COMPONENT(RoutineManager, Component)

void RoutineManager::Start(std::shared_ptr<IRoutine> routine) {
    static Ref<RoutineManager> manager;
    if (!manager) {
        SceneObject* object = SceneObject::Create("RoutineManager");
        Scenes::SurviveLoads(object);
        manager = object->Add<RoutineManager>();
    }
    manager->_routines.push_back(std::move(routine));
}

void RoutineManager::Step(Routine::Updates pass) {
    bool someEnded = false;
    // By index and with the length read anew: steps start further routines, which join this pass.
    for (size_t i = 0; i < _routines.size(); ++i) {
        // Refers to the routine, not to its slot, since a step that starts another may move the
        // vector's storage.
        IRoutine& routine = *_routines[i];
        if (!HasAllFlag(routine._updates, pass) || routine._isResolved) continue;
        try {
            if (routine.Next()) continue;
        } catch (...) {
            Log::CaughtException("a routine");
        }
        routine._isResolved = someEnded = true;
        routine.Close();
    }
    if (someEnded) std::erase_if(_routines, [](const auto& routine) { return routine->IsResolved(); });
}
