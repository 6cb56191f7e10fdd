/*
 * Takes a placed object from its record into play or editing, links it with its trigger and track,
 * and writes its state back. InitializeSync sets colliders, rotator and, in editing, the place;
 * PostInitObjectLinking then finds the partners by GUID and settles whether the object starts
 * activated. Without an awake trigger it does, otherwise it waits for CustomOnTriggerEntered.
 * Walking needs play mode and an activated track, so ToggleWalk is called at linking and again by
 * the track. Save, Swizzle and FlipXScale work on the record and are not for pooled objects.
 */
#include "level/objects/LevelObject.h"

#include "foundation/WMath.h"
#include "level/objects/AwakeTrigger.h"
#include "level/objects/ObjectRotator.h"
#include "level/curves/Track.h"
#include "level/patterns/PatternObjectData.h"
#include "simulation/ball/AttachedRigidbody.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameModeManager.h"

ENUMERATION(LevelObjectType, Obstacle, Deco, Grass, Powerup, BBQ, Boulder, BreakableBarrier, BreakablePeople, Bumper,
            DamagingSurface, Explosion, FallingSpike, FlyingEnemy, Projectile, ProjectileSpawner, SlowCloud,
            StickySurface, Trampoline, WaterPool, Wind, Other, None)
COMPONENT(LevelObject, ObjectBase, TemplateId, LevelObjectType, (PlacementCollider, OptionalReference), AffectsLayers,
          CanFlipX, TrackMovementSpeed, TrackPhase)

namespace {
// Keys in the record.
const std::string TrackId = "TrackID", TrackSpeed = "TrackSpeed", Phase = "TrackPhase", TriggerId = "TriggerID",
                  Rotator = "ObjectRotator";

// A missing partner, or one without a record, takes the key away, so that no old GUID stays
// behind.
void SaveLink(AdditionalData& data, const std::string& key, const LevelObject* linked) {
    if (linked && linked->PatternObjectData)
        data.Set(key, linked->PatternObjectData->GUID);
    else
        data.Remove(key);
}
}  // namespace

// ---- the way into a level ----

void LevelObject::Initialize() {
    ObjectBase::Initialize();
    Initialize(true);
}

void LevelObject::Initialize(bool inPlayMode) { InitializeRoutine(inPlayMode).Drain(); }

Steps<> LevelObject::InitializeRoutine(bool inPlayMode) {
    InitializeSync(inPlayMode);
    co_yield Empty;
    co_yield InitializeAsync(inPlayMode);
}

Steps<> LevelObject::InitializeAsync(bool inPlayMode) { co_return; }

void LevelObject::InitializeSync(bool inPlayMode) {
    SetEnabled(inPlayMode);
    SwitchColliders(inPlayMode);
    if (PatternObjectData) {
        if (!inPlayMode) PlaceFromRecord();
        InitRotator();
    }
    // Linking decides this anew. A pooled object is never linked and stays false until something
    // activates it.
    IsActivated = false;
}

void LevelObject::SwitchColliders(bool inPlayMode) {
    if (!PlacementCollider) {
        // Without a placement box the first collider found stands in for it, and no collider is
        // switched.
        _finalPlacementCollider = Node().GetInChildren<Collider>();
        return;
    }
    _finalPlacementCollider = PlacementCollider;
    PlacementCollider->Node().SetActive(!inPlayMode);
    // Placement box and working colliders take turns: the box is there in editing, the others
    // react in play.
    for (Collider* collider : Node().GetAllInChildren<Collider>())
        if (PlacementCollider != collider) collider->SetEnabled(inPlayMode);
}

void LevelObject::PlaceFromRecord() {
    Node().SetPosition(PatternObjectData->Position());
    Node().SetLocalRotation(PatternObjectData->Angle);
    // The side comes from FlipX alone, whatever sign the stored scale has: a ScaleX of -2 becomes
    // 2 unflipped and -2 flipped. An object that does not mirror itself keeps a positive scale.
    float side = PatternObjectData->FlipX && MirrorsItself() ? -1.f : 1.f;
    Node().SetLocalScale(Vector3(std::abs(PatternObjectData->ScaleX) * side, std::abs(PatternObjectData->ScaleY), 1));
}

void LevelObject::InitRotator() {
    std::optional<std::string> text = PatternObjectData->AdditionalData.Text(Rotator);
    if (!text) return;
    ObjectRotatorData data;
    try {
        Json::Populate(data, *text);
    } catch (const JsonError& error) {
        // A text that cannot be read costs only the turning; the object itself goes on
        // initialising.
        return Log::WarningOnce("cannot read the rotator of {}: {}", TemplateId, error.what());
    }
    // Inactive ones count too, else a switched-off rotator would get a second one beside it.
    auto* rotator = Node().GetInChildren<ObjectRotator>(Inactive::Include);
    if (!rotator) rotator = ObjectRotator::Create(*this);
    rotator->Init(data);
}

void LevelObject::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    // A link that is already set is kept; the record is asked only where there is none.
    if (!AwakeTrigger) AwakeTrigger = dynamic_cast<::AwakeTrigger*>(GetLinkedObject(objects, TriggerId));
    IsActivated = !AwakeTrigger;
    SetTrigger();

    if (!TrackToMoveOn) TrackToMoveOn = dynamic_cast<Track*>(GetLinkedObject(objects, TrackId));
    if (PatternObjectData) {
        const AdditionalData& data = PatternObjectData->AdditionalData;
        // What the record lacks stays as the template has it. Both values must be read before
        // ToggleWalk hands them to the walker.
        TrackMovementSpeed = data.Number(TrackSpeed).value_or(TrackMovementSpeed);
        TrackPhase = data.Number(Phase).value_or(TrackPhase);
    }
    // Registers even if the track still sleeps: ToggleWalk then does nothing, and the track calls
    // it again once activated.
    if (TrackToMoveOn) TrackToMoveOn->RegisterObject(this);
    ToggleWalk(inPlayMode);
}

// ---- in play ----

void LevelObject::Activate() {
    IsActivated = !IsActivated;
    // Runs after a deactivation too; an override can tell the two apart by IsActivated.
    OnActivated();
}

void LevelObject::CustomOnTriggerEntered(Collider& other, const std::string& parameter) {
    if (IsWokenBy(other, parameter)) Activate();
}

void LevelObject::ToggleWalk(bool inPlayMode) {
    if (!inPlayMode) return Destroy(PathWalker.Get());
    if (!TrackToMoveOn || !TrackToMoveOn->IsActivated) return;
    // A second call reuses the walker but puts it back to TrackPhase, so the object returns to its
    // start.
    if (!PathWalker) PathWalker = Node().Add<WPathWalkerComponent>();
    PathWalker->PathOverrideSpeed = TrackMovementSpeed;
    PathWalker->SetPath(TrackToMoveOn->Curve, false);
    PathWalker->SetRatio(TrackPhase);
    // The walker's position is relative to the track. With the track at (300, 0) and the path's
    // point at (50, 20), the object stands at (350, 20).
    Node().SetPosition(TrackToMoveOn->Node().Position() + PathWalker->CurrentPosition());
}

void LevelObject::SetTrigger() {
    if (!AwakeTrigger) return;
    AwakeTrigger->Node().SetActive(true);
    // Safe from the trigger's own ClearTargets, because linking starts only after all objects are
    // initialised.
    AwakeTrigger->AddTarget(this);
}

// ---- back into the record ----

void LevelObject::Save() {
    ::PatternObjectData& record = *PatternObjectData;
    // The cast cuts toward zero: 12.9 is stored as 12 and -12.9 as -12.
    record.X = int(Node().Position().x);
    record.Y = int(Node().Position().y);
    record.Z = int(Node().Depth());
    // Stored from 0 up to 360, so -90 becomes 270.
    record.Angle = WMath::PositiveModulus(Node().LocalRotation(), 360.f);
    // The sign is dropped here because FlipX carries the side.
    record.ScaleX = std::abs(Node().LocalScale().x);
    record.ScaleY = std::abs(Node().LocalScale().y);
    record.FlipX = record.FlipX && CanFlipX;

    AdditionalData& data = record.AdditionalData;
    SaveLink(data, TriggerId, AwakeTrigger);
    SaveLink(data, TrackId, TrackToMoveOn);
    // Speed and phase mean something only on a track; without one, their keys go and the next
    // loading keeps the template's values.
    if (TrackToMoveOn) {
        data.Set(TrackSpeed, TrackMovementSpeed);
        data.Set(Phase, TrackPhase);
    } else {
        data.Remove(TrackSpeed);
        data.Remove(Phase);
    }
    if (auto* rotator = Node().GetInChildren<ObjectRotator>(Inactive::Include))
        data.Set(Rotator, Json::Serialize(rotator->Save()));
    else
        data.Remove(Rotator);
}

void LevelObject::Swizzle(const OrderedMap<std::string, std::string>& guids, const std::string& key) {
    AdditionalData& data = PatternObjectData->AdditionalData;
    // A GUID that the map does not know stays as it is.
    const std::string* changed = guids.Find(data.Text(key).value_or(""));
    if (changed) data.Set(key, *changed);
}

void LevelObject::FlipXScale() {
    if (!CanFlipX) return;
    PatternObjectData->FlipX = !PatternObjectData->FlipX;
    Vector3 scale = Node().LocalScale();
    // The sign is set from the record and not just turned over, so scale and FlipX agree even if
    // they did not before.
    scale.x = std::abs(scale.x) * (PatternObjectData->FlipX ? -1.f : 1.f);
    Node().SetLocalScale(scale);
}

// ---- questions ----

LevelObject* LevelObject::GetLinkedObject(const std::vector<LevelObject*>& objects, const std::string& key) const {
    // An object without a record has no links.
    std::optional<std::string> guid = PatternObjectData ? PatternObjectData->AdditionalData.Text(key) : std::nullopt;
    if (!guid) return nullptr;
    for (LevelObject* object : objects)
        if (object->PatternObjectData && object->PatternObjectData->GUID == *guid) return object;
    return nullptr;
}

GameResult* LevelObject::GameResults() const { return GameModeManager::CurrentResult(); }

bool LevelObject::IsWokenBy(const Collider& other, const std::string& parameter) const {
    // An object already activated refuses, since Activate would switch it off again.
    return !IsActivated && parameter == "awake" && VaziExtensions::FindVazi(other, true);
}

Rigidbody* LevelObject::FindRigidbody(const SceneObject& source) {
    // A body of its own goes before the one it is attached to.
    if (auto* body = source.Get<Rigidbody>()) return body;
    auto* attached = source.Get<AttachedRigidbody>();
    return attached ? attached->Rigidbody.Get() : nullptr;
}
