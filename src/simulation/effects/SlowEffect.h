#pragma once
#include "simulation/effects/BaseEffect.h"

class LunsaRagdoll;

// Drags on the ball, on the rider that fell off it, or on both. While one is at work another one only
// adds its target to it.
class SlowEffect : public BaseEffect {
public:
    SlowEffect(Vazi* vazi, float duration, float drag, ::EffectType type);
    SlowEffect(LunsaRagdoll* ragdoll, float duration, float drag, ::EffectType type);

    void UnaffectVazi();  // has left the slow place
    void UnaffectLunsaRagdoll();

    bool IsPositive() const override { return false; }
    void Update() override;
    void Destroy() override;

private:
    void Affect(Vazi* vazi, float drag, bool SlowEffect::* target);
    void SetDrag(float drag);

    bool _affectVazi = false, _affectLunsaRagdoll = false;
    float _drag = 0;
};
