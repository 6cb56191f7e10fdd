#pragma once
#include <memory>
#include <vector>

#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "level/objects/LevelObjectType.h"
#include "simulation/ball/OnCollision.h"
#include "simulation/effects/BaseEffect.h"
#include "simulation/effects/ChangeTypes.h"
#include "simulation/rider/CharacterFilters.h"

class AnimationSpriteSequence;
class AttachedObject;
class FXPuffCircle;
class FXVaziRecover;
struct GameplayValues;
class Health;
class Lifetime;
class Lunsa;
class LunsaRagdoll;
class SoftBody2D;
class SoundManager;
class VaziModifierBase;
class VaziPlaybackRecorder;
class VaziSkin;
class VaziSweatDrop;
class WaterDrop;

// The player's ball: a soft body that carries the rider around its rim. The hub of a run: input gives
// it commands, hazards and power-ups hand it effects, and it asks its parts to act. A second one
// replays a ghost.
class Vazi : public Component, public ICollisionTarget {
public:
    // ---- set by the template ----
    Ref<engine::Rigidbody> Rigidbody;  // the core
    Ref<MeshRenderer> Mesh;
    Ref<SoftBody2D> SoftBody;
    Ref<Health> HealthModule;
    Ref<::Lifetime> Lifetime;
    Ref<::FXVaziRecover> FXVaziRecover;
    Ref<FXPuffCircle> FXVaziDisappear;
    float DeathRagdollForce = 200;  // flings the rider out and the ball back
    float RecoverForce = 100;
    float InBoostCheckDuration = 1;
    float GladDuration = 0.8f;  // long enough to be seen
    std::shared_ptr<PhysicsMaterial> VaziMaterial;
    std::shared_ptr<Material> DefaultMaterial;
    Ref<::Lunsa> Lunsa;
    Ref<::LunsaRagdoll> LunsaRagdoll;  // template
    Ref<WaterDrop> WaterDropTemplate;
    Ref<WaterDrop> SweatPackWaterDropTemplate;
    Ref<WaterDrop> SweatPackWaterDroplet1Template;
    Ref<WaterDrop> SweatPackWaterDroplet2Template;
    Ref<VaziSweatDrop> SweatPackSweatDropTemplate;
    Ref<SceneObject> SweatPackAroundWater;
    std::vector<Ref<SceneObject>> ObjectsOnVaziLayer;  // with all below them
    std::vector<Ref<SceneObject>> ObjectsOnSoftBodyLayer;
    Ref<VaziPlaybackRecorder> PlaybackRecorder;
    Ref<::VaziSkin> VaziSkin;
    Ref<SceneObject> StartBoostContainer;
    Ref<AnimationSpriteSequence> StartBoostAnimation;
    float LifetimeDepletionRate = 1;  // seconds of lifetime per second

    // ---- commands, written by input or a recording ----
    Vector2 CommandDirection{0, 0};
    float CommandMovementAxisX = 0;
    bool CommandKick = false;       // in the frame of the press
    bool CommandSweatPack = false;  // held

    // ---- state that others write ----
    bool IsGhostReplay = false;       // another player's run
    bool IsReplay = false;            // driven by a recording
    Ref<::LunsaRagdoll> LastRagdoll;  // none while she rides
    bool CanUseSweatPack = true;
    float CurrentLifetimeDepletionRate = 1;
    bool IsUnderwater = false;
    float InBoostTime = 0;
    float GladTime = 0;  // seconds for which it still grins
    Color GhostColor, HurtColor, FrozenColor;
    Color ToxicColor;              // of every drop it sheds
    CharacterFiltersData Filters;  // of the level
    float GhostPowerupSpeedMultiplier = 1;

    // ---- operations ----
    void Init(const CharacterFiltersData* filters);  // the reset for a run
    void SetStartingPosition(Vector2 position);
    // An effect of a kind that is already there only lengthens that one.
    void ActivateEffect(std::shared_ptr<BaseEffect> effect);
    bool HasEffect(EffectType type) const;  // an active one
    template <class T>
    bool HasEffect() const {
        return GetActiveEffect<T>() != nullptr;
    }
    std::shared_ptr<BaseEffect> GetActiveEffect(EffectType type) const;  // active or not
    template <class T>
    std::shared_ptr<T> GetActiveEffect() const {
        for (const auto& effect : _effectList)
            if (auto found = std::dynamic_pointer_cast<T>(effect)) return found;
        return nullptr;
    }
    const std::vector<std::shared_ptr<BaseEffect>>& EffectList() const { return _effectList; }

    void ChangeLifetime(float seconds, ChangeTypes type, LevelObjectType source);
    void TryKill();
    void Kill();
    void CreateRagdoll();
    void Recover();
    void Disappear();
    void RandomSkin();
    void OnCollectedPowerUp();
    void ResetInBoostTime() { InBoostTime = InBoostCheckDuration; }
    void BeGlad() { GladTime = GladDuration; }

    void SetGravityScale(float scale);
    void SetLayers(int vaziLayer, int softBodyLayer);
    void SetShader(const std::shared_ptr<Shader>& shader);
    Vector2 EvaluateCustomPoint(Vector2 localPoint) const;  // on the deformed rim
    Vector2 Position() const;                               // of the soft body
    SoundManager& Sounds() const;                           // for all that it and its rider let hear: a ghost is silent

    bool IsUsingSweatPack() const { return _isUsingSweatPack; }  // thrust in the latest step
    bool IsPaused() const;                                       // a countdown runs
    bool IsInvincible() const;
    bool IsDead() const;  // the rider has fallen off
    static bool IsRunOver();
    static bool HasAntiGravity();  // in this run it falls upwards
    Color CurrentColor() const { return HurtColor * GhostColor * FrozenColor; }
    const std::shared_ptr<Material>& CurrentMaterial() const { return _currentMaterial; }
    GameplayValues& CurrentGameplayValues() const;
    GameplayValues& StartingGameplayValues() const;

    void OnWake() override;
    void OnPhysicsStep() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void CustomOnContactBegan(const Contact& contact, const std::string& parameter) override;

private:
    void InitVaziMaterial(const CharacterFiltersData* filters);
    std::string SkinOfRun() const;
    float GravityOfRun() const { return HasAntiGravity() ? -_setGravity : _setGravity; }
    void UpdateGhostLayers();
    float TurnOutOfGround(Vector2 torso) const;  // seen from the middle of the ball
    void UpdatePausedBoost();
    void UpdateLifetime();
    void UpdateSweatPack();
    void TryStartBoost(Vector2 direction);
    void Thrust(Vector2 direction);
    void CleanInactiveEffects();
    // In VaziSweat.cpp.
    void UpdateSweat();
    void EmitJetDrop(Vector2 source, float angle);
    void UpdateRotatingSweat();
    void UpdateSmallSweat();
    template <class Drop>
    Drop* CreateDrop(const Ref<Drop>& original) const;

    float _jetParticleCountToSpawn = 0, _sweatParticleCountToSpawn = 0;  // fractions still to emit
    float _sweatParticleSpawnRate = 0, _rotationSweatParticleSpawnRate = 0;
    float _lastCollisionAngle = -1;   // radians in [0, 2 pi); -1: none in this step
    float _commandSweatPackTime = 0;  // held around the countdown's end; the lowest float once boosted
    float _setGravity = 1;
    bool _isUsingSweatPack = false;
    std::shared_ptr<PhysicsMaterial> _physicsMaterial;
    std::vector<std::shared_ptr<BaseEffect>> _effectList;
    std::vector<Ref<VaziModifierBase>> _modifiers;
    std::shared_ptr<Material> _currentMaterial;
};

// The ball behind a collider or a contact; with includeIfDead also that of a ragdoll.
namespace VaziExtensions {
Vazi* ExtractVaziFromAttached(const AttachedObject* attached);
Vazi* FindVazi(const Collider& collider, bool includeIfDead);
Vazi* FindVazi(const Contact& contact, bool includeIfDead);
}  // namespace VaziExtensions
