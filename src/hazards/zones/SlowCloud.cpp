/*
 * Slows the ball or its rider by renewing a short slow effect for as long as their colliders stay
 * in the trigger. Entry records the collider and shows a puff, each staying call tops up the
 * effect, and exit releases the ball or the ragdoll, whichever the leaving collider belongs to.
 */
#include "hazards/zones/SlowCloud.h"

#include "level/patterns/PatternObjectData.h"
#include "presentation/animation/SpriteAnimation.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/SlowEffect.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(SlowCloud, LevelObject, Density, RotationSpeed, EntryEffect, SpriteTransform)

void SlowCloud::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    // Without a record, or without this key in it, the speed already set on the object stands.
    if (!PatternObjectData) return;
    RotationSpeed = PatternObjectData->AdditionalData.Number("RotationSpeed").value_or(RotationSpeed);
}

void SlowCloud::Save() {
    LevelObject::Save();
    PatternObjectData->AdditionalData.Set("RotationSpeed", RotationSpeed);
}

void SlowCloud::OnPhysicsStep() { SpriteTransform->Turn(RotationSpeed / 20); }

void SlowCloud::OnTriggerEntered(Collider& other) {
    if (!IsAffectingLayer(other.Node().Layer())) return;
    // Only a collider that enters an empty cloud counts, so a ball of many colliders scores one
    // hit until all of them have left.
    if (_bodyInZone.IsEmpty()) GameModeManager::CountStat(Data::Statistic::Stat::SlowCloudHit, 1);
    _bodyInZone.Add(other);
    ShowPuff(other);
    if (VaziExtensions::FindVazi(other, false)) SoundManager::Instance()->MaybePlaySound(SoundIDs::Game::SlowCloud);
}

void SlowCloud::OnTriggerStaying(Collider& other) {
    if (!IsAffectingLayer(other.Node().Layer())) return;
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    if (!ball) return;

    // Making one adds its target to the effect that is at work. Only the first needs to be kept.
    float duration = 2 * Time::Step();
    auto* ragdoll = other.Node().GetInParents<LunsaRagdoll>();
    SlowEffect slow = ragdoll ? SlowEffect(ragdoll, duration, Density, EffectType::Slow)
                              : SlowEffect(ball, duration, Density, EffectType::Slow);
    // Two steps of duration bridge the gap to the next call. With a step of 0.02 s, an effect with
    // 0.03 s left goes back to 0.04 s, while one with 1 s left keeps it.
    if (auto present = ball->GetActiveEffect(EffectType::Slow))
        present->DurationLeft = std::max(present->DurationLeft, duration);
    else
        ball->ActivateEffect(std::make_shared<SlowEffect>(slow));
}

void SlowCloud::OnTriggerExited(Collider& other) {
    // A collider whose layer was turned away on entry was never added, so its exit ends here.
    if (!_bodyInZone.Remove(other)) return;
    ShowPuff(other);
    Vazi* ball = VaziExtensions::FindVazi(other, true);
    auto slow = ball ? ball->GetActiveEffect<SlowEffect>() : nullptr;
    if (!slow) return;
    if (other.Node().GetInParents<LunsaRagdoll>())
        slow->UnaffectLunsaRagdoll();
    else
        slow->UnaffectVazi();
}

void SlowCloud::ShowPuff(const Collider& collider) {
    SceneObject& puff = EntryEffect->Node();
    // A puff that is still playing is left to finish, so colliders that cross together do not keep
    // restarting it.
    if (puff.IsActive() && EntryEffect->Playing) return;
    // Close to the collider but drawn slightly inwards: from a centre at 0 to a collider at 100,
    // the puff lands at 95.
    puff.SetPosition(glm::mix(Node().Position(), collider.Node().Position(), 0.95f));
    puff.SetActive(true);
    EntryEffect->ResetAnimation(false);
}
