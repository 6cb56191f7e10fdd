/*
 * Runs the rider's fall: kicks her on, freezes her when she is shocked, and decides when the fall
 * is over. OnWake gathers the bodies and renderers that Init and the setters loop over, so it
 * comes first. Each frame handles a kick, then the two checks that may set HasStoppedMoving, then
 * her layer and the shock. Once that flag is set, OnFrame does nothing more outside the editor.
 */
#include "simulation/rider/LunsaRagdoll.h"

#include "level/run/LevelManager.h"
#include "presentation/animation/SpriteAnimation.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/rider/LunsaSkin.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(LunsaRagdoll, LevelObject, BodyTorso, RagdollSkin, StoppedWaitTime, StoppedWaitTimeWithKicks,
          GoingBackwardWaitTime, GoingBackwardWaitTimeWithKicks, KickForce, KickCount, EventKickCount,
          WaitTimeBetweenKicks, HurtFXDistance, StarParticles, (ElectricReaction, OptionalReference),
          (Vazi, OptionalReference), HasStoppedMoving)

namespace {
constexpr int BarrierLayer = 26;
constexpr float RestSpeedSquared = 500;
bool IsEditing() { return GameManager::Instance()->IsEditing; }
}  // namespace

void LunsaRagdoll::OnWake() {
    LevelObject::OnWake();
    for (Rigidbody* body : Node().GetAllInChildren<Rigidbody>(Inactive::Include)) _rigidBodies.push_back(body);
    for (SpriteRenderer* renderer : Node().GetAllInChildren<SpriteRenderer>(Inactive::Include))
        _renderers.push_back(renderer);
}

void LunsaRagdoll::Init() {
    if (!Vazi->IsGhostReplay) GameModeManager::CountStat(Data::Statistic::Stat::RagdollCreated, 1);
    bool hasMore = !IsEditing() && LevelManager::HasMutator(Data::Event::Mutators::ReBoot);
    _maxKickCount = hasMore ? EventKickCount : KickCount;
    _kickCount = 0;
    _kickAngle = 0;
    // The pause starts in full, so even the first kick has to wait.
    _waitTimeBetweenKicks = WaitTimeBetweenKicks;
    if (std::string skin = Vazi->Lunsa->LunsaSkin->CurrentSkin; !IsEditing() && !skin.empty())
        RagdollSkin->SetSkin(skin);
    // One copy for all her parts, apart from the rider's material, so that tinting her leaves that
    // one alone.
    auto material = CopyForCharacter(Vazi->Lunsa->DefaultLunsaMaterial);
    ApplyFilters(*material, Vazi->Filters);
    for (auto& renderer : _renderers) renderer->Material = material;
    if (Vazi->IsGhostReplay) SetColor({1, 1, 1, 0.5f});
    // If she starts inside a barrier she takes the ghosts' layer for a while; OnFrame gives her
    // back her own as soon as she is out. A ghost's ragdoll keeps it.
    if (Vazi->IsGhostReplay || LiesInBarrier()) SetLayer(Layers::Find("LunsaRagdollGhostReplay"));
}

bool LunsaRagdoll::LiesInBarrier() const {
    return Physics::OverlapCircle(Node().Position(), 10, LayerMask{1u << BarrierLayer});
}

void LunsaRagdoll::OnFrame() {
    if (HasStoppedMoving && !IsEditing()) return;
    _waitTimeBetweenKicks -= Time::Delta();
    // Comes before the checks because a kick sets both waiting times back to zero: one given in
    // the very frame in which a wait would run out still keeps the fall going.
    if (Vazi->CommandKick) ApplyKickEffect(_kickAngle);
    CheckRest();
    if (!IsEditing()) CheckProgress();
    int layer = Layers::Find("LunsaRagdoll");
    if (!Vazi->IsGhostReplay && Node().Layer() != layer && !LiesInBarrier()) SetLayer(layer);
    CheckShock();
    // The aim follows the same rules as her angle on the ball. As it moves last, a kick uses the
    // angle of the frame before.
    _kickAngle = Vazi->Lunsa->GetNewAngle(_kickAngle);
}

void LunsaRagdoll::CheckRest() {
    Vector2 velocity = BodyTorso->Velocity();
    // Compares squares to spare the root: 500 stands for a speed of about 22.4. One faster frame
    // starts the wait anew.
    if (glm::dot(velocity, velocity) >= RestSpeedSquared) {
        _zeroVelocityTime = 0;
        return;
    }
    _zeroVelocityTime += Time::Delta();
    // With kicks left the player gets longer to use one. The limit is looked up each frame, so it
    // drops to the shorter one with the last kick.
    if (_zeroVelocityTime >= (HasKickLeft() ? StoppedWaitTimeWithKicks : StoppedWaitTime)) HasStoppedMoving = true;
}

void LunsaRagdoll::CheckProgress() {
    GameResult* result = GameModeManager::CurrentResult();
    if (!result) return;
    // Measures against the frame before, not against the best distance so far. Going from 12 to
    // 12.05 still counts as no progress; going to 12.2 clears the time.
    if (result->Distance < _lastDistanceDone + 0.1f) {
        _goingBackwardTime += Time::Delta();
        if (_goingBackwardTime >= (HasKickLeft() ? GoingBackwardWaitTimeWithKicks : GoingBackwardWaitTime))
            HasStoppedMoving = true;
    } else
        _goingBackwardTime = 0;
    _lastDistanceDone = result->Distance;
}

// The torso alone is frozen, but all bodies get the stored velocity when the time is up. Asking
// IsFrozen makes that happen once, not in each later frame.
void LunsaRagdoll::CheckShock() {
    _electifiedTime -= Time::Delta();
    if (_electifiedTime > 0)
        BodyTorso->SetFrozen(true);
    else if (BodyTorso->IsFrozen()) {
        BodyTorso->SetFrozen(false);
        if (ElectricReaction) ElectricReaction->Node().SetActive(false);
        SetVelocity(_velocityAfterElectrified);
    }
}

// Only notes the shock; CheckShock does the freezing. Another one within the half second starts
// the time again and replaces the velocity. The picture is optional, the freeze is not.
void LunsaRagdoll::StartElectrifiedEffect(Vector2 newVelocity) {
    _velocityAfterElectrified = newVelocity;
    _electifiedTime = 0.5f;
    if (!ElectricReaction) return;
    ElectricReaction->Node().SetActive(true);
    ElectricReaction->ResetAnimation(false);
}

void LunsaRagdoll::ApplyKickEffect(float angle) {
    if (!CanKick()) return;
    _zeroVelocityTime = _goingBackwardTime = 0;
    _waitTimeBetweenKicks = WaitTimeBetweenKicks;
    // Counting down in the editor means that the kicks there do not run out.
    _kickCount += IsEditing() ? -1 : 1;
    Vector2 direction = Rotated({1, 0}, angle);
    // Replaces the velocity instead of adding to it, so a kick is equally strong however fast she
    // was falling.
    SetVelocity(direction * KickForce);
    Vazi->Sounds().PlaySound(SoundIDs::Game::Lunsa_Kick);
    Vazi->HealthModule->HurtEffect(true);
    // The effect appears on the side that the kick comes from: at angle 0 and a distance of 20, 20
    // units to her left.
    Vazi->HealthModule->TrySpawnHurtFX(ChangeTypes::DamageNeutral, Node().Position() - direction * HurtFXDistance);
    if (Vazi->IsGhostReplay) StarParticles->StartColor = StarParticles->StartColorTo = {1, 1, 1, 0.5f};
    StarParticles->Play();
}

void LunsaRagdoll::SetVelocity(Vector2 velocity) {
    for (auto& body : _rigidBodies) body->SetVelocity(velocity);
}
void LunsaRagdoll::SetDrag(float drag) {
    for (auto& body : _rigidBodies) body->SetDrag(drag);
}
void LunsaRagdoll::SetColor(Color color) {
    for (auto& renderer : _renderers) renderer->Tint = color;
}
void LunsaRagdoll::SetVisibility(bool visible) {
    for (auto& renderer : _renderers) renderer->SetEnabled(visible);
}
void LunsaRagdoll::SetAngularVelocity(float speed) {
    for (auto& body : _rigidBodies) body->SetAngularVelocity(speed);
}
void LunsaRagdoll::SetGravityScale(float scale) {
    for (auto& body : _rigidBodies) body->SetGravityScale(scale);
}

// The torso's collider sits on a child without a body.
void LunsaRagdoll::SetLayer(int layer) {
    for (auto& body : _rigidBodies) {
        body->Node().SetLayer(layer);
        for (Collider* collider : body->Colliders()) collider->Node().SetLayer(layer);
    }
}

// Shifts all bodies by the same way, which keeps her pose: if she is to go from 0 to 100, a hand
// at 5 goes to 105.
void LunsaRagdoll::MoveTowards(Vector2 position) {
    Vector2 way = position - Node().Position();
    for (auto& body : _rigidBodies) body->Move(body->Position() + way);
}
