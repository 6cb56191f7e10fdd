#include "devtools/course/CourseObjects.h"

#include "devtools/course/CourseRun.h"
#include "devtools/testbench/RoundedLine.h"
#include "hazards/damage/CollisionHelper.h"
#include "presentation/animation/AnimationPulse.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/BlockSweatpackUseEffect.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/effects/SlowEffect.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameCamera.h"
#include "simulation/run/TimeScaleManager.h"

RECORD(CourseCheckpoint::Medal, void, Share, Banner, Sound)
COMPONENT(CourseCheckpoint, Component, Medals, Banner, Confetti, IsGoal)
COMPONENT(CourseOrbs, Component, Orb, Corners, Radius, Spacing)
COMPONENT(CourseSpring, Component, Speed, BlockTime, Bounce)
COMPONENT(CourseCloud, Component, Drag)
COMPONENT(CourseCrate, ObjectBase, Effect, Carries, Orbs, KeptSpeed)

void CourseCheckpoint::OnTriggerEntered(Collider& other) {
    constexpr float Slowness = 0.1f, SlowSeconds = 0.6f;
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (_isReached || !ball || Vazi::IsRunOver()) return;
    if (ball->LastRagdoll && !other.Node().IsBelow(&ball->LastRagdoll->Node()))
        return;  // the ball rolls on without her
    _isReached = true;

    const Lifetime& lifetime = *ball->Lifetime;
    auto medal = std::ranges::find_if(
        Medals, [&](const Medal& m) { return lifetime.Current() >= m.Share * lifetime.MaxLifetime(); });
    if (medal != Medals.end()) {
        Banner->Sprite = medal->Banner;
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
    int inLoop = int(2 * Pi * Radius / Spacing);
    for (int i = 0; i < inLoop; ++i) places.push_back(Rotated({0, Radius}, 360.f * float(i) / float(inLoop)));
    for (Vector2 place : places) Clone(Orb, &Node())->SetLocalPosition(place);
}

void CourseSpring::OnTriggerEntered(Collider& other) {
    if (Bounce->IsPlaying()) return;  // many parts touch it in a row
    Vazi* ball = CollisionHelper::TryBounceVazi(other, Node().Up(), Speed);
    if (!ball) return;
    ball->ActivateEffect(std::make_shared<BlockSweatpackUseEffect>(ball, BlockTime, EffectType::BlockSweatpackUse));
    Bounce->Play();
    SoundManager::Instance()->PlaySound("SFX/Game/Trampoline_Beach");
}

void CourseCloud::OnTriggerStaying(Collider& other) {
    Vazi* ball = VaziExtensions::FindVazi(other, false);
    if (!ball) return;
    float duration = 2 * Time::Step();  // renewed in each step inside
    if (auto slow = ball->GetActiveEffect(EffectType::Slow))
        slow->DurationLeft = duration;
    else
        ball->ActivateEffect(std::make_shared<SlowEffect>(ball, duration, Drag, EffectType::Slow));
}

void CourseCrate::OnTriggerEntered(Collider& other) {
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (!ball) return;
    if (!other.IsTrigger() && !ball->IsDead()) ball->SoftBody->SetVelocity(ball->SoftBody->Velocity() * KeptSpeed);
    GameCamera::Instance()->Shake(5, 0.5f);
    SoundManager::Instance()->MaybePlaySound("SFX/Game/Impact_Explosion", 1);
    Burst(*ball);
}

void CourseCrate::Burst(Vazi& ball) {
    if (!Node().IsActive()) return;
    Node().SetActive(false);
    Orbs.Give(Node().Position(), &ball, 1);
    PoolManager::Instance()->Create(Effect, Node().Position());
    for (CourseCrate* above : Carries) above->Burst(ball);
}
