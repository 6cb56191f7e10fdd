/*
 * Tests how Rectangle derives place and size from anchors, pivot, anchored position and size
 * delta, and how it takes over changes made to its scene object. The fixture holds a parent of 200
 * x 100 around the origin and a child below it. Results are read directly after a write, with no
 * frame between, so they have to be up to date in the same call.
 */
#include "engine/ui/Rectangle.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"

using namespace engine;

namespace {
class RectangleTest : public testing::Test {
protected:
    void TearDown() override { Loop::Clear(); }
    static Rectangle* Make(SceneObject* parent = nullptr) {
        return SceneObject::Create("element", parent)->Add<Rectangle>();
    }
    // Declared before the child, which needs it when it is made.
    Rectangle* parent = [] {
        Rectangle* rectangle = Make();
        rectangle->SetSizeDelta({200, 100});
        return rectangle;
    }();
    Rectangle* child = Make(&parent->Node());
};

void ExpectPoint(Vector2 actual, Vector2 expected) {
    EXPECT_FLOAT_EQ(actual.x, expected.x);
    EXPECT_FLOAT_EQ(actual.y, expected.y);
}
}  // namespace

TEST_F(RectangleTest, FollowsItsParentsSizeInTheSameCall) {
    child->SetAnchorMin({0, 0});
    child->SetAnchorMax({1, 1});
    // With the anchors on opposite corners the size delta is added to the parent's size: 200 - 20
    // = 180. The grandchild hangs on the upper right corner of that, at (90, 50).
    child->SetSizeDelta({-20, 0});
    Rectangle* grandchild = Make(&child->Node());
    grandchild->SetAnchorMin({1, 1});
    grandchild->SetAnchorMax({1, 1});
    EXPECT_FLOAT_EQ(child->Width(), 180);
    ExpectPoint(grandchild->Node().Position(), {90, 50});

    parent->SetSizeDelta({300, 100});
    EXPECT_FLOAT_EQ(child->Width(), 280);
    ExpectPoint(grandchild->Node().Position(), {140, 50});

    child->SetAnchorMin({0.5f, 0.5f});
    child->SetAnchorMax({0.5f, 0.5f});
    // Where the anchors meet, the size delta is the whole size. A negative one is kept as it is
    // and not raised to 0.
    EXPECT_FLOAT_EQ(child->Width(), -20);
}

TEST_F(RectangleTest, KeepsItsNumbersWhenAnchorsMove) {
    child->SetAnchoredPosition({10, 5});
    child->SetAnchorMin({0, 0});
    child->SetAnchorMax({0, 0});
    ExpectPoint(child->AnchoredPosition(), {10, 5});
    // The anchors are now on the parent's lower left corner at (-100, -50), and (10, 5) is counted
    // from there. Moving the parent's pivot to that corner makes it the origin of the parent's
    // frame, so the local place becomes (10, 5).
    ExpectPoint(child->Node().LocalPosition(), {-90, -45});
    parent->SetPivot({0, 0});
    ExpectPoint(child->Node().LocalPosition(), {10, 5});
}

TEST_F(RectangleTest, TakesOverAPlaceWrittenToTheNode) {
    child->SetAnchorMin({1, 0.5f});
    child->SetAnchorMax({1, 0.5f});
    child->Node().SetPosition({0, 20});
    // The anchor is the middle of the right edge, at x = 100, so x = 0 is written as -100. The
    // parent then grows to 220, its edge moves to 110, and the child goes along to 10.
    ExpectPoint(child->AnchoredPosition(), {-100, 20});
    parent->SetSizeDelta({220, 100});
    ExpectPoint(child->Node().Position(), {10, 20});
}

TEST_F(RectangleTest, OffsetsMoveOneCorner) {
    child->SetPivot({0, 1});
    child->SetSize({40, 30});
    child->SetAnchoredPosition({0, 0});
    // The pivot is the upper left corner, so the rectangle runs from (0, -30) to (40, 0). Writing
    // one offset changes the size and leaves the opposite corner where it is.
    ExpectPoint(child->OffsetMin(), {0, -30});
    child->SetOffsetMin({-10, -50});
    ExpectPoint(child->OffsetMax(), {40, 0});
    ExpectPoint(child->Size(), {50, 50});
    child->SetOffsetMax({60, 10});
    ExpectPoint(child->OffsetMin(), {-10, -50});
    ExpectPoint(child->Size(), {70, 60});
}

TEST_F(RectangleTest, KeepsTheWorldPlaceOrTheNumbersBelowANewParent) {
    Rectangle* other = Make();
    other->SetSizeDelta({400, 400});
    other->Node().SetPosition({50, 0});
    for (Rectangle* moved : {child, Make(&parent->Node())}) {
        moved->SetAnchorMin({0, 0});
        moved->SetAnchorMax({0, 0});
        moved->SetAnchoredPosition({100, 50});  // the parent's middle
    }
    child->Node().SetParent(&other->Node());
    ExpectPoint(child->Node().Position(), {0, 0});
    // The other parent's lower left corner is at (50 - 200, -200) = (-150, -200), so the world's
    // origin is (150, 200) from it.
    ExpectPoint(child->AnchoredPosition(), {150, 200});

    // The first child has left, so the other one has moved up to index 0. KeepLocal keeps the
    // (100, 50), which from the new corner is (-50, -150) in the world.
    SceneObject* second = parent->Node().Child(0);
    second->SetParent(&other->Node(), Placement::KeepLocal);
    ExpectPoint(second->Rectangle()->AnchoredPosition(), {100, 50});
    ExpectPoint(second->Position(), {-50, -150});
}

TEST_F(RectangleTest, GivesCornersFromTheLowerLeftUpwards) {
    parent->Node().SetRotation(90);
    auto corners = parent->WorldCorners();
    // The order is counted in the rectangle's own frame. A quarter turn to the left takes (x, y)
    // to (-y, x), so the lower left corner (-100, -50) comes to (50, -100).
    EXPECT_TRUE(Same(corners[0], {50, -100}));
    EXPECT_TRUE(Same(corners[1], {-50, -100}));
    EXPECT_TRUE(Same(corners[2], {-50, 100}));
}
