#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// A row of the inspector with a caption and an indent.
class AbstractHierarchyItem : public Component {
public:
    Ref<RichTextLabel> LabelText;
    Ref<Rectangle> PanelOffset;            // fills the row to the right of the indent
    Ref<engine::SceneObject> SceneObject;  // that the row is about
    int DisplayOrder = 0;                  // among the members of one component

    const std::string& Name() const { return Node().Name(); }
    void SetName(std::string_view name);
    void SetItemOffset(int level);
};
