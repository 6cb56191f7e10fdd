#pragma once
#include "level/objects/ResizableObject.h"

// A column of hinged bodies that hangs from the top of its box.
class Chain : public ResizableObject {
public:
    Ref<Rigidbody> ChainNodeModel;    // with a circle; inactive, as the next one
    Ref<SceneObject> ChainLinkModel;  // drawn between two nodes
    Ref<SceneObject> Pendant;         // drawn at the last node
    float SpaceBetweenChainNodes = 20;

    void InitializeSync(bool inPlayMode) override;
    void OnSizeChanged() override;
    void OnFrame() override { UpdateLinks(); }

private:
    void AddNode();
    void SetBodyTypes();
    void UpdateLinks();

    std::vector<Ref<Rigidbody>> _chainNodes;    // top first
    std::vector<Ref<SceneObject>> _chainLinks;  // each below the node of its index
    bool _swings = false;
};
