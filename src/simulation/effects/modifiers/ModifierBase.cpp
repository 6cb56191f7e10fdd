/*
 * Compares a condition with the stored state each frame, so start and end run only when it
 * changes.
 */
#include "simulation/effects/modifiers/ModifierBase.h"

COMPONENT(ModifierBase, Component)

void ModifierBase::Initialize() {
    _active = false;
    EndModifier();
}

void ModifierBase::OnFrame() {
    if (MeetsStartCondition() != _active) {
        _active = !_active;
        if (_active)
            StartModifier();
        else
            EndModifier();
    }
    if (_active) UpdateModifier();
}
