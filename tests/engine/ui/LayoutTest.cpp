/*
 * Tests how rows, columns and grids place and size their children, and how SizeFitter lets an
 * element grow with what it holds. A test hangs children below the fixture's parent and calls
 * Canvas::SettleLayouts, which does the work without a frame of the loop. It then changes a field,
 * a size or the order and settles again, to see that the change is picked up.
 */
#include "engine/ui/Layout.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/RichTextLabel.h"
#include "support/GameContent.h"

using namespace engine;

namespace {

class LayoutTest : public testing::Test {
protected:
    void TearDown() override { Loop::Clear(); }

    static Rectangle* Make(Vector2 size, SceneObject* parent = nullptr) {
        return SceneObject::Create("element", parent)->Add<Rectangle>([&](Rectangle& r) { r.SetSizeDelta(size); });
    }
    // Lower left corner in the parent's frame, and size.
    static Rect Place(const Rectangle* r) { return {r->Node().LocalPosition() + r->Local().Min, r->Size()}; }

    Rectangle* parent = Make({200, 100});  // its frame runs from (-100, -50) to (100, 50)
};

}  // namespace

TEST_F(LayoutTest, RowsKeepTheChildrensOwnSizes) {
    auto* row = parent->Node().Add<RowLayout>();
    // The row starts 10 from the left and 5 from the top, so first has its left at -100 + 10 = -90
    // and its bottom at 50 - 5 - 20 = 25. The hidden child takes neither room nor a gap, and last
    // begins at -90 + 30 + 4 = -56.
    row->Paddings = {.Left = 10, .Top = 5};
    row->Spacing = 4;
    row->Alignment = ChildAlignment::TopLeft;
    Rectangle* first = Make({30, 20}, &parent->Node());
    Rectangle* hidden = Make({30, 20}, &parent->Node());
    Rectangle* last = Make({50, 40}, &parent->Node());
    hidden->Node().SetActive(false);
    Canvas::SettleLayouts();
    EXPECT_EQ(Place(first), (Rect{{-90, 25}, {30, 20}}));
    EXPECT_EQ(Place(last), (Rect{{-56, 5}, {50, 40}}));

    // Fields may be written at any time, as may the order.
    row->Paddings.Left = 20;
    // Now last comes first, at -100 + 20 = -80, and first follows at -80 + 50 + 4 = -26.
    last->Node().MoveToFirst();
    Canvas::SettleLayouts();
    EXPECT_EQ(Place(last).Min.x, -80);
    EXPECT_EQ(Place(first).Min.x, -26);
}

TEST_F(LayoutTest, SizedChildrenShareTheRoom) {
    auto* row =
        parent->Node().Add<RowLayout>([](RowLayout& r) { r.SizesChildrenX = r.SizesChildrenY = r.StretchY = true; });
    auto make = [&](Vector2 minimum, Vector2 preferred, float flexible) {
        Rectangle* child = Make({1, 1}, &parent->Node());
        child->Node().Add<LayoutElement>(
            [&](LayoutElement& e) { e.Minimum = minimum, e.Preferred = preferred, e.Flexible.x = flexible; });
        return child;
    };
    // The preferred widths make 70 of 200. The other 130 are shared by the flexible parts 0, 1 and
    // 2, so one gets a third of it and two gets two thirds. StretchY gives them the full height of
    // 100.
    Rectangle* fixed = make({0, 0}, {50, 10}, 0);
    Rectangle* one = make({0, 0}, {10, 10}, 1);
    Rectangle* two = make({0, 0}, {10, 10}, 2);
    Canvas::SettleLayouts();
    EXPECT_EQ(fixed->Width(), 50);
    EXPECT_FLOAT_EQ(one->Width(), 10 + 130 / 3.f);
    EXPECT_FLOAT_EQ(two->Width(), 10 + 260 / 3.f);
    EXPECT_EQ(fixed->Height(), 100);

    // Too little room: all give way alike, down to what they need.
    fixed->Node().Get<LayoutElement>()->Minimum.x = 30;
    parent->SetSizeDelta({50, 100});
    Canvas::SettleLayouts();
    EXPECT_FLOAT_EQ(fixed->Width(), 40);
    EXPECT_FLOAT_EQ(one->Width(), 5);
    // What the row would like does not depend on the room it has: 50 + 10 + 10 wide, and as high
    // as its highest child.
    EXPECT_EQ(row->PreferredSize(), Vector2(70, 10));
}

TEST_F(LayoutTest, ListsGrowWithTheirRows) {
    // A list that fits itself around rows that fit themselves around what they hold.
    parent->SetPivot({0.5f, 1});
    parent->Node().Add<ColumnLayout>([](ColumnLayout& c) { c.Spacing = 2, c.SizesChildrenX = c.StretchX = true; });
    parent->Node().Add<SizeFitter>([](SizeFitter& f) { f.FitHeight = true; });
    std::vector<Rectangle*> inner;
    for (int i = 0; i < 3; ++i) {
        Rectangle* row = Make({0, 0}, &parent->Node());
        row->Node().Add<RowLayout>();
        row->Node().Add<SizeFitter>([](SizeFitter& f) { f.FitHeight = true; });
        inner.push_back(Make({20, 30}, &row->Node()));
    }
    Canvas::SettleLayouts();
    // Three rows of 30 and two gaps of 2 make 94. The list's height depends on rows that are
    // fitted in the same call, so one call has to settle the inner sizes before the outer.
    EXPECT_EQ(parent->Size(), Vector2(200, 94));
    EXPECT_EQ(inner[2]->Node().Parent()->Rectangle()->Size(), Vector2(200, 30));
    // The last row ends at -94, and what it holds is 30 high and fills it, so its middle is 15
    // above that.
    EXPECT_FLOAT_EQ(inner[2]->Node().Position().y, -94 + 15);

    inner[0]->SetSizeDelta({20, 50});
    Canvas::SettleLayouts();
    // 50 + 30 + 30 and two gaps. Without the second row it is 50 + 30 and one gap, 82.
    EXPECT_EQ(parent->Height(), 114);
    Destroy(inner[1]->Node().Parent());
    Canvas::SettleLayouts();
    EXPECT_EQ(parent->Height(), 82);
}

TEST_F(LayoutTest, TextsGetTheHeightThatTheirWidthNeeds) {
    UseGameContent();
    parent->Node().Add<ColumnLayout>([](ColumnLayout& c) { c.SizesChildrenX = c.SizesChildrenY = c.StretchX = true; });
    parent->Node().Add<SizeFitter>([](SizeFitter& f) { f.FitHeight = true; });
    RichTextLabel* label = Make({0, 0}, &parent->Node())->Node().Add<RichTextLabel>();
    label->SetText("One line");
    Canvas::SettleLayouts();
    const float line = parent->Height();
    EXPECT_GT(line, 20);
    label->SetText("This is more than one line can hold, and more than two");
    Canvas::SettleLayouts();
    // Leaves room for three to five lines, since where the breaks fall depends on the widths of
    // the letters.
    EXPECT_NEAR(parent->Height(), line * 4, line * 1.1f);
    EXPECT_EQ(label->Rectangle().Size(), Vector2(200, parent->Height()));
}

TEST_F(LayoutTest, GridsFillRowByRow) {
    auto* grid = parent->Node().Add<GridLayout>([](GridLayout& g) { g.Cell = {40, 20}, g.Spacing = {10, 5}; });
    std::vector<Rectangle*> cells;
    for (int i = 0; i < 5; ++i) cells.push_back(Make({1, 1}, &parent->Node()));
    Canvas::SettleLayouts();
    // The fourth cell begins at -100 + 3 * 50 = 50, and its bottom is at 50 - 20 = 30. The fifth
    // starts a second row, 25 lower.
    EXPECT_EQ(Place(cells[3]), (Rect{{50, 30}, {40, 20}}));  // four fit, though nothing is left for a fifth gap
    EXPECT_EQ(Place(cells[4]), (Rect{{-100, 5}, {40, 20}}));
    grid->FixedColumns = 2;
    // Places the children at once, without SettleLayouts. With two columns the fifth cell begins
    // the third row: 30 - 2 * 25 = -20.
    grid->LayoutNow();
    EXPECT_EQ(Place(cells[4]), (Rect{{-100, -20}, {40, 20}}));
}
