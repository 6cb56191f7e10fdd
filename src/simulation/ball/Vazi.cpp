/*
 * Runs the ball from Init, which resets it for a run, through physics steps that age effects,
 * drain lifetime and turn the thrust command into velocity, to frames that kill it once its
 * lifetime has ended. While IsPaused holds, lifetime and thrust stand still and the command only
 * builds up hold time for the start boost. LastRagdoll ties death and recovery together:
 * CreateRagdoll sets it, Kill does nothing while it is set, and Recover moves the ball to it and
 * clears it. OnWake has to come before Init, since it gathers the modifiers and the gravity scale
 * that Init uses.
 */
#include "simulation/ball/Vazi.h"

#include <algorithm>
#include <limits>

#include "foundation/EngineExtensions.h"
#include "hazards/effects/FXPuffCircle.h"
#include "hazards/effects/FXVaziRecover.h"
#include "hazards/zones/StickyStuffTarget.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "metagame/shop/SkinsManager.h"
#include "platform/Analytics.h"
#include "presentation/animation/pulses/AnimationSpriteSequence.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/SkinsOfRun.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/VaziSweatDrop.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/effects/modifiers/VaziModifierBase.h"
#include "simulation/ghosts/VaziPlaybackRecorder.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/rider/LunsaSkin.h"
#include "simulation/rider/VaziSkin.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/GameResult.h"

using Data::Event::Mutators;

COMPONENT(Vazi, Component, Rigidbody, Mesh, SoftBody, HealthModule, Lifetime, (FXVaziRecover, OptionalReference),
          (FXVaziDisappear, OptionalReference), DeathRagdollForce, RecoverForce, InBoostCheckDuration, GladDuration,
          VaziMaterial, DefaultMaterial, Lunsa, LunsaRagdoll, WaterDropTemplate, SweatPackWaterDropTemplate,
          SweatPackWaterDroplet1Template, SweatPackWaterDroplet2Template, SweatPackSweatDropTemplate,
          SweatPackAroundWater, ObjectsOnVaziLayer, ObjectsOnSoftBodyLayer, (PlaybackRecorder, OptionalReference),
          VaziSkin, StartBoostContainer, StartBoostAnimation, LifetimeDepletionRate, Position, IsDead, IsUsingSweatPack)

static constexpr float StartBoostSpeed = 700;
static constexpr float LunsaTorsoHeight = 12;  // in her pictures, above the rim
// Adding a time step to a number this large leaves it unchanged, so the test for more than 0 in
// TryStartBoost keeps failing until Init or a paused step without the command sets the time back
// to 0.
static constexpr float Spent = std::numeric_limits<float>::lowest();

static bool IsEditing() { return GameManager::Instance()->IsEditing; }

bool Vazi::HasAntiGravity() {
    return LevelManager::HasMutator(Mutators::AntiGravity) && !IsEditing() &&
           LevelManager::Instance()->PlayMode == LevelManager::PlayModes::Event;
}

// ---- what others know ----

GameplayValues& Vazi::CurrentGameplayValues() const { return GameManager::Instance()->CurrentGameplayValues; }
GameplayValues& Vazi::StartingGameplayValues() const { return GameManager::Instance()->StartingGameplayValues; }
bool Vazi::IsInvincible() const { return HealthModule->IsHurtInvincible(); }
bool Vazi::IsDead() const { return HealthModule->IsDead; }
Vector2 Vazi::Position() const { return SoftBody->Position(); }
SoundManager& Vazi::Sounds() const { return IsGhostReplay ? SoundManager::Silent() : *SoundManager::Instance(); }
Vector2 Vazi::EvaluateCustomPoint(Vector2 localPoint) const { return SoftBody->EvaluatePoint(localPoint); }

bool Vazi::IsPaused() const {
    Level* level = Level::Instance();
    return level && level->IsPaused() && !IsEditing();
}

bool Vazi::IsRunOver() {
    const BaseMode* mode = GameModeManager::ModeOfRun();
    return mode && mode->IsOver();
}

// ---- the start of a run ----

void Vazi::OnWake() {
    // Modifiers on inactive nodes are included, so that they too have their ball before Init
    // initializes them.
    for (VaziModifierBase* modifier : Node().GetAllInChildren<VaziModifierBase>(Inactive::Include)) {
        modifier->Vazi = this;
        _modifiers.push_back(modifier);
    }
    if (VaziMaterial) _physicsMaterial = std::make_shared<PhysicsMaterial>(*VaziMaterial);
    ObjectsOnSoftBodyLayer.push_back(SoftBody->CollidersRoot);  // made as the soft body woke
    // Read once, before the sign can be turned. GravityOfRun derives from this value, so repeated
    // calls of Init give the same scale instead of flipping it each time.
    _setGravity = Rigidbody->GravityScale();
}

void Vazi::Init(const CharacterFiltersData* filters) {
    HealthModule->Init(this);
    if (auto* sticky = Get<StickyStuffTarget>()) sticky->Reset();
    for (VaziModifierBase* modifier : _modifiers) modifier->Initialize();
    // A ragdoll is never used again: the next death makes a fresh one.
    PoolManager::Instance()->GetPool(LunsaRagdoll).SetCapacity(0);

    Node().SetLocalRotation(0);
    SoftBody->SetVelocityToAllBodies({0, 0});
    SoftBody->SetAngularVelocityToAllBodies(0);
    SoftBody->SetPhysicMaterialToAllBodies(_physicsMaterial);
    SoftBody->Body->SetDrag(SoftBody->BaseDrag());

    CommandDirection = {0, 0};
    CommandMovementAxisX = 0;
    CommandKick = CommandSweatPack = false;
    Lunsa->Node().SetActive(true);
    Lunsa->Init(filters);
    InitVaziMaterial(filters);
    Lifetime->Vazi = this;
    Lifetime->Init();

    CanUseSweatPack = true;
    // Has to be cleared before UpdateGhostLayers below, which would otherwise leave a ghost on the
    // Debris layer.
    LastRagdoll = nullptr;
    IsUnderwater = false;
    _lastCollisionAngle = -1;
    _commandSweatPackTime = GladTime = 0;
    CurrentLifetimeDepletionRate = LifetimeDepletionRate;
    for (const auto& effect : _effectList) effect->Destroy();
    _effectList.clear();

    SetGravityScale(GravityOfRun());
    UpdateGhostLayers();
}

// A ghost's recorded way cuts through hills, so it meets nothing. Once its rider is off, the recording
// follows her, and the ball needs the ground.
void Vazi::UpdateGhostLayers() {
    if (!IsGhostReplay) return;
    if (LastRagdoll) return SetLayers(Layers::Find("Debris"), Layers::Find("Debris"));
    SetLayers(Layers::Find("VaziGhostReplay"), Layers::Find("SoftColliderGhostReplay"));
}

void Vazi::InitVaziMaterial(const CharacterFiltersData* filters) {
    // Mesh and _currentMaterial get the same material, so that the filters, SetShader and the
    // colour from OnLateFrame show on the ball. Without filters a default set replaces those of
    // the run before.
    Mesh->Material = _currentMaterial = CopyForCharacter(DefaultMaterial);
    Filters = filters ? *filters : CharacterFiltersData();
    ApplyFilters(*_currentMaterial, Filters);
    VaziSkin->SetSkin(SkinOfRun(), this);
}

// In a run this is the skin chosen for the player or the ghost; while editing it is read from the
// texture's name. Whichever yields nothing falls back to the current skin.
std::string Vazi::SkinOfRun() const {
    constexpr std::string_view Prefix = "Torvek_";
    if (!IsEditing()) {
        if (auto skin = SkinsOfRun::Find(IsGhostReplay).Torvek) return skin->TextureName;
    } else if (const auto& texture = DefaultMaterial->MainTexture()) {
        // Takes what follows the last prefix: "A_Torvek_Red" gives "Red".
        if (size_t at = texture->Name().rfind(Prefix); at != std::string::npos)
            return texture->Name().substr(at + Prefix.size());
    }
    return VaziSkin->CurrentSkin;
}

void Vazi::SetStartingPosition(Vector2 position) {
    Node().SetPosition(position);
    // The soft body has to move as well, since Position() reads it and not the node.
    SoftBody->SetPosition(position);
}

// ---- each step ----

void Vazi::OnPhysicsStep() {
    // Goes by index and reads the size anew, so an effect may add another during its Update; the
    // new one is then updated in this same step.
    for (size_t i = 0; i < _effectList.size(); ++i) _effectList[i]->Update();
    if (IsPaused()) {
        UpdatePausedBoost();
    } else {
        UpdateLifetime();
        UpdateSweatPack();
        UpdateSweat();
    }
    // These two run during a pause as well, so the sweat rate that UpdatePausedBoost sets already
    // shows before the start.
    UpdateRotatingSweat();
    UpdateSmallSweat();
    if (!StartBoostAnimation->IsPlaying()) StartBoostContainer->SetActive(false);
    CleanInactiveEffects();
}

void Vazi::UpdatePausedBoost() {
    _isUsingSweatPack = CommandSweatPack;
    _sweatParticleSpawnRate = CommandSweatPack ? 200 : 0;
    // Letting go starts the count again, so only a hold that lasts until the pause ends counts
    // towards the boost.
    _commandSweatPackTime = CommandSweatPack ? _commandSweatPackTime + Time::Step() : 0;
}

void Vazi::UpdateLifetime() {
    // An active Currency effect stops the drain altogether.
    if (HasEffect(EffectType::Currency)) return;
    ChangeLifetime(-CurrentLifetimeDepletionRate * Time::Step(), ChangeTypes::NeutralDecrease, LevelObjectType::None);
}

void Vazi::UpdateSweatPack() {
    Vector2 direction = Rotated({1, 0}, Lunsa->Angle());
    // Comes before Thrust, which then works on the boosted velocity, and while _isUsingSweatPack
    // still tells of the step before.
    TryStartBoost(direction);
    if (CanUseSweatPack && CommandSweatPack && !IsDead() && !IsRunOver()) return Thrust(direction);

    // Reached only in steps without thrust. The fraction of a jet drop is dropped too, and the
    // stop sound plays just in the step in which thrust ends.
    _sweatParticleSpawnRate = 0;
    _jetParticleCountToSpawn = 0;
    if (_isUsingSweatPack) Sounds().PlaySound(SoundIDs::Game::Sweatpack_Stop);
    _isUsingSweatPack = false;
}

// For who presses thrust shortly before the countdown ends, or right after it.
void Vazi::TryStartBoost(Vector2 direction) {
    Level* level = Level::Instance();
    if (!level || !level->Countdown.CanBoost() || IsEditing()) return;
    if (CommandSweatPack) _commandSweatPackTime += Time::Step();
    // With a BoostTreshold of 0.25, a total hold above 0 and below 0.5 seconds boosts at once, so
    // a first press after the pause does too. A longer hold gets nothing, as the time only grows
    // here.
    if (_commandSweatPackTime > 0 && _commandSweatPackTime < 2 * level->Countdown.BoostTreshold) {
        // Replaces the velocity outright, whatever the ball did before.
        SoftBody->SetVelocity(direction * StartBoostSpeed);
        _commandSweatPackTime = Spent;
        StartBoostContainer->SetActive(true);
        StartBoostAnimation->Play();
        Sounds().PlaySound(SoundIDs::Game::StartGame_Boost);
    }
    // A hold carried over from the pause has already set _isUsingSweatPack, so Thrust will not
    // play the start sound; it is requested here instead.
    if (_isUsingSweatPack) Sounds().MaybePlaySound(SoundIDs::Game::Sweatpack_Start);
}

// Turns sideways speed into speed along the direction, then accelerates, the less the nearer the top
// speed. Never brakes who is faster already.
void Vazi::Thrust(Vector2 direction) {
    const GameplayValues& values = CurrentGameplayValues();
    // The multiplier scales all three values, and so enters the sideways easing below twice,
    // through acceleration and compensation.
    float acceleration = values.Acceleration() * GhostPowerupSpeedMultiplier;
    float topSpeed = values.MaxSpeed() * GhostPowerupSpeedMultiplier;
    float compensation = values.LateralCompensation() * GhostPowerupSpeedMultiplier;

    Vector2 side(-direction.y, direction.x), velocity = SoftBody->Velocity();
    float forward = glm::dot(velocity, direction);
    float lateral = WMath::LerpFloat(glm::dot(velocity, side), 0, acceleration * compensation, Time::Step());
    // By Pythagoras, the forward speed that makes up the given squared speed together with the
    // sideways part. The lower bound of 0 keeps the root real.
    auto beside = [&](float squared) { return std::sqrt(std::max(squared - lateral * lateral, 0.f)); };
    // Keeps the overall speed: at 300 forward and 400 sideways, easing the latter to 300 gives
    // sqrt(250000 - 90000) = 400 forward, still 500 in all. A ball moving backwards gets no such
    // gain.
    if (forward > 0) forward = beside(glm::dot(velocity, velocity));
    // The sideways part uses up some of the top speed; once it alone reaches that, this is 0 and
    // nothing is accelerated.
    float reachable = beside(topSpeed * topSpeed);
    if (reachable > 0 && forward < reachable) {
        // From rest or moving backwards left is 1 and acceleration is full. At half the reachable
        // speed it is 0.5, which gives 0.8 * 0.125 + 0.2 = 0.3 of it, and near the top a fifth
        // remains. The minimum stops the last step from overshooting.
        float left = 1 - std::clamp(forward, 0.f, topSpeed) / reachable;
        forward = std::min(reachable, forward + acceleration * (0.8f * left * left * left + 0.2f) * Time::Step());
    }
    SoftBody->SetVelocity(direction * forward + side * lateral);

    _sweatParticleSpawnRate = 200;
    if (!_isUsingSweatPack) Sounds().PlaySound(SoundIDs::Game::Sweatpack_Start);
    _isUsingSweatPack = true;
}

void Vazi::OnFrame() {
    // Asked in each frame; TryKill ignores it while she is dead or a recording drives the ball.
    if (Lifetime->HasEnded()) TryKill();
    SweatPackAroundWater->SetPosition(Position());
    SweatPackAroundWater->SetRotation(Lunsa->Angle() - 90);
    // Both timers run on below 0, so they have to be compared with 0 by order, not for equality.
    InBoostTime -= Time::Delta();
    GladTime -= Time::Delta();
}

void Vazi::CustomOnContactBegan(const Contact& contact, const std::string&) {
    if (contact.Points.empty()) return;
    Vector2 way = contact.Points.front().Position - Position();
    // The modulus lifts the angle out of the negatives, so that -1 stays free to mean no hit. A
    // hit straight below gives 3/2 pi, not -1/2 pi. UpdateSmallSweat uses it up.
    _lastCollisionAngle = WMath::PositiveModulus(std::atan2(way.y, way.x), 2 * Pi);
}

// ---- effects ----

void Vazi::ActivateEffect(std::shared_ptr<BaseEffect> effect) {
    // Takes the longer time, not the sum: 3 seconds left and a new effect of 5 make 5. The new
    // object is then discarded, so the list holds one effect of a kind.
    if (auto present = GetActiveEffect(effect->EffectType))
        present->DurationLeft = std::max(present->DurationLeft, effect->DurationLeft);
    else
        _effectList.push_back(std::move(effect));
}

bool Vazi::HasEffect(EffectType type) const {
    return std::ranges::any_of(_effectList,
                               [&](const auto& effect) { return effect->EffectType == type && effect->IsActive(); });
}

std::shared_ptr<BaseEffect> Vazi::GetActiveEffect(EffectType type) const {
    auto found = std::ranges::find(_effectList, type, [](const auto& effect) { return effect->EffectType; });
    return found == _effectList.end() ? nullptr : *found;
}

void Vazi::CleanInactiveEffects() {
    For(_effectList, [this](int index, const std::shared_ptr<BaseEffect>& effect) {
        if (effect->IsActive()) return;
        // Destroy has to come before the erase, as the reference may point to the very slot that
        // goes.
        effect->Destroy();
        _effectList.erase(_effectList.begin() + index);
    });
}

void Vazi::ChangeLifetime(float seconds, ChangeTypes type, LevelObjectType source) {
    Lifetime->ChangeLifetime(seconds, type, source);
}

// ---- falling off and getting on again ----

void Vazi::TryKill() {
    // A ball driven by a recording does not die by itself here; Kill skips this test.
    if (IsReplay || IsDead()) return;
    Kill();
    GameAnalytics::VaziDeath(GameModeManager::ModeOfRun());
}

void Vazi::Kill() {
    if (!LastRagdoll) HealthModule->Hurt(true);
}

// The rider keeps what of the ball's motion went her way and is flung out; the ball recoils.
void Vazi::CreateRagdoll() {
    Sounds().PlaySound(SoundIDs::Game::Vazi_Death);
    Lunsa->SitOnRim();  // where she is drawn in this frame
    const Vector2 torso = Lunsa->Node().ToWorld(Vector2(0, LunsaTorsoHeight)) - Position();
    // The same turn goes into place and rotation, so she keeps her pose relative to the ball when
    // swung out of the ground.
    const float turn = TurnOutOfGround(torso);
    ::LunsaRagdoll* ragdoll = PoolManager::Instance()->Create(LunsaRagdoll, Position() + Rotated(torso, turn),
                                                              Lunsa->Node().Rotation() + turn);
    ragdoll->Vazi = this;
    ragdoll->SetAngularVelocity(SoftBody->AngularVelocity());
    ragdoll->Init();
    ragdoll->SetGravityScale(GravityOfRun());  // not the ball's own, which a lift may have turned

    // Read before the ball's bodies get their new velocity, as both she and the ball start from
    // this one.
    Vector2 direction = Rotated({1, 0}, Lunsa->Angle()), velocity = SoftBody->Velocity();
    // Falls evenly with the angle between motion and her direction: all at 0 degrees, half at 45,
    // none from 90 on. With a force of 200 and the ball moving at 300 her way, she leaves at 500
    // and the ball goes on at 100.
    float kept = std::max(1 - std::abs(SignedAngle(velocity, direction)) / 90, 0.f);
    ragdoll->SetVelocity(velocity * kept + direction * DeathRagdollForce);
    SoftBody->SetVelocityToAllBodies(velocity - direction * DeathRagdollForce);
    Lunsa->Node().SetActive(false);
    // Set before UpdateGhostLayers, which chooses the layers by it.
    LastRagdoll = ragdoll;
    UpdateGhostLayers();
}

// Degrees around the ball to where her head is free, for it may hang in the ground.
float Vazi::TurnOutOfGround(Vector2 torso) const {
    constexpr float Radius = 10, ToHead = 16, Step = 5;
    const LayerMask ground = LayerMask::Of({"Default", "Terrain"});
    const Vector2 head = torso + glm::normalize(torso) * ToHead;
    // Tries both sides at each angle and so finds the smallest turn: if only -10 degrees is free
    // among those up to 10, it returns -10. If no angle is free, she stays where she is.
    for (float turn = 0; turn <= 180; turn += Step)
        for (float either : {turn, -turn})
            if (!Physics::OverlapCircle(Position() + Rotated(head, either), Radius, ground)) return either;
    return 0;
}

void Vazi::Recover() {
    if (!LastRagdoll) return;
    // White is neutral in the product that CurrentColor forms.
    HurtColor = White;
    // Position and velocity are taken from the ragdoll before it is recycled, and LastRagdoll is
    // cleared before UpdateGhostLayers, so that a ghost gets its replay layers back.
    SoftBody->SetPosition(LastRagdoll->Node().Position());
    HealthModule->Recover();
    Lunsa->Node().SetActive(true);
    Lunsa->SetAngle(0);
    SoftBody->SetVelocityToAllBodies(LastRagdoll->BodyTorso->Velocity() + Vector2(RecoverForce, 0));
    PoolManager::Instance()->Recycle(LastRagdoll);
    LastRagdoll = nullptr;
    UpdateGhostLayers();
    if (IsGhostReplay) return;
    if (FXVaziRecover) PoolManager::Instance()->Create(FXVaziRecover, Position());
    Sounds().PlaySound(SoundIDs::Game::Vazi_Revive);
}

void Vazi::Disappear() {
    if (!FXVaziDisappear) return;
    PoolManager::Instance()->Create(FXVaziDisappear, Position());
    // While she lies apart from the ball, she gets a puff of her own.
    if (LastRagdoll) PoolManager::Instance()->Create(FXVaziDisappear, LastRagdoll->Node().Position());
}

// ---- looks and layers ----

void Vazi::RandomSkin() {
    SkinsManager* skins = SkinsManager::Instance();
    if (!skins) return;
    VaziSkin->SetSkin(skins->GetRandomTorvekSkinName(VaziSkin->CurrentSkin), this);
    Lunsa->LunsaSkin->SetSkin(skins->GetRandomLunsaSkinName(Lunsa->LunsaSkin->CurrentSkin));
}

void Vazi::OnCollectedPowerUp() {
    BeGlad();
    GameResult* result = GameModeManager::CurrentResult();
    if (result && !IsEditing()) ++result->PowerupsCollected;
}

void Vazi::SetGravityScale(float scale) {
    // Core and soft body have to share one scale; UpdateSmallSweat also passes the core's on to
    // its drops.
    Rigidbody->SetGravityScale(scale);
    SoftBody->SetGravityScale(scale);
}

static void SetLayerOfTree(SceneObject& object, int layer) {
    object.SetLayer(layer);
    for (SceneObject* child : object.Children()) SetLayerOfTree(*child, layer);
}

void Vazi::SetLayers(int vaziLayer, int softBodyLayer) {
    for (SceneObject* object : ObjectsOnVaziLayer) SetLayerOfTree(*object, vaziLayer);
    for (SceneObject* object : ObjectsOnSoftBodyLayer) SetLayerOfTree(*object, softBodyLayer);
}

void Vazi::SetShader(const std::shared_ptr<Shader>& shader) {
    if (_currentMaterial && shader) _currentMaterial->SetShader(shader);
}

// After all that colours it in this frame.
void Vazi::OnLateFrame() {
    Color color = CurrentColor();
    if (_currentMaterial) _currentMaterial->SetMainColor(color);
    if (Lunsa->CurrentMaterial()) Lunsa->CurrentMaterial()->SetMainColor(color);
}
