#pragma once
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "foundation/Engine.h"
#include "foundation/FlagExtensions.h"

namespace Routine {
// In which passes a routine takes its steps.
enum class Updates : int32_t { None = 0, Default = 1, Late = 2, Fixed = 4, All = -1 };
FLAGS(Updates)
}  // namespace Routine

// A started routine. It ends by itself and cannot be stopped.
class IRoutine {
public:
    virtual ~IRoutine() = default;
    bool IsResolved() const { return _isResolved; }  // one step after its last result

protected:
    explicit IRoutine(Routine::Updates updates) : _updates(updates) {}

private:
    friend class RoutineManager;
    virtual bool Next() = 0;  // false at the end
    virtual void Close() = 0;

    Routine::Updates _updates;
    bool _isResolved = false;
};

// Steps all started routines, in the order of their start. Made by the first one; it survives scene
// loads, and so do they.
class RoutineManager : public Component {
public:
    static void Start(std::shared_ptr<IRoutine> routine);

    void OnPhysicsStep() override { Step(Routine::Updates::Fixed); }
    void OnFrame() override { Step(Routine::Updates::Default); }
    void OnLateFrame() override { Step(Routine::Updates::Late); }

private:
    void Step(Routine::Updates pass);

    std::vector<std::shared_ptr<IRoutine>> _routines;
};
