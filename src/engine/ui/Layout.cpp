/*
 * Sizes and places the children of rows, columns and grids. LayoutPass asks a layout for its
 * preferred size while it settles a tree, and calls Arrange once the nested layouts and the
 * layout's own size are settled. Arrange fetches the children anew, works out offsets in reading
 * order and lets Room turn these into local positions. The parts join the pass when enabled and
 * leave it when disabled, and their Current arrays tell it when a setting was changed.
 */
#include "engine/ui/Layout.h"

#include "engine/ui/LayoutPass.h"

RECORD(engine::Padding, void, Left, Right, Top, Bottom)
ENUMERATION(engine::ChildAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
COMPONENT(engine::LayoutPart, engine::Component)
COMPONENT(engine::LayoutGroup, engine::LayoutPart, Paddings, Alignment, LayoutNow)
COMPONENT(engine::LineLayout, engine::LayoutGroup, Spacing, SizesChildrenX, SizesChildrenY, StretchX, StretchY)
COMPONENT(engine::RowLayout, engine::LineLayout)
COMPONENT(engine::ColumnLayout, engine::LineLayout)
COMPONENT(engine::GridLayout, engine::LayoutGroup, Cell, Spacing, FixedColumns, FixedRows)
COMPONENT(engine::SizeFitter, engine::LayoutPart, FitWidth, FitHeight)
COMPONENT(engine::LayoutElement, engine::LayoutPart, Minimum, Preferred, Flexible, Ignored)

namespace engine {

// Join keeps a plain pointer to this part, so each Join needs its Leave before the part goes away.
void LayoutPart::OnEnabled() { LayoutPass::Join(*this); }
void LayoutPart::OnDisabled() { LayoutPass::Leave(*this); }

void LayoutGroup::LayoutNow() {
    // Marking climbs to the topmost layout in an unbroken chain, and Settle works off whatever
    // else is marked too, so this can move more than this one layout.
    LayoutPass::Mark(Rectangle::Of(Node()));
    LayoutPass::Settle();
}

namespace {

// The room inside of a layout. Offsets run in reading order: from the left, and from the top down.
struct Room {
    // In the layout's local frame, where y grows upwards: Min is the bottom left corner.
    Rect Area;

    Room(const LayoutGroup& layout) {
        const Padding& padding = layout.Paddings;
        Rect own = Rectangle::Of(layout.Node()).Local();
        Area.Min = own.Min + Vector2(padding.Left, padding.Bottom);
        Area.Size = own.Size - Vector2(padding.Left + padding.Right, padding.Top + padding.Bottom);
    }
    void Place(Rectangle& child, int axis, float offset, float size) const {
        // On y the offset counts down from the top edge. With an area from 0 to 100, offset 10 and
        // size 30, low is 60 and the child's top edge lies at 90; a pivot of 0.5 puts its position
        // at 75.
        float low = axis == 0 ? Area.Min.x + offset : Area.Max().y - offset - size;
        Vector2 position = child.Node().LocalPosition();
        position[axis] = low + size * child.Pivot()[axis];
        child.Node().SetLocalPosition(position);
    }
    void Place(Rectangle& child, int axis, float offset, float size, float parentSize) const {
        Vector2 delta = child.SizeDelta();
        // The anchors already span a part of the parent, and the delta is what is added to that.
        // With anchors at 0 and 1, a parent of 200 and a wanted size of 150, it is -50. The
        // parent's whole size counts here, paddings included.
        delta[axis] = size - parentSize * (child.AnchorMax()[axis] - child.AnchorMin()[axis]);
        child.SetSizeDelta(delta);
        Place(child, axis, offset, size);
    }
};

// Which share of the free room lies before the children.
float Before(ChildAlignment alignment, int axis) {
    // Relies on the order of the enumerators, three to a row from the top. Right is 5: 5 % 3 = 2
    // gives 1.0 on x, and 5 / 3 = 1 gives 0.5 on y.
    int place = axis == 0 ? int(alignment) % 3 : int(alignment) / 3;
    return float(place) * 0.5f;
}

float PaddingOn(const Padding& padding, int axis) {
    return axis == 0 ? padding.Left + padding.Right : padding.Top + padding.Bottom;
}

}  // namespace

// ---- rows and columns ------------------------------------------------------------------------------------

LayoutPart::Settings LineLayout::Current() const {
    // A setting left out here could change without the layout being marked. The unused places at
    // the end of the array stay 0.
    return {Paddings.Left, Paddings.Right,        Paddings.Top,          Paddings.Bottom, float(Alignment),
            Spacing,       float(SizesChildrenX), float(SizesChildrenY), float(StretchX), float(StretchY)};
}

// Adds up the children along the line and takes the largest across it. In a row, widths of 50 and
// 70 with a spacing of 10 ask for 130 plus the paddings; without children only the paddings
// remain.
Vector2 LineLayout::PreferredSize() const {
    Vector2 size(0, 0);
    int count = 0;
    for (Rectangle* child : LayoutPass::Children(Node())) {
        ++count;
        for (int axis : {0, 1}) {
            bool sizes = axis == 0 ? SizesChildrenX : SizesChildrenY;
            float wanted = sizes ? LayoutPass::PreferredSize(*child, axis) : child->Size()[axis];
            size[axis] = axis == _along ? size[axis] + wanted : std::max(size[axis], wanted);
        }
    }
    if (count > 1) size[_along] += Spacing * float(count - 1);
    return size + Vector2(PaddingOn(Paddings, 0), PaddingOn(Paddings, 1));
}

void LineLayout::Arrange() {
    ArrangeAxis(0);  // widths first: the height of a text depends on its width
    ArrangeAxis(1);
}

// Across the line each child is fitted on its own; along it they share the room.
void LineLayout::ArrangeAxis(int axis) {
    std::vector<Rectangle*> children = LayoutPass::Children(Node());
    if (children.empty()) return;
    Room room(*this);
    const float parentSize = Rectangle::Of(Node()).Size()[axis];
    const bool sizes = axis == 0 ? SizesChildrenX : SizesChildrenY;
    const bool stretches = axis == 0 ? StretchX : StretchY;
    const float before = Before(Alignment, axis);
    auto flexibleOf = [&](const Rectangle& child) {
        // Stretching gives each child a weight of at least 1, while a larger weight of its own is
        // kept.
        return std::max(LayoutPass::FlexibleSize(child, axis), stretches ? 1.f : 0.f);
    };

    if (axis != _along) {
        float free = room.Area.Size[axis];
        for (Rectangle* child : children) {
            float size = child->Size()[axis];
            if (sizes) {
                size = flexibleOf(*child) > 0 ? free : std::min(LayoutPass::PreferredSize(*child, axis), free);
                // The minimum wins even over the free room. The offset is then negative unless the
                // alignment is at the start: 120 centred in 100 starts at -10.
                size = std::max(size, LayoutPass::MinimumSize(*child, axis));
            }
            float offset = (free - size) * before;
            if (sizes)
                room.Place(*child, axis, offset, size, parentSize);
            else
                room.Place(*child, axis, offset, size);
        }
        return;
    }

    float free = room.Area.Size[axis] - Spacing * float(children.size() - 1);
    float minimum = 0, preferred = 0, flexible = 0;
    for (Rectangle* child : children) {
        minimum += sizes ? LayoutPass::MinimumSize(*child, axis) : child->Size()[axis];
        preferred += sizes ? LayoutPass::PreferredSize(*child, axis) : child->Size()[axis];
        // Weights count only if this axis sizes or stretches its children; otherwise leftover room
        // goes to the alignment alone.
        flexible += sizes || stretches ? flexibleOf(*child) : 0;
    }
    float left = std::max(free - preferred, 0.f);
    // With too little room, all shrink alike between what they want and what they need.
    float granted =
        free < preferred && preferred > minimum ? std::clamp((free - minimum) / (preferred - minimum), 0.f, 1.f) : 1.f;
    // Flexible children use up the leftover room, so they start at 0. Otherwise the alignment
    // shifts the whole line: 60 used out of 100, aligned right, starts at 40.
    float offset = flexible > 0 && left > 0 ? 0 : (free - std::max(minimum, std::min(preferred, free))) * before;
    for (Rectangle* child : children) {
        // With 90 left over and weights of 1 and 2, the children get 30 and 60 more.
        float extra = flexible > 0 ? left * flexibleOf(*child) / flexible : 0;
        if (sizes) {
            float least = LayoutPass::MinimumSize(*child, axis);
            // With 150 free, a total minimum of 100 and a total preferred size of 200, granted is
            // 0.5, so a child between 20 and 80 gets 50.
            float size = least + (LayoutPass::PreferredSize(*child, axis) - least) * granted + extra;
            room.Place(*child, axis, offset, size, parentSize);
            offset += size + Spacing;
        } else {
            float size = child->Size()[axis];
            // The child keeps its size and only its slot grows; the alignment places it within the
            // slot.
            room.Place(*child, axis, offset + extra * before, size);
            offset += size + extra + Spacing;
        }
    }
}

// ---- grid --------------------------------------------------------------------------------------------------

LayoutPart::Settings GridLayout::Current() const {
    return {Paddings.Left, Paddings.Right, Paddings.Top, Paddings.Bottom,     float(Alignment), Spacing.x,
            Spacing.y,     Cell.x,         Cell.y,       float(FixedColumns), float(FixedRows)};
}

int GridLayout::Columns(int children) const {
    if (FixedColumns > 0) return FixedColumns;
    // Rounds up: 7 children in 3 rows need 3 columns. FixedColumns wins if both are set.
    if (FixedRows > 0) return std::max((children + FixedRows - 1) / FixedRows, 1);
    float width = Rectangle::Of(Node()).Width() - PaddingOn(Paddings, 0);
    // A hair more, so that cells which fit exactly are not lost to rounding.
    return std::max(int((width + Spacing.x + 0.01f) / std::max(Cell.x + Spacing.x, 0.01f)), 1);
}

Vector2 GridLayout::PreferredSize() const {
    int count = int(LayoutPass::Children(Node()).size());
    Vector2 padding(PaddingOn(Paddings, 0), PaddingOn(Paddings, 1));
    // Must come before the division below, as the columns would be 0.
    if (count == 0) return padding;
    int columns = std::min(Columns(count), count);
    int rows = (count + columns - 1) / columns;
    // Five children in 2 columns make 3 rows; with cells of 100 and a spacing of 10 that is 210 by
    // 320, plus the paddings.
    return Vector2(columns, rows) * (Cell + Spacing) - Spacing + padding;
}

void GridLayout::Arrange() {
    std::vector<Rectangle*> children = LayoutPass::Children(Node());
    if (children.empty()) return;
    Room room(*this);
    Vector2 parentSize = Rectangle::Of(Node()).Size();
    int columns = Columns(int(children.size()));
    Vector2 used = PreferredSize() - Vector2(PaddingOn(Paddings, 0), PaddingOn(Paddings, 1));
    for (size_t i = 0; i < children.size(); ++i) {
        Vector2 place(int(i) % columns, int(i) / columns);
        for (int axis : {0, 1}) {
            // The alignment moves the grid as a block, so an incomplete last row still begins at
            // the first column.
            float offset = (room.Area.Size[axis] - used[axis]) * Before(Alignment, axis);
            offset += place[axis] * (Cell[axis] + Spacing[axis]);
            room.Place(*children[i], axis, offset, Cell[axis], parentSize[axis]);
        }
    }
}

}  // namespace engine
