/*
 * Drives the inspector through its rows, fields and buttons and checks what reaches the scene.
 * CheatsProbe is a component made for this, with members that differ in type, order and access.
 * InspectorTest works on a small canvas: InspectProbe selects an object with a probe, Enter edits
 * a row, and Shown reads the list back after some frames. The later fixtures open the inspector in
 * a real run, or destroy parts of the run, and compare the error count of the log before and
 * after.
 */
#include "devtools/inspector/HierarchyNavigatorController.h"

#include "devtools/autopilot/Autopilot.h"
#include "devtools/inspector/rows/ComponentHierarchyItem.h"
#include "devtools/inspector/rows/LogHierarchyItem.h"
#include "engine/data/Preferences.h"
#include "level/run/LevelPatternGenerator.h"
#include "support/CanvasScreen.h"
#include "support/InLevel.h"

struct InspectedPurse {
    int Coins = 3;
};
RECORD(InspectedPurse, void, Coins)

class CheatsProbe : public Component {
public:
    int Lives = 1;
    // This and Weight have more decimals than a field may show, so an edit that writes back
    // rounded text can be noticed.
    Vector2 Place{1.234f, 2.56f};
    float Weight = 0.125f;
    float Late = 0;
    bool Early = false;
    std::shared_ptr<InspectedPurse> Purse = std::make_shared<InspectedPurse>();
    // Keeps the value Lives had when the notice came, which tells whether the notice runs before
    // or after the write.
    std::vector<int> LivesAtNotice;

    void LivesValueChanged(int) { LivesAtNotice.push_back(Lives); }
    void Win() { Lives = 99; }

private:
    REFLECTS(CheatsProbe);
    int _secret = 0;
};
// The numbers give the order of the rows: Last has 5, Purse 6, _secret 7 and Win now 9. The false
// makes Last read-only.
COMPONENT(CheatsProbe, Component, Lives, Place, Weight, (Late, InspectorMember("Last", 5, false)), Early,
          (Purse, ShowNested, InspectorMember("", 6)), (_secret, InspectorMember("", 7)), LivesValueChanged,
          (Win, InspectorButton("Win now", 9, 255, 255, 255)))

namespace {
using testing::ElementsAre;

HierarchyNavigatorController& OpenInspector() {
    auto& inspector = *Clone(Scenes::Template("devtools/tools"))->Get<HierarchyNavigatorController>();
    inspector.SetVisible(true);
    return inspector;
}

class InspectorTest : public CanvasScreen {
protected:
    InspectorTest() {
        // Both settings are removed, so that the tests start from the defaults and not from what
        // an earlier test has left.
        Preferences::Remove(HierarchyNavigatorController::PREFERENCE_SHOW_PRIVATE);
        Preferences::Remove(HierarchyNavigatorController::PREFERENCE_SHOW_PROPERTIES);
        // Collapsing the row of the component stores False under this same name.
        Preferences::SetText("CheatsProbe", "True");
    }
    // Rows change only as frames pass, hence the steps before reading. Hidden rows stay children
    // of the list, so they are filtered out by their active state.
    static std::vector<std::string> Shown(const SceneObject& list) {
        Step(2);
        std::vector<std::string> names;
        for (const SceneObject* row : list.Children())
            if (row->IsActiveSelf()) names.push_back(row->Name());
        return names;
    }
    CheatsProbe& InspectProbe(std::string name = "My Cheats") {
        SceneObject* object = SceneObject::Create(std::move(name));
        auto* probe = object->Add<CheatsProbe>();
        inspector.InspectSceneObject(object);
        Step(3);
        return *probe;
    }
    // The row must exist, since the result of Find is dereferenced.
    SceneObject& Row(std::string_view name) const { return *inspector.InspectorContentParent->Find(name); }
    // In the row's first field; without a text, somebody only looks into it.
    void Enter(std::string_view member, std::optional<std::string> text) const {
        // Leaving the field is what hands the text over. For a vector the first field is x.
        InputField& field = *Row(member).GetInChildren<InputField>();
        field.Focus();
        if (text) field.SetText(*text);
        field.Unfocus();
        Step();
    }

    // Initialised before the body of the constructor runs, but after the canvas of the base class
    // is there.
    HierarchyNavigatorController& inspector = OpenInspector();
};

TEST_F(InspectorTest, TheTreeFollowsTheSceneAndLeavesTheInspectorOut) {
    SceneObject* branch = Element("Branch");
    Element("Leaf", branch);
    Element("Second");
    SceneObject::Create("Last");
    const SceneObject& tree = *inspector.HierarchyContentParent;
    EXPECT_THAT(Shown(tree), ElementsAre("Camera", "Canvas", "Last"));

    // The row for Branch comes into being only when its parent is open, so a step has to pass
    // before it can be asked for.
    inspector.GetItemAssociatedToSceneObject(Root)->ToggleExpand();
    Step();
    inspector.GetItemAssociatedToSceneObject(branch)->ToggleExpand();
    EXPECT_THAT(Shown(tree), ElementsAre("Camera", "Canvas", "Branch", "Leaf", "Second", "Last"));
    inspector.GetItemAssociatedToSceneObject(Root)->ToggleExpand();
    EXPECT_THAT(Shown(tree), ElementsAre("Camera", "Canvas", "Last"));
}

TEST_F(InspectorTest, MembersStandInOrderAndFollowTheSettings) {
    InspectProbe();
    const SceneObject& rows = *inspector.InspectorContentParent;
    EXPECT_THAT(Shown(rows),
                ElementsAre("CheatsProbe", "Coins", "Early", "Lives", "Place", "Weight", "Last", "Purse", "Win now"));
    // The label leaves out the leading Cheats of the class name.
    EXPECT_EQ(Row("CheatsProbe").Get<AbstractHierarchyItem>()->LabelText->Text(), "Probe");
    EXPECT_FALSE(Row("Last").GetInChildren<InputField>()->Interactable);

    inspector.ToggleShowPrivate->SetChecked(true);
    inspector.ToggleShowProperties->SetChecked(true);
    EXPECT_THAT(Shown(rows), testing::IsSupersetOf({"_secret", "IsEnabled"}));
    EXPECT_FALSE(Row("_secret").GetInChildren<InputField>()->Interactable);

    Row("CheatsProbe").Get<ComponentHierarchyItem>()->ToggleExpand();
    EXPECT_THAT(Shown(rows), ElementsAre("CheatsProbe"));
    EXPECT_EQ(Preferences::Text("CheatsProbe"), "False");
}

TEST_F(InspectorTest, EditsReachTheComponentAfterTheirNotice) {
    CheatsProbe& probe = InspectProbe();
    // Text that is no whole number leaves the 7 in place, while an empty field counts as 0.
    for (auto [typed, lives] : {std::pair{"7", 7}, {"abc", 7}, {"2.5", 7}, {"", 0}}) {
        Enter("Lives", typed);
        EXPECT_EQ(probe.Lives, lives) << typed;
    }
    // Two entries for four edits: the notice came before 7 was written over 1 and before 0 was
    // written over 7. The refused texts gave none.
    EXPECT_THAT(probe.LivesAtNotice, ElementsAre(1, 7));

    // Looking into a field without typing must not round the value to what is displayed.
    Enter("Place", std::nullopt);
    EXPECT_EQ(probe.Place, Vector2(1.234f, 2.56f));
    // Only x is typed, yet y is written along with it from its own field, which turns 2.56 into
    // 2.6.
    Enter("Place", "3");
    EXPECT_EQ(probe.Place, Vector2(3, 2.6f));
    Enter("Weight", std::nullopt);
    EXPECT_EQ(probe.Weight, 0.125f);
    hand.Tap(*Row("Early").Find("ToggleButton"));
    EXPECT_TRUE(probe.Early);
    hand.Tap(Row("Win now"));
    EXPECT_EQ(probe.Lives, 99);

    // An edit while the purse is null must do no harm. The next one has to reach the new purse, so
    // the row may not hold on to the old one.
    probe.Purse = nullptr;
    Enter("Coins", "4");
    probe.Purse = std::make_shared<InspectedPurse>();
    Enter("Coins", "5");
    EXPECT_EQ(probe.Purse->Coins, 5);
}

TEST_F(InspectorTest, DeletingWhatIsBeingEditedEmptiesTheList) {
    SceneObject& object = InspectProbe("Thing").Node();
    Enter("localPosition", "40");
    EXPECT_EQ(object.Position().x, 40);

    // The field keeps the focus while its object is deleted, so the edit has no target left when
    // it ends.
    Row("Place").GetInChildren<InputField>()->Focus();
    int errors = Log::ErrorCount();
    inspector.GetItemAssociatedToSceneObject(&object)->Delete();
    Step();
    EXPECT_EQ(inspector.InspectorContentParent->ChildCount(), 0);
    EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(InspectorTest, AManagerIsNotDeleted) {
    Ref<SceneObject> object = &InspectProbe("Thing").Node();
    // The manager sits on a child, so the check has to look below the object that is to be
    // deleted.
    SceneObject::Create("Below", object)->Add<ThemeManager>();
    inspector.GetItemAssociatedToSceneObject(object)->Delete();
    EXPECT_TRUE(object);
}

TEST_F(InspectorTest, ATallScreenShowsOnePanelAtATime) {
    // Higher than wide, which leaves room for one panel; inspecting an object brings its own panel
    // to the front.
    Window::Resize(720, 1280);
    InspectProbe();
    EXPECT_FALSE(inspector.RectHierarchy->Node().IsActive());
    inspector.ButtonBackToHierarchy->Get<Button>()->Click();
    Step();
    EXPECT_TRUE(inspector.RectHierarchy->Node().IsActive());
    EXPECT_FALSE(inspector.RectInspector->Node().IsActive());
}

TEST_F(InspectorTest, TheLogKeepsTheNewestHundredAndATapShowsOne) {
    auto rows = [&] { return Step(2), inspector.LogWindow->GetAllInChildren<LogHierarchyItem>(); };
    // Of the messages 0 to 129 the last hundred remain, 30 to 129. The one logged below pushes out
    // 30, so the oldest row is 31.
    for (int i = 0; i < 130; ++i) inspector.HandleLog(std::to_string(i), "", LogType::Information);
    inspector.ClearLogMessages();
    inspector.SetLogWindowVisible(true);
    ASSERT_EQ(rows().size(), 100u);
    Log::Info("newest");
    ASSERT_EQ(rows().size(), 100u);
    EXPECT_EQ(rows().back()->LabelOutput->Text(), "newest");

    const SceneObject& oldest = rows().front()->Node();
    // A press that moves 200 before its release is a drag and must not open the details.
    hand.Press(0, oldest);
    hand.Move(0, {200, 0});
    hand.Release(0);
    EXPECT_FALSE(inspector.LogDetails->IsActive());
    hand.Tap(oldest);
    EXPECT_EQ(inspector.LabelLogOutput->Text(), "31");
}

class InspectorInRunTest : public InLevel {};

TEST_F(InspectorInRunTest, EveryKindOfComponentCanBeRead) {
    Start({{"level", "Kettle Hills"}});
    Loop::Frames(4 * Second);
    HierarchyNavigatorController& inspector = OpenInspector();
    Loop::Frames(1);
    // Opening the inspector halts the game, so the objects gathered below do not play on while
    // they are read.
    EXPECT_EQ(Time::Scale(), 0);
    // One object for each class is enough: emplace keeps the first and ignores later ones. The
    // inspector's own objects are left out.
    std::map<const ClassInfo*, Ref<SceneObject>> examples;
    for (Component* component : Scenes::FindAll<Component>(Inactive::Include))
        if (!component->Node().IsBelow(&inspector.Node())) examples.emplace(&component->Class(), &component->Node());
    int errors = Log::ErrorCount();
    for (const auto& [type, object] : examples) {
        inspector.InspectSceneObject(object);
        Loop::Frames(2);
    }
    EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(InspectorInRunTest, ARunGoesOnWithoutItsCamera) {
    Start({{"level", "Kettle Hills"}});
    Autopilot::Engage(*Pilot::Find("good"));
    Loop::Frames(6 * Second);  // orbs are on their way to the bar
    int errors = Log::ErrorCount();
    Camera::Main()->Node().SetActive(false);
    Loop::Frames(Second);
    EXPECT_EQ(Log::ErrorCount(), errors);
}

class InspectorDeletesTest : public InLevel, public testing::WithParamInterface<size_t> {};

TEST_P(InspectorDeletesTest, ARunOutlivesTheLossOfAPattern) {
    Start({{"level", "Kettle Hills"}});
    Loop::Frames(4 * Second);
    int errors = Log::ErrorCount();
    // A Ref turns false when its object is destroyed, so the loop below can skip the lost pattern.
    // Plain pointers would dangle.
    std::vector<Ref<Pattern>> patterns;
    for (Pattern* pattern : Scenes::FindAll<Pattern>()) patterns.push_back(pattern);
    Destroy(&patterns.at(GetParam())->Node());
    Loop::Frames(Second);

    // Makes each remaining pattern current in turn, so the generator has to build on around the
    // gap.
    for (Pattern* pattern : patterns) {
        if (pattern) Scenes::FindFirst<LevelPatternGenerator>()->SetCurrentPattern(pattern);
        Loop::Frames(2 * Second);
    }
    EXPECT_EQ(Log::ErrorCount(), errors);
}
INSTANTIATE_TEST_SUITE_P(BelowOrAheadOfTheBall, InspectorDeletesTest, testing::Values(0, 1, 2));
}  // namespace
