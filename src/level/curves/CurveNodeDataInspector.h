#pragma once
#include "level/curves/CurveObject.h"

// The handle of one node while a pattern is edited. It refreshes its curve when the node has changed.
class CurveNodeDataInspector : public Component {
public:
    Ref<::CurveObject> CurveObject;
    std::shared_ptr<WPath::PathNode> PathNode;

    void Show(::CurveObject& curve, std::shared_ptr<WPath::PathNode> node);

    void OnStart() override;
    void OnFrame() override;

private:
    WPath::PathNode _oldNode;
};
