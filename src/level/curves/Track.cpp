/*
 * Keeps the objects that walk along a curve and, while a pattern is edited, shows the curve as a
 * line with one handle for each node. Objects register while the pattern is linked, after
 * InitializeSync has emptied the list. An "awake" contact activates the track and then sets the
 * registered objects walking. RefreshCurveRoutine brings line and handles up to date, but only in
 * editing.
 */
#include "level/curves/Track.h"

#include "foundation/EngineExtensions.h"
#include "level/curves/CurveNodeDataInspector.h"
#include "level/patterns/PatternObjectData.h"
#include "simulation/ball/AttachedObject.h"

COMPONENT(Track, CurveObject, Visible, (PlacementTemplate, OptionalReference), (PathLineRender, OptionalReference))

// ---- the way into a level ----

void Track::InitializeSync(bool inPlayMode) {
    CurveObject::InitializeSync(inPlayMode);
    _attachedObjects.clear();
}

Steps<> Track::InitializeAsync(bool inPlayMode) {
    co_yield CurveObject::InitializeAsync(inPlayMode);
    RefreshLineRenderer();
    if (PathLineRender) PathLineRender->Node().SetActive(!inPlayMode || Visible);
    for (CurveNodeDataInspector* handle : _nodes) handle->Node().SetActive(!inPlayMode);
    // Only for the next saving: whether the line shows is the template's to say.
    if (PatternObjectData) Visible = PatternObjectData->AdditionalData.Flag("Visible").value_or(Visible);
}

void Track::PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) {
    CurveObject::PostInitObjectLinking(inPlayMode, objects);
    // Objects linked before this track may have found it not yet activated and so stood still;
    // they are told again here. Those linked later start by themselves.
    ToggleWalkAttachedObjects();
}

void Track::Save() {
    CurveObject::Save();
    PatternObjectData->AdditionalData.Set("Visible", Visible);
}

// ---- walkers ----

void Track::RegisterObject(LevelObject* levelObject) {
    // An object linked twice is still told only once.
    if (!Contains(_attachedObjects, Ref(levelObject))) _attachedObjects.push_back(levelObject);
}

void Track::ToggleWalkAttachedObjects() {
    // Objects may have been destroyed since they registered; their empty references go first, as
    // the loop calls through each one.
    std::erase_if(_attachedObjects, [](const Ref<LevelObject>& object) { return !object; });
    // LevelObject::InitializeSync enables an object only in play, so this passes the mode on; in
    // editing it removes the walkers.
    for (LevelObject* object : _attachedObjects) object->ToggleWalk(IsEnabled());
}

void Track::CustomOnTriggerEntered(Collider& other, const std::string& parameter) {
    // Activate switches back and forth, so a second contact would stop the track again.
    if (IsActivated || parameter != "awake") return;
    auto* marker = other.Get<AttachedObject>();
    if (!marker || !marker->Object) return;
    Activate();
    // Has to follow Activate: ToggleWalk leaves at once while its track is not activated.
    ToggleWalkAttachedObjects();
}

// ---- line and handles ----

Steps<> Track::RefreshCurveRoutine(bool inPlayMode) {
    co_yield CurveObject::RefreshCurveRoutine(inPlayMode);
    if (inPlayMode) co_return;
    Curve->Refresh();  // a path without handles takes its final shape only now
    RefreshLineRenderer();
    if (PlacementTemplate) RefreshHandles();
}

void Track::RefreshLineRenderer() {
    // A hidden line keeps its old points.
    if (!PathLineRender || !PathLineRender->Node().IsActiveSelf()) return;
    PathLineRender->Points = SamplePath(*Curve);
    PathLineRender->Closed = Curve->Loop();
}

void Track::RefreshHandles() {
    const auto& nodes = Curve->Nodes();
    // It does not matter which handles go, since each remaining one is bound anew to the node at
    // its index below.
    while (_nodes.size() > nodes.size()) {
        Destroy(&_nodes.front()->Node());
        _nodes.erase(_nodes.begin());
    }
    while (_nodes.size() < nodes.size()) {
        _nodes.push_back(Clone(PlacementTemplate, &Node()));
        _nodes.back()->Node().SetActive(true);
    }

    Vector2 sum(0, 0);
    for (size_t i = 0; i < nodes.size(); ++i) {
        _nodes[i]->Show(*this, nodes[i]);
        sum += nodes[i]->LocalPosition;
    }
    // The placement box sits at the mean of the nodes: with nodes at (0, 0) and (100, 40) it goes
    // to (50, 20). Without nodes there is no mean and it stays.
    Collider* box = FinalPlacementCollider();
    if (box && !nodes.empty()) box->Node().SetLocalPosition(sum / float(nodes.size()));
}

SceneObject* Track::GetColliderUnderMouse(Vector2 mouseWorldPosition) const {
    // Where handles overlap, the one of the earlier node wins.
    for (CurveNodeDataInspector* handle : _nodes) {
        auto* collider = handle->Get<Collider>();
        if (collider && collider->Contains(mouseWorldPosition)) return &handle->Node();
    }
    return nullptr;
}
