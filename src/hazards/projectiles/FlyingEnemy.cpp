/*
 * Replaces the steady flight of Projectile by repeated charges. Within each charge IsHoming is on
 * only at the start: Projectile::OnFrame then updates Direction, and Move copies it to
 * _currentDirection, which stays fixed for the dash. When the lifetime is over, Move only blinks
 * until the base class bursts the enemy.
 */
#include "hazards/projectiles/FlyingEnemy.h"

#include "hazards/sounds/SoundPlayer.h"
#include "presentation/animation/SpriteAnimation.h"

COMPONENT(FlyingEnemy, Projectile, IdleSprite, AttackSprite, AttackAnimation, ChargeStartDelay, HomingTime,
          ChargeInterval, MoveSpeedCurve)

void FlyingEnemy::SetLaunched(bool launched) {
    Projectile::SetLaunched(launched);
    // Launching counts as having left the spawner, so contacts matter at once.
    HasExitedSpawner = launched;
    IdleSprite->SetActive(!launched);
    AttackSprite->SetActive(launched);
    if (!launched) return;
    StartCharge();
    // The first charge therefore stands still until ChargeStartDelay is over.
    _lastSpeed = 0;
}

void FlyingEnemy::OnDisabled() {
    if (SoundPlayer) SoundPlayer->StopSound();
}

void FlyingEnemy::OnFrame() {
    Projectile::OnFrame();
    if (IsLaunched()) return;
    SetAngle(LaunchDirection);
    // Takes back the paleness that blinking may have left on a pooled enemy.
    AttackAnimation->SpriteRenderer()->Tint = White;
}

void FlyingEnemy::Move() {
    if (IsLifetimeExpired()) return Blink();
    float chargeTime = float(Time::Now() - _lastChargeTime);
    _lastSpeed = SpeedAt(chargeTime);
    Node().MoveInWorld(_currentDirection * _lastSpeed * Time::Delta());

    // With the defaults it follows the ball for 0.3 s, keeps its line and speed until 0.5 s, and
    // dashes until 2 s.
    IsHoming = chargeTime < HomingTime;
    if (IsHoming)
        _currentDirection = Direction;
    else
        SetAngle(_currentDirection);

    if (chargeTime > ChargeInterval) StartCharge();
}

void FlyingEnemy::StartCharge() {
    _lastChargeTime = Time::Now();
    _currentDirection = Direction;
    AttackAnimation->ResetAnimation(true);
}

float FlyingEnemy::SpeedAt(float chargeTime) const {
    // Later charges glide on at the speed with which the last one ended.
    if (chargeTime <= ChargeStartDelay) return _lastSpeed;
    float dashTime = ChargeInterval - ChargeStartDelay;
    // Also keeps the division below from meeting a dash time of 0.
    if (dashTime <= 0 || !MoveSpeedCurve) return MaxSpeed;
    // With the defaults, 1.25 s into a charge is 0.75 of 1.5 s, so the curve is read at 0.5.
    return MaxSpeed * MoveSpeedCurve->Evaluate((chargeTime - ChargeStartDelay) / dashTime);
}

void FlyingEnemy::Blink() {
    constexpr float BlinkTime = 0.15f;
    // Changes every 0.15 s: pale at 0.1 s after expiry, full at 0.2 s.
    bool isPale = int(ExpirationTime() / BlinkTime) % 2 == 0;
    AttackAnimation->SpriteRenderer()->Tint = White.WithAlpha(isPale ? 0.3f : 1);
}
