/*
 * Checks the small helpers for scene objects, rectangles, lists, texts and curves by their results
 * on plain values. Most cases sit on an edge: touching borders, zero length, equal items, an index
 * just past the end. The tests with scene objects build them in the running scene, which is
 * emptied after each test.
 */
#include "foundation/EngineExtensions.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "foundation/Helper.h"
#include "foundation/TextHelper.h"

namespace {
class EngineExtensionsTest : public testing::Test {
protected:
    // Objects belong to the scene and not to the test, so they would otherwise still be there for
    // the next one.
    void TearDown() override { Loop::Clear(); }
};
using Numbers = std::vector<int>;
}  // namespace

TEST_F(EngineExtensionsTest, ChangesChosenPartsOnly) {
    SceneObject* object = SceneObject::Create("object");
    object->SetLocalPosition(Vector3(1, 2, 3));
    // Each chosen part takes the same number: (1, 2, 3) becomes (5, 2, 5). W below names no part
    // of a position, so that call changes nothing.
    SetLocalPosition(*object, 5, Axes::XZ);
    EXPECT_TRUE(object->LocalPosition() == Vector2(5, 2) && object->LocalDepth() == 5);
    SetPosition(*object, 9, Axes::W);
    EXPECT_EQ(object->Position(), Vector2(5, 2));
    SetEulerAngles(*object, Vector3(10, 20, 30), Axes::XY);
    EXPECT_TRUE(object->Tilt() == Vector2(10, 20) && object->Rotation() == 0);
    EXPECT_EQ(SetValues(Color{1, 1, 1, 1}, 0.5f, Channels::A), (Color{1, 1, 1, 0.5f}));
    EXPECT_EQ(Set(Vector2(1, 2), Vector2(3, 4), Axes2D::All), Vector2(3, 4));
    EXPECT_EQ(Set(Vector2(1, 2), 3, Axes2D::Y), Vector2(1, 3));
    EXPECT_TRUE(Contains(Axes2D::All, Axes2D::X) && !Contains(Axes2D::Y, Axes2D::X));
}

TEST_F(EngineExtensionsTest, ComparesRectangles) {
    Rect unit{{0, 0}, {1, 1}}, next{{1, 0}, {1, 1}};
    // Rectangles that share an edge intersect, and a point on the corner is inside, but a
    // rectangle on the other's border is not contained: unit does not contain itself.
    EXPECT_TRUE(Intersects(unit, next) && !Intersects(unit, {{1.1f, 0}, {1, 1}}));
    EXPECT_FALSE(Contains(unit, unit));
    EXPECT_TRUE(Contains(unit, Vector2(1, 1)) && Contains(Rect{{-1, -1}, {3, 3}}, unit));
    EXPECT_EQ(Merge(unit, next), (Rect{{0, 0}, {2, 1}}));
    // A rectangle is a corner and a size. Inflating by -2 moves the corner from 0 to 2, and the
    // width 2 - 4 stops at 0 instead of turning negative.
    EXPECT_EQ(Inflate({{0, 0}, {2, 2}}, {-2, 0}), (Rect{{2, 0}, {0, 2}}));
    EXPECT_EQ(Restrict(unit, Vector3(3, -1, 7)), Vector3(1, 0, 7));
    EXPECT_EQ(ClampMagnitude(Vector2(3, 4), 0, 1), Vector2(0.6f, 0.8f));
    // Zero has no direction to stretch along, so it stays zero in spite of the minimum length 1.
    EXPECT_EQ(ClampMagnitude(Vector2(0, 0), 1, 2), Vector2(0, 0));
    EXPECT_TRUE(Same(Rotate({1, 0}, Pi / 2), {0, 1}));
}

TEST_F(EngineExtensionsTest, FindsAndPlacesChildren) {
    SceneObject* parent = SceneObject::Create("parent");
    SceneObject* a = Utils::CreateChildSceneObject(parent, "a");
    SceneObject* inner = Utils::CreateChildSceneObject(a, "b");
    SceneObject* b = Utils::CreateChildSceneObject(parent, "b");
    EXPECT_EQ(GetChildrenRecursive(*parent), (std::vector{a, inner, b}));
    EXPECT_EQ(FindChild(*parent, "b"), b);
    // The search goes down into a before it reaches a's sibling, so inner comes first; FindChild
    // above looks at direct children only.
    EXPECT_EQ(FindChildRecursive(*parent, "b"), inner);
    EXPECT_EQ(FindChildRecursive(*parent, [&](SceneObject* o) { return o->Parent() == a; }), inner);
    EXPECT_EQ(FindChildrenRecursive(*parent, "b"), (std::vector{inner, b}));
    EXPECT_EQ(FindChild(*parent, "c"), nullptr);

    struct Case {
        TextAlignment Alignment;
        float First, Second;
    };
    for (auto [alignment, first, second] : {Case{TextAlignment::Left, 0, 10},
                                            {TextAlignment::Center, -5, 5},
                                            {TextAlignment::Right, -30, -20},
                                            {TextAlignment::Top, -30, -20}}) {
        // Left begins at the given place and goes on in steps of 10; Center moves the pair back by
        // half of its single gap. Top places them as Right does, and y stays 1 throughout.
        SpreadLocalPosition({a, b}, {0, 1, 0}, 10, alignment);
        EXPECT_EQ(a->LocalPosition(), Vector2(first, 1));
        EXPECT_EQ(b->LocalPosition(), Vector2(second, 1));
    }
}

TEST_F(EngineExtensionsTest, HandlesLists) {
    Numbers numbers{1, 3, 3, 5};
    // The new 3 goes behind its equals, to index 3 of {1, 3, 3, 3, 5}.
    EXPECT_EQ(AddSorted(numbers, 3), 3);
    EXPECT_TRUE(Contains(numbers, 5) && !Contains(numbers, 4) && Contains(numbers, [](int n) { return n > 4; }));
    EXPECT_EQ(Find(numbers, [](int n) { return n > 9; }), 0);
    auto large = FindAll(numbers, [](int n) { return n > 2; });
    numbers.push_back(4);
    // FindAll is walked only now, so it also sees the 4 added after the call.
    EXPECT_EQ(large | Query::ToList(), (Numbers{3, 3, 3, 5, 4}));
    numbers.pop_back();
    std::string order;
    For(numbers, [&](int index, int number) { order += std::to_string(index) + ":" + std::to_string(number) + " "; });
    EXPECT_EQ(order, "4:5 3:3 2:3 1:3 0:1 ");
    // For walks from the last item to the first, so the callback may remove the current one
    // without shifting those still to come.
    For(numbers, [&](int number) {
        if (number != 3) std::erase(numbers, number);
    });
    EXPECT_EQ(numbers, (Numbers{3, 3, 3}));

    // Every order comes up, and the shared source is left alone.
    std::map<Numbers, int> orders;
    Random::Seed(3);
    // What the shared source gives first after seed 3. Had Shuffle drawn from it, the number after
    // the 600 shuffles would be another.
    int undisturbed = Random::Range(0, 1'000'000);
    Random::Seed(3);
    for (int i = 0; i < 600; ++i) {
        Numbers three{1, 2, 3};
        Shuffle(three);
        ++orders[three];
    }
    EXPECT_EQ(Random::Range(0, 1'000'000), undisturbed);
    EXPECT_EQ(orders.size(), 6);
    for (auto& [order, count] : orders) EXPECT_GT(count, 50);
}

TEST_F(EngineExtensionsTest, EditsTexts) {
    EXPECT_EQ(ToLowerFirstCharacter("ABC"), "aBC");
    EXPECT_EQ(ToLowerFirstCharacter("Élan"), "élan");
    EXPECT_EQ(ToLowerFirstCharacter(""), "");
    EXPECT_EQ(LineCount(""), 1);
    EXPECT_EQ(LineCount("a\nb\n"), 3);
    EXPECT_EQ(Replace("abc", 1, 'x'), "axc");
    EXPECT_THROW(Replace("abc", 3, 'x'), std::out_of_range);
    EXPECT_EQ(ToEnum<Axes>("XYZ"), Axes::XYZ);
    EXPECT_THROW(ToEnum<Axes>("Q"), std::invalid_argument);
    // 0.5 * 255 = 127.5 is cut to 127, which is 7F; -1 is held at 0, and the alpha of 0.2 is not
    // written.
    EXPECT_EQ(TextHelper::ColorizeText({1, 0.5f, -1, 0.2f}, "go"), "<color=#FF7F00>go</color>");
    Curve rising;
    rising.Keys = {{1, 0, 0, 2}, {3, 4, 2, 0}};
    // The keys span the times 1 to 3 and the reversed curve keeps that span, so t shows what stood
    // at 1 + 3 - t.
    for (float t : {1.f, 1.7f, 3.f}) EXPECT_NEAR(Reversed(rising).Evaluate(t), rising.Evaluate(4 - t), 1e-5);
}
