/*
 * Keeps track of which layouts need work and recalculates them. Parts register here while enabled
 * and fill a slot on their rectangle, through which sizes are looked up. A change marks the
 * topmost layout or fitter of its chain; Settle adds those whose settings differ from the last
 * ones, then works through the marks in rounds. Within a tree the nested layouts come first, then
 * the rectangle's own fitter, then the placing of its children.
 */
#include "engine/ui/LayoutPass.h"

#include "engine/ui/Graphic.h"

namespace engine {

namespace {
// Sizes found below can change those above and the other way round; real screens rest after two or three.
constexpr int MostRounds = 10;

std::vector<LayoutPart*> Joined;
std::vector<Ref<Rectangle>> Marked;
}  // namespace

void LayoutPass::Join(LayoutPart& part) {
    // One slot for each kind of part: a later one of the same kind takes the place of the earlier.
    auto& parts = Rectangle::Of(part.Node())._parts;
    if (auto* layout = dynamic_cast<LayoutGroup*>(&part)) parts.Layout = layout;
    if (auto* fitter = dynamic_cast<SizeFitter*>(&part)) parts.Fitter = fitter;
    if (auto* element = dynamic_cast<LayoutElement*>(&part)) parts.Element = element;
    Joined.push_back(&part);
    // Without this the part would count as changed at the next comparison. Mark comes last because
    // it looks at the slots filled above.
    part._settled = part.Current();
    Mark(*part.Node().Rectangle());
}

void LayoutPass::Leave(LayoutPart& part) {
    std::erase(Joined, &part);
    Rectangle* rectangle = part.Node().Rectangle();
    if (!rectangle) return;
    // Before the slots are cleared, so that a layout with none directly above it is still marked
    // and its nested layouts get settled.
    Mark(*rectangle);
    auto& parts = rectangle->_parts;
    // Another part may have taken the slot since; that one stays.
    if (parts.Layout == &part) parts.Layout = nullptr;
    if (parts.Fitter == &part) parts.Fitter = nullptr;
    if (parts.Element == &part) parts.Element = nullptr;
}

void LayoutPass::Mark(Rectangle& rectangle) {
    auto takesPart = [](const Rectangle& r) { return r._parts.Layout || r._parts.Fitter; };
    Rectangle* top = takesPart(rectangle) ? &rectangle : nullptr;
    for (SceneObject* above = rectangle.Node().Parent(); above; above = above->Parent()) {
        // The first ancestor without layout or fitter ends the chain. For a row in a column on a
        // plain panel, the column is marked, whatever lies above the panel.
        if (!above->Rectangle() || !takesPart(*above->Rectangle())) break;
        top = above->Rectangle();
    }
    if (!top || !top->Node().IsActive()) return;
    for (Ref<Rectangle>& marked : Marked)
        if (marked == top) return;
    Marked.push_back(top);
}

void LayoutPass::MarkChangedSettings() {
    for (LayoutPart* part : Joined) {
        LayoutPart::Settings current = part->Current();
        if (current == part->_settled) continue;
        part->_settled = current;
        Mark(*part->Node().Rectangle());
    }
}

void LayoutPass::Settle() {
    MarkChangedSettings();
    // The list is emptied before the round, so marks made while settling go to the next one and do
    // not disturb the loop.
    for (int round = 0; round < MostRounds && !Marked.empty(); ++round)
        for (Ref<Rectangle>& rectangle : std::exchange(Marked, {}))
            if (rectangle && rectangle->Node().IsActive()) SettleTree(*rectangle);
    // Marks left after the last round are dropped, so layouts that keep changing each other cannot
    // hold up the frame.
    Marked.clear();
}

// Children first, since their sizes enter into the parent's preferred size; Arrange last, since it
// needs the rectangle's final size.
void LayoutPass::SettleTree(Rectangle& rectangle) {
    for (Rectangle* child : Children(rectangle.Node()))
        if (child->_parts.Layout || child->_parts.Fitter) SettleTree(*child);
    if (SizeFitter* fitter = rectangle._parts.Fitter) {
        // The width first: the height of a text depends on it.
        if (fitter->FitWidth) rectangle.SetSize({PreferredSize(rectangle, 0), rectangle.Height()});
        if (fitter->FitHeight) rectangle.SetSize({rectangle.Width(), PreferredSize(rectangle, 1)});
    }
    if (rectangle._parts.Layout) rectangle._parts.Layout->Arrange();
}

// A stated preferred size replaces that of the content; otherwise the larger of layout and graphic
// counts. The minimum holds in both cases: layout 80, graphic 120 and minimum 150 give 150.
float LayoutPass::PreferredSize(const Rectangle& rectangle, int axis) {
    const auto& parts = rectangle._parts;
    float size = 0;
    if (parts.Element && parts.Element->Preferred[axis] >= 0)
        size = parts.Element->Preferred[axis];
    else {
        if (parts.Layout) size = parts.Layout->PreferredSize()[axis];
        if (parts.Graphic) {
            Vector2 wanted =
                axis == 0 ? parts.Graphic->PreferredSize() : parts.Graphic->PreferredSize(rectangle.Width());
            size = std::max(size, wanted[axis]);
        }
    }
    return std::max(size, MinimumSize(rectangle, axis));
}

float LayoutPass::MinimumSize(const Rectangle& rectangle, int axis) {
    // A value not said is -1 and becomes 0, as if there were no element.
    const LayoutElement* element = rectangle._parts.Element;
    return element ? std::max(element->Minimum[axis], 0.f) : 0;
}

float LayoutPass::FlexibleSize(const Rectangle& rectangle, int axis) {
    const LayoutElement* element = rectangle._parts.Element;
    return element ? std::max(element->Flexible[axis], 0.f) : 0;
}

std::vector<Rectangle*> LayoutPass::Children(const SceneObject& parent) {
    std::vector<Rectangle*> children;
    for (SceneObject* child : parent.Children()) {
        Rectangle* rectangle = child->Rectangle();
        if (!rectangle || !child->IsActive()) continue;
        if (rectangle->_parts.Element && rectangle->_parts.Element->Ignored) continue;
        children.push_back(rectangle);
    }
    return children;
}

}  // namespace engine
