/*
 * Carries a pooled projectile from being held, through flight, to its burst. Launch starts it;
 * OnFrame steers, ages and moves it; contacts and zones end it through OnImpact, old age through a
 * plain explosion. _launched, HasExitedSpawner and _hasImpacted decide which events count.
 * Subclasses change the flight by overriding SetLaunched and Move.
 */
#include "hazards/projectiles/Projectile.h"

#include "hazards/damage/CollisionHelper.h"
#include "hazards/damage/MoverHelper.h"
#include "hazards/effects/FXExplosion.h"
#include "hazards/sounds/SoundPlayer.h"
#include "simulation/ball/AttachedObject.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

COMPONENT(Projectile, ObjectBase, CollisionLayersToIgnore, AffectsLayers, SpawnerLayer, DisableLayer, Explosion,
          FXOnOtherCollider, ExplosionZPosition, ExplosionsMin, ExplosionsMax, WaitForSpawnerExit,
          (SoundPlayer, OptionalReference), BounceVaziSpeed, BounceLunsaSpeed, MaxSpeed, Acceleration, IsHoming,
          StartingRotation, MaxLifetime, ExpirationExplosionDelay, (Image, OptionalReference))

static constexpr int HeldOrder = -2, FlyingOrder = -1;

void Projectile::Initialize() {
    ObjectBase::Initialize();
    _target = nullptr;
    // Virtual, and an override may write HasExitedSpawner as FlyingEnemy does, so that flag is set
    // further down.
    SetLaunched(false);
    _hasImpacted = false;
    _lifetime = 0;
    _speed = {0, 0};
    HasExitedSpawner = !WaitForSpawnerExit;
    if (Image) Image->Order = HeldOrder;
}

void Projectile::Terminate() {
    ObjectBase::Terminate();
    HasExitedSpawner = false;
}

void Projectile::Launch() {
    SetLaunched(true);
    if (SoundPlayer) SoundPlayer->PlaySound();
}

// ---- in flight ----

void Projectile::OnFrame() {
    // Drawn one order lower while it is held or still inside its spawner.
    if (Image) Image->Order = _launched && HasExitedSpawner ? FlyingOrder : HeldOrder;
    // A homing projectile without a target neither moves nor ages.
    if (!_launched || (IsHoming && !Target())) return;
    if (IsHoming) {
        Vector2 way = Target()->Position() - Node().Position();
        Direction = Normalized(way);
        SetAngle(way);
    }

    _lifetime += Time::Delta();
    // After its lifetime it lives on for ExpirationExplosionDelay, which gives FlyingEnemy time to
    // blink.
    if (IsLifetimeExpired() && ExpirationTime() > ExpirationExplosionDelay) {
        // Old age makes one explosion and does not set GuaranteeHurt.
        PoolManager::Instance()->Create(Explosion, Node().Position(), 0);
        PoolManager::Instance()->Recycle(this);
        // It is back in the pool and must not move any more.
        return;
    }
    Move();
}

void Projectile::Move() {
    _speed = MoverHelper::AccelerateTowards(_speed, Direction * Acceleration, MaxSpeed);
    Node().MoveInWorld(_speed * Time::Delta());
}

void Projectile::SetAngle(Vector2 direction) {
    constexpr float TurnRate = 5;  // per second
    // The angle is counted from the x axis, and StartingRotation corrects for how the picture is
    // drawn: flying straight up gives 90, and with a StartingRotation of -90 the node stays at 0.
    float wanted = std::atan2(direction.y, direction.x) * RadiansToDegrees + StartingRotation;
    bool isChasing = IsHoming && HasExitedSpawner;
    // Turns gradually only in a free chase; in a frame of 0.02 s the blend factor is 0.1.
    // Otherwise it takes the new angle at once.
    Node().SetRotation(isChasing ? BlendedAngle(Node().Rotation(), wanted, Time::Delta() * TurnRate) : wanted);
}

// Chosen once: it stays with the ball when the rider falls off.
SceneObject* Projectile::Target() {
    if (!IsHoming) return nullptr;
    if (_target) return _target;
    const Vazi* ball = GameManager::Instance() ? GameManager::Instance()->Vazi() : nullptr;
    // The rider if there is one, or else the body of the ball.
    if (ball) _target = ball->LastRagdoll ? &ball->LastRagdoll->Node() : &ball->SoftBody->Body->Node();
    return _target;
}

// ---- what it meets ----

void Projectile::OnContactStaying(const Contact& contact) {
    // Inside the spawner only attached objects count, or it would burst on its own spawner.
    // Staying contacts are used so that one begun too early is still handled after the exit.
    if (HasExitedSpawner || contact.Other->Get<AttachedObject>()) HandleCollision(contact);
}

void Projectile::OnTriggerExited(Collider& other) {
    if (CollisionHelper::IsCollidingWithLayer(other, SpawnerLayer)) HasExitedSpawner = true;
}

void Projectile::OnTriggerStaying(Collider& other) {
    // Several zones or steps may report it; only the first makes it burst.
    if (_hasImpacted || !CollisionHelper::IsCollidingWithLayer(other, DisableLayer)) return;
    Vector2 toZone = Normalized(other.Node().Position() - Node().Position());
    // Passes false, as no ball was hit: the explosion gets no guaranteed hurt.
    OnImpact(Node().Position(), CollisionHelper::Jitter(toZone), false);
    PoolManager::Instance()->Recycle(this);
}

void Projectile::HandleCollision(const Contact& contact) {
    // A held projectile ignores contacts, and further contacts after the first impact must not
    // burst or recycle it again.
    if (!_launched || _hasImpacted || CollisionHelper::IsCollidingWithLayer(contact, CollisionLayersToIgnore)) return;
    Vector2 normal = CollisionHelper::Jitter(CollisionHelper::WayToOther(contact));
    // Before the burst, because the result decides where the explosions appear and whether they
    // are sure to hurt.
    bool isVaziCollision = TryBounce(contact, normal);
    OnImpact(ImpactPoint(contact, isVaziCollision), normal, isVaziCollision);
    PoolManager::Instance()->Recycle(this);
}

// True means that a ball was met, whether its rider or the ball itself took the push.
bool Projectile::TryBounce(const Contact& contact, Vector2 normal) const {
    if (!CollisionHelper::IsCollidingWithLayer(contact, AffectsLayers)) return false;
    Vazi* ball = VaziExtensions::FindVazi(contact, true);
    if (!ball) return false;
    // The rider's ragdoll has its own push speed; any other part of the ball uses BounceVaziSpeed.
    if (LunsaRagdoll* ragdoll = CollisionHelper::FindRagdoll(*ball, *contact.OtherObject))
        CollisionHelper::TryBounceRagdoll(*ragdoll, normal, BounceLunsaSpeed);
    else
        CollisionHelper::TryBounceVazi(*ball, normal, BounceVaziSpeed);
    return true;
}

Vector2 Projectile::ImpactPoint(const Contact& contact, bool isVaziCollision) const {
    if (isVaziCollision && FXOnOtherCollider) return contact.Other->Node().Position();
    if (!contact.Points.empty()) return contact.Points[0].Position;
    // A contact without points falls back to halfway between the two objects.
    return (contact.OtherObject->Position() + Node().Position()) / 2.f;
}

// ---- bursting ----

void Projectile::OnImpact(Vector2 center, Vector2 normal, bool isVaziCollision) {
    _hasImpacted = true;
    // Without a real range the number is ExplosionsMin. Anything below 2, even 0, still makes one
    // explosion, the only case in which the normal is used.
    int count = ExplosionsMax > ExplosionsMin ? Random::RangeInclusive(ExplosionsMin, ExplosionsMax) : ExplosionsMin;
    if (count < 2) return Explode(center, normal, isVaziCollision);

    // A fan over half a turn, in whole degrees.
    int step = std::max(180 / count, 1);
    // For 4 the step is 45, giving 0, 45, 90 and 135. Rounding the step down can add one: 7 gives
    // a step of 25 and 8 explosions.
    for (int angle = 0; angle < 180; angle += step) Explode(center, Rotated({0, -1}, float(-angle)), isVaziCollision);
}

void Projectile::Explode(Vector2 center, Vector2 up, bool isVaziCollision) const {
    FXBase& effect = *PoolManager::Instance()->Create(Explosion);
    effect.Node().SetPosition(Vector3(center, ExplosionZPosition));
    effect.Node().SetUp(up);
    // A direct hit on the ball hurts whatever distance the explosion measures.
    if (isVaziCollision) InitializeExplosionHurt(effect);
}

void Projectile::InitializeExplosionHurt(FXBase& effect) {
    // Other kinds of effect have no such flag and are left as they are.
    if (auto* explosion = dynamic_cast<FXExplosion*>(&effect)) explosion->GuaranteeHurt = true;
}
