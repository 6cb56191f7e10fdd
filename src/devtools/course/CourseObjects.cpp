/*
 * Gives the objects of the trial course their effect on the ball. Checkpoints and crates answer to
 * trigger contacts, while orb layouts are built once on waking. A checkpoint works a single time
 * and, at the goal, sets the flag by which CourseMode is won. A crate that bursts takes along
 * those it carries.
 */
#include "devtools/course/CourseObjects.h"

#include "devtools/course/CourseRun.h"
#include "devtools/testbench/RoundedLine.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameCamera.h"
#include "simulation/run/TimeScaleManager.h"

RECORD(CourseCheckpoint::Medal, void, Share, Banner, Sound)
COMPONENT(CourseCheckpoint, Component, Medals, Banner, Confetti, IsGoal)
COMPONENT(CourseOrbs, Component, Orb, Corners, Radius, Spacing)
COMPONENT(CourseCrate, ObjectBase, Effect, Carries, Orbs, KeptSpeed)

void CourseCheckpoint::OnTriggerEntered(Collider& other) {
    constexpr float Slowness = 0.1f, SlowSeconds = 0.6f;
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    // With _isReached the refill and the slow motion happen once, though several colliders of one
    // ball may enter.
    if (_isReached || !ball || Vazi::IsRunOver()) return;
    if (ball->LastRagdoll && !other.Node().IsBelow(&ball->LastRagdoll->Node()))
        return;  // the ball rolls on without her
    _isReached = true;

    const Lifetime& lifetime = *ball->Lifetime;
    // Takes the first medal whose share is met, hence the order from best down: with shares of 0.7
    // and 0.4, a bar at 50 of 100 gets the second. It must come before the refill, since lifetime
    // refers to the live value.
    auto medal = std::ranges::find_if(
        Medals, [&](const Medal& m) { return lifetime.Current() >= m.Share * lifetime.MaxLifetime(); });
    if (medal != Medals.end()) {
        Banner->Sprite = medal->Banner;
        // Asked before Recover, while LastRagdoll still tells whether she arrived on the ball.
        if (!ball->LastRagdoll) SoundManager::Instance()->PlaySound(medal->Sound);
    }
    ball->Recover();
    ball->ChangeLifetime(lifetime.MaxLifetime(), ChangeTypes::BonusCheckpoint, LevelObjectType::Other);

    const CurrencyManager& currencies = *CurrencyManager::Instance();
    currencies.CreateFlyingTimeOrbs(currencies.MaxFlyingTimeOrbs, ball->Position(), false, true);
    Confetti->Node().SetPosition(ball->Position());
    Confetti->Play();
    TimeScaleManager::Instance()->Change(Slowness, SlowSeconds);
    if (IsGoal) CourseMode::Current()->HasReachedGate = true;
}

void CourseOrbs::OnWake() {
    std::vector<Vector2> places = RoundedLine(Corners, Spacing);
    // As many orbs as fit on the circle: radius 100 and spacing 60 give 628 / 60, so 10 orbs, 36
    // degrees apart. Radius 0 gives no loop.
    int inLoop = int(2 * Pi * Radius / Spacing);
    for (int i = 0; i < inLoop; ++i) places.push_back(Rotated({0, Radius}, 360.f * float(i) / float(inLoop)));
    for (Vector2 place : places) Clone(Orb, &Node())->SetLocalPosition(place);
}

void CourseCrate::OnTriggerEntered(Collider& other) {
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (!ball) return;
    // Only a solid part of a living ball is slowed, to 8 from 10 with the default; a trigger
    // bursts the crate at no cost.
    if (!other.IsTrigger() && !ball->IsDead()) ball->SoftBody->SetVelocity(ball->SoftBody->Velocity() * KeptSpeed);
    GameCamera::Instance()->Shake(5, 0.5f);
    SoundManager::Instance()->MaybePlaySound("SFX/Game/Impact_Explosion", 1);
    Burst(*ball);
}

void CourseCrate::Burst(Vazi& ball) {
    // Switching the node off before going on to the others ends the recursion, so a crate that is
    // carried twice gives its orbs once.
    if (!Node().IsActive()) return;
    Node().SetActive(false);
    Orbs.Give(Node().Position(), &ball, 1);
    PoolManager::Instance()->Create(Effect, Node().Position());
    for (CourseCrate* above : Carries) above->Burst(ball);
}
