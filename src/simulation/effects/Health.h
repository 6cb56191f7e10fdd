#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/effects/ChangeTypes.h"

class FXBase;
class Vazi;

// Whether the rider is on the ball, and the short time after a hit in which nothing hurts.
class Health : public Component {
public:
    float HurtTime = 0.2f;           // seconds for which a hit stops the game
    float InvincibleHurtTime = 2;    // seconds, times the factor below
    float PeriodOfGraceTime = 0.1f;  // the factor at the start of a run
    Ref<FXBase> HurtFX;

    bool IsDead = false;
    float InvincibleHurtTimeFactor = 0.1f;

    void Init(Vazi* vazi);  // for a run
    void TryHurt();         // unless invincible or dead, or the run is over
    void Hurt(bool die);
    void HurtEffect(bool timeFreeze);
    void InvincibleEffect() { _invincibleHurtTime = InvincibleHurtTime * InvincibleHurtTimeFactor; }
    void Recover();
    void TrySpawnHurtFX(ChangeTypes type, Vector2 position);
    static bool CanHurtFXSpawn(ChangeTypes type);
    bool IsHurtInvincible() const { return _invincibleHurtTime > 0; }

    void OnFrame() override { _invincibleHurtTime -= Time::Delta(); }

private:
    Ref<Vazi> _vazi;
    float _invincibleHurtTime = 0;  // seconds left
};
