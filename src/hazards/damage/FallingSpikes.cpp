/*
 * Takes a spike from hanging through trembling and falling to shards. A waking touch starts
 * ActivateFall, which shakes and sinks the kinematic body, then makes it dynamic and, a little
 * later, breakable. Touches and contacts relayed as "break" lead to Shatter, which ends that task,
 * swaps the picture for the shards and clears them after three seconds. InitializeSync returns
 * everything to hanging.
 */
#include "hazards/damage/FallingSpikes.h"

#include "hazards/damage/CollisionHelper.h"
#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/powerups/PowerupManager.h"

COMPONENT(FallingSpikes, LevelObject, Sprite, FallAnchorPoint, Shards, Rigidbody, FallTrigger, DamageCollider,
          FallDelay, UnbreakableDelay, BounceSpeed, LifetimeToRemove, ZAfterFall, HurtableLayers)

// ---- hanging ----

void FallingSpikes::OnWake() {
    // Index for index with Shards, and recorded before any impulse moves them; ShowBrokenShards
    // needs both.
    for (engine::Rigidbody* shard : Shards) _shardPlaces.push_back(shard->Node().LocalPosition());
    Rigidbody->Node().SetActive(false);  // until it knows where it hangs
}

void FallingSpikes::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    StopTasks();
    ResetRigidbody();
    _isBreakable = _isShattered = false;
    _fallDelay = 0;
    // The fall and the shattering switch these two off, so each initialization has to set them
    // again.
    FallTrigger->SetEnabled(inPlayMode);
    DamageCollider->SetEnabled(inPlayMode);
    ShowBrokenShards(false);
}

void FallingSpikes::ResetRigidbody() {
    constexpr Vector2 FromNode(0, -12.5f);
    Rigidbody->Node().SetActive(true);
    StopRigidbody();
    Rigidbody->Node().SetRotation(0);
    Rigidbody->Node().SetPosition(Node().Position() + FromNode);
}

void FallingSpikes::StopRigidbody() {
    Rigidbody->SetType(BodyType::Kinematic);
    Rigidbody->SetVelocity({0, 0});
    Rigidbody->SetAngularVelocity(0);
}

void FallingSpikes::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    LevelObject::PostInitObjectLinking(inPlayMode, objects);
    IsActivated = false;  // it has a trigger of its own
}

void FallingSpikes::CustomOnTriggerEntered(Collider& other, const std::string& parameter) {
    if (_isShattered) return;
    // This way the ball shatters the spike at any stage without being thrown or hurt; both of
    // those belong to CustomOnContactBegan.
    if (parameter == "break" && VaziExtensions::FindVazi(other, true)) return Shatter();
    if (Rigidbody->Type() == BodyType::Kinematic && IsWokenBy(other, parameter)) Activate();
}

// ---- falling ----

void FallingSpikes::OnActivated() {
    LevelObject::OnActivated();
    // The body stays kinematic while it trembles, so the check on its type alone would not keep
    // out a second waking touch.
    FallTrigger->SetEnabled(false);
    StartTask(ActivateFall());
}

Task FallingSpikes::ActivateFall() {
    constexpr float SideStep = 0.5f, SidesPerSecond = 20;
    const Vector2 start = Rigidbody->Node().Position();
    const float sinkDistance = Sprite->LocalPosition().y - FallAnchorPoint->LocalPosition().y;
    float aside = 0;
    _fallDelay = FallDelay;
    while (_fallDelay > 0) {
        _fallDelay = std::max(_fallDelay - Time::Delta(), 0.f);
        // Each side lasts 0.05 seconds: with 0.47 left the product is 9.4, cut to 9, which is odd
        // and means left; with 0.42 left it is 8, which means right.
        bool isLeft = int(_fallDelay * SidesPerSecond) % 2 == 1;
        if (Time::Delta() > 0) aside += isLeft ? -SideStep : SideStep;  // or it would walk off during a pause
        // With a delay of 0.5 and 0.2 left, it has sunk by 0.6 of the distance. A delay of 0 never
        // enters the loop, so nothing is divided by it.
        float sunk = sinkDistance * (1 - _fallDelay / FallDelay);
        Rigidbody->Move(start + Vector2(aside, -sunk));
        co_await NextFrame();
    }

    Sprite->SetLocalDepth(ZAfterFall);
    PlayFallSound();
    // Clears whatever speed the moves left, so that the drop starts from rest.
    StopRigidbody();
    Rigidbody->SetType(BodyType::Dynamic);
    co_await Seconds(UnbreakableDelay);
    _isBreakable = true;
}

void FallingSpikes::CustomOnContactBegan(const Contact& contact, const std::string& parameter) {
    if (_isShattered || contact.Points.empty() || parameter != "break") return;
    // Until the drop and UnbreakableDelay are over, only contacts with HurtableLayers count.
    if (!IsBreakable() && !CollisionHelper::IsCollidingWithLayer(contact, HurtableLayers)) return;

    Vector2 away = CollisionHelper::Jitter(CollisionHelper::WayToOther(contact));
    // The direction leads from the spike to the other side, so the ball is thrown away from it.
    // The result is null when something else was hit, and the spike shatters all the same.
    Vazi* ball = CollisionHelper::TryBounceVazi(contact, away, BounceSpeed);
    if (ball && PowerupManager::Instance())
        CollisionHelper::Hurt(*ball, LifetimeToRemove, ChangeTypes::DamageSpike, LevelObjectType,
                              CollisionHelper::Place(contact));
    Shatter();
}

// ---- in pieces ----

// Nothing unseen stays behind that could fall or be run into.
void FallingSpikes::Shatter() {
    _isShattered = true;
    // Ends ActivateFall, which could otherwise make the stopped body dynamic again. It has to come
    // before DisableShards is started, or it would stop that too.
    StopTasks();
    DamageCollider->SetEnabled(false);
    StopRigidbody();
    ShowBrokenShards(true);
    StartTask(DisableShards());
}

void FallingSpikes::ShowBrokenShards(bool show) {
    Sprite->SetActive(!show);
    for (engine::Rigidbody* shard : Shards) shard->Node().SetActive(show);
    if (!show) return;

    PlayBreakSound();
    for (size_t i = 0; i < Shards.size(); ++i) {
        // Shards fly off at each break, so they are set back around the picture's present position
        // before the new kick. The kick goes to either side but never downwards.
        Shards[i]->Node().SetPosition(Sprite->Position() + _shardPlaces[i]);
        Shards[i]->AddImpulse({Random::Range(-100.f, 100.f), Random::Range(1.f, 75.f)});
    }
}

Task FallingSpikes::DisableShards() {
    co_await Seconds(3);
    ShowBrokenShards(false);
    // The call above shows the picture again along with hiding the shards, so it has to be hidden
    // afterwards.
    Sprite->SetActive(false);
}

void FallingSpikes::PlayFallSound() const {
    SoundManager::Instance()->PlaySound(Node().Position(), {.Name = SoundIDs::Game::FallingSpike_Fall});
}

void FallingSpikes::PlayBreakSound() const {
    SoundManager::Instance()->PlaySound(Node().Position(), {.Name = SoundIDs::Game::FallingSpike_Break});
}
