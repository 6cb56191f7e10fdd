/*
 * Checks that a group keeps one of its toggles selected and tells its listeners about each change.
 * The fixture puts two toggles below a group with A as the default and runs a frame, in which the
 * first selection is made. Tests then flip toggles as a user would, and compare the active marks
 * with the names heard.
 */
#include "presentation/widgets/UIToggleGroup.h"

#include <gmock/gmock.h>

#include "engine/core/Loop.h"

using testing::ElementsAre;

class UIToggleGroupTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject* parent = SceneObject::Create("group");
        A = Make(parent, "A");
        B = Make(parent, "B");
        // The default and the listener are set in the callback given to Add, before the first
        // frame, so the selection of A is the first thing heard.
        Group = parent->Add<UIToggleGroup>([this](UIToggleGroup& group) {
            group.DefaultToggle = A;
            group.OnToggleChange.AddForever([this](UIToggle* t) { Heard.push_back(t ? t->Node().Name() : "none"); });
        });
        Loop::Frames(1);
    }
    void TearDown() override { Loop::Clear(); }

    // Below each toggle lies a mark that is active while it is selected.
    static UIToggle* Make(SceneObject* parent, const char* name) {
        SceneObject* object = SceneObject::Create(name, parent);
        object->Add<engine::Toggle>();
        return object->Add<UIToggle>([&](UIToggle& toggle) {
            UIToggle::TogglableElement& element = toggle.TogglableElements.emplace_back();
            element.ObjectToShow = SceneObject::Create("mark", object);
            element.Image = object->Add<Image>();
            element.OffColor = Black;
        });
    }
    // Flips the inner toggle and not the group's selection, so the group has to react to it, or to
    // undo it.
    static void Tap(UIToggle* toggle) { toggle->Toggle()->SetChecked(!toggle->Toggle()->IsChecked()); }
    // Gives the names of the toggles whose marks are active, so two selected at once would show as
    // \"AB\".
    std::string Marked() const {
        std::string marked;
        for (UIToggle* toggle : {A, B})
            if (toggle->Node().Find("mark")->IsActive()) marked += toggle->Node().Name();
        return marked;
    }

    UIToggle *A = nullptr, *B = nullptr;
    UIToggleGroup* Group = nullptr;
    std::vector<std::string> Heard;
};

TEST_F(UIToggleGroupTest, SelectsOneAndTellsOnce) {
    EXPECT_EQ(Group->Selected(), A);
    EXPECT_EQ(Marked(), "A");
    Tap(B);
    EXPECT_EQ(Marked(), "B");
    EXPECT_FALSE(A->Toggle()->IsChecked());
    A->SetActiveToggle();
    EXPECT_EQ(Marked(), "A");
    // Switching to B also unchecks A, yet that is told as one change.
    EXPECT_THAT(Heard, ElementsAre("A", "B", "A"));
}

TEST_F(UIToggleGroupTest, GivesUpItsSelectionOnlyWhenItMay) {
    // Tapping the selected toggle unchecks it. While the group may not be empty, it checks A
    // again, and the listener hears nothing of it.
    Tap(A);
    EXPECT_EQ(Marked(), "A");
    EXPECT_TRUE(A->Toggle()->IsChecked());
    Group->CanSelectNone = true;
    Tap(A);
    EXPECT_EQ(Marked(), "");
    EXPECT_THAT(Heard, ElementsAre("A", "none"));
}

TEST_F(UIToggleGroupTest, OpensOnItsDefault) {
    Group->AlwaysOpenOnDefault = true;
    Tap(B);
    EXPECT_EQ(A->Get<Image>()->GetColor(), Black);
    // Opening is the group's object being switched on again: the selection returns from B to A,
    // colours included.
    Group->Node().SetActive(false);
    Group->Node().SetActive(true);
    EXPECT_EQ(Marked(), "A");
    EXPECT_EQ(A->Get<Image>()->GetColor(), White);
}

TEST_F(UIToggleGroupTest, ReplacesASelectedToggleThatLeaves) {
    // Removing the selected toggle moves the selection to one that remains. With none left it
    // becomes null, even though CanSelectNone was not set.
    Group->RemoveToggle(A);
    EXPECT_EQ(Marked(), "B");
    Group->RemoveToggle(B);
    EXPECT_EQ(Marked(), "");
    EXPECT_EQ(Group->Selected(), nullptr);
}
