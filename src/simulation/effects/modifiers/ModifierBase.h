#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Watches a condition and changes how something looks and sounds while it holds.
class ModifierBase : public Component {
public:
    void Initialize();  // off, for a new run

    void OnFrame() override;
    void OnDisabled() override { Initialize(); }

protected:
    virtual bool MeetsStartCondition() const = 0;
    // A class that overrides one of these calls it, too. The end also comes without a start.
    virtual void StartModifier() { StartAudio(); }
    virtual void EndModifier() { EndAudio(); }
    virtual void UpdateModifier() {}
    virtual void StartAudio() {}
    virtual void EndAudio() {}

private:
    bool _active = false;
};
