#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/WPathWalker.h"
#include "level/objects/LevelObjectType.h"
#include "level/objects/ObjectBase.h"
#include "simulation/ball/OnCollision.h"

class AwakeTrigger;
class GameResult;
struct PatternObjectData;
class Track;

// An object that a pattern places. The pattern first makes all of its objects, then initialises one after
// the other, and then links them with one another. In editing mode they stand still to be moved about.
// Relays on its children and the awake trigger tell it of their contacts.
class LevelObject : public ObjectBase, public ICollisionTarget {
public:
    // ---- set by the template ----
    std::string TemplateId;
    ::LevelObjectType LevelObjectType = ::LevelObjectType::Other;
    Ref<BoxCollider> PlacementCollider;  // shows the editor its place; sits on a child of its own
    LayerMask AffectsLayers{0};
    bool CanFlipX = true;
    float TrackMovementSpeed = 100;  // also in the record, as the next one
    float TrackPhase = 0;            // start on the track, as a share of its length

    // ---- set by the pattern ----
    std::shared_ptr<::PatternObjectData> PatternObjectData;  // none for pooled objects
    Ref<::AwakeTrigger> AwakeTrigger;
    Ref<Track> TrackToMoveOn;

    Ref<WPathWalkerComponent> PathWalker;  // once it has walked
    bool IsActivated = false;

    // ---- the way into a level ----
    void Initialize() override;        // from a pool: all at once, never linked
    void Initialize(bool inPlayMode);  // all at once
    Steps<> InitializeRoutine(bool inPlayMode);
    virtual void InitializeSync(bool inPlayMode);
    // What needs more than one frame. An override passes its base's steps on.
    virtual Steps<> InitializeAsync(bool inPlayMode);
    // Once all objects of the pattern are initialised.
    virtual void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects);

    // ---- in play ----
    // Callers test IsActivated first: a second call deactivates.
    void Activate();
    virtual void OnActivated() {}
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override;  // its awake trigger wakes it
    void ToggleWalk(bool inPlayMode);  // along its track, if that is activated
    void SetTrigger();

    // ---- back into the record ----
    virtual void Save();
    // The link under this key gets the identity that its old one was exchanged for.
    virtual void Swizzle(const OrderedMap<std::string, std::string>& guids, const std::string& key);
    virtual void FlipXScale();

    // ---- questions ----
    virtual bool CanRotate() const { return true; }
    virtual bool MirrorsItself() const { return true; }  // when its record is flipped
    bool IsAffectingLayer(int layer) const { return AffectsLayers.Contains(layer); }
    Collider* FinalPlacementCollider() const { return _finalPlacementCollider; }
    LevelObject* GetLinkedObject(const std::vector<LevelObject*>& objects, const std::string& key) const;
    GameResult* GameResults() const;  // of the present run, or none
    // The body of an object, or the one that stands behind it.
    static Rigidbody* FindRigidbody(const SceneObject& source);

protected:
    // What a relay tells it: the ball, or its fallen rider, has come to the trigger that wakes it.
    bool IsWokenBy(const Collider& other, const std::string& parameter) const;

private:
    void SwitchColliders(bool inPlayMode);
    void PlaceFromRecord();
    void InitRotator();

    Ref<Collider> _finalPlacementCollider;
};
