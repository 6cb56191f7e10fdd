#pragma once
#include <vector>

#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"

namespace engine {

// Settles the layouts in which something changed, each group of nested ones from its top.
class LayoutPass {
public:
    // The element, or what it holds, changed its size or place in the order.
    static void Mark(Rectangle& rectangle);
    static void Settle();

    // The size that an element asks for, on one axis.
    static float PreferredSize(const Rectangle& rectangle, int axis);
    static float MinimumSize(const Rectangle& rectangle, int axis);
    static float FlexibleSize(const Rectangle& rectangle, int axis);
    // Active and not ignored.
    static std::vector<Rectangle*> Children(const SceneObject& parent);

    static void Join(LayoutPart& part);
    static void Leave(LayoutPart& part);

private:
    static void MarkChangedSettings();
    static void SettleTree(Rectangle& rectangle);
};

}  // namespace engine
