#pragma once
#include "level/curves/CurveObject.h"

class CurveNodeDataInspector;

// A curve that other objects of its pattern walk along, from the moment it is activated.
class Track : public CurveObject {
public:
    bool Visible = false;                           // its line shows in play too
    Ref<CurveNodeDataInspector> PlacementTemplate;  // one for each node, while a pattern is edited
    Ref<LineRenderer> PathLineRender;

    void RegisterObject(LevelObject* levelObject);  // told again when the track is activated
    void ToggleWalkAttachedObjects();
    SceneObject* GetColliderUnderMouse(Vector2 mouseWorldPosition) const;  // a node's handle, or none
    virtual void RefreshLineRenderer();

    void InitializeSync(bool inPlayMode) override;
    Steps<> InitializeAsync(bool inPlayMode) override;
    void PostInitObjectLinking(bool inPlayMode, const std::vector<LevelObject*>& objects) override;
    Steps<> RefreshCurveRoutine(bool inPlayMode) override;
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override;
    void Save() override;

private:
    void RefreshHandles();

    std::vector<Ref<CurveNodeDataInspector>> _nodes;
    std::vector<Ref<LevelObject>> _attachedObjects;
};
