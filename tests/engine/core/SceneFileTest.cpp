/*
 * Writes small content files into a temporary folder, loads them as a scene or template and checks
 * the objects that result. Nodes can take over styles and templates, lay their own values over
 * them and name other objects, which the loader turns into references. The files that a scene uses
 * must be written before Load, which writes the scene itself. One test runs the content check
 * instead and compares its whole list of problems.
 */
#include "engine/core/SceneFile.h"

#include <fstream>

#include <gmock/gmock.h>

#include "engine/core/Binding.h"
#include "engine/core/ContentCheck.h"
#include "engine/core/Loop.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "support/TemporaryFolder.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct Engine {
    float Power = 1;
    int Gears = 4;
};

class Truck : public Component {
public:
    std::string Title;
    Engine Motor;
    std::vector<int> Loads{1, 2};
    Color Paint;
    Vector2 Size{1, 1};
    Rect Door;
    Ref<SceneObject> Cabin;
    Ref<Truck> Leader, Trailer;
    Binding OnArrive;
    int Pulled = 0;
    Ref<Truck> PulledBy;

    void Pull(int times) { Pulled += times; }
    void Couple(Truck* other) { PulledBy = other; }
    void OnWake() override { IsAwake = true; }
    bool IsAwake = false;
};

// Marks Title as a name of the kind "truck", so the content check compares it with the names
// registered under that word.
void TruckName(FieldMarks& marks) { marks.Names = "truck"; }

class SceneFileTest : public testing::Test {
protected:
    void TearDown() override {
        Loop::Clear();
        SceneFile::Clear();
        Resources::SetRoots({});
    }
    // Creates missing folders and then sets the roots again, so that resources are looked up with
    // the new file in place.
    void Write(const std::string& path, const std::string& text) {
        auto file = std::filesystem::path(_folder.Path) / path;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
        Resources::SetRoots({_folder.Path});
    }
    // Returns the first root, so a scene for this function should have the object of interest at
    // its top.
    SceneObject* Load(const std::string& scene) {
        Write("scenes/test.json", scene);
        Scenes::Load("test");
        Loop::Frames(1);
        return Scenes::Active()->Roots().front();
    }

private:
    TemporaryFolder _folder;
};

}  // namespace

RECORD(Engine, void, Power, Gears)
COMPONENT(Truck, Component, (Title, TruckName), Motor, Loads, Paint, Size, Door, Cabin, (Leader, OptionalReference),
          (Trailer, OptionalReference), OnArrive, Pull, Couple)

TEST_F(SceneFileTest, LaysValuesOverWhatANodeTakesOver) {
    Write("styles/colors.json", R"({"ink": "#000000"})");
    // Three layers meet: this style, the template that takes it over, and the node in the scene.
    // Later layers win, value by value.
    Write("styles/heavy.json", R"({"Heavy": {"depth": 5, "Truck": {"Motor": {"Power": 3}, "Loads": [7, 8, 9]}}})");
    Write("templates/truck.json", R"({
        "Truck": {"from": "heavy", "Truck": {"Motor": {"Gears": 6}, "Paint": ["@ink", 0.5]},
                  "children": {"Cabin": {"position": [1, 2]}, "Lamp": {}, "Wheel": {}}}})");
    SceneObject* truck = Load(R"({
        "Red": {"from": "truck", "scale": 2, "Truck": {"Loads": [1], "Size": 3, "Door": [1, 2, 3, 4], "Enabled": false},
                "children": {"Lamp": null, "Cabin": {"depth": 4}, "Flag": {"active": false}}}})");

    Truck* values = truck->Get<Truck>();
    EXPECT_EQ(truck->Name(), "Red");
    EXPECT_EQ(truck->LocalDepth(), 5);
    EXPECT_EQ(truck->LocalScale(), Vector3(2, 2, 2));
    // Records are merged field by field: Power comes from the style and Gears from the template.
    EXPECT_EQ(values->Motor.Power, 3);
    EXPECT_EQ(values->Motor.Gears, 6);
    // Lists are replaced as a whole: the style's [7, 8, 9] and the default {1, 2} leave no trace.
    EXPECT_EQ(values->Loads, std::vector<int>{1});
    EXPECT_EQ(values->Paint, Black.WithAlpha(0.5f));
    // A single number fills both coordinates.
    EXPECT_EQ(values->Size, Vector2(3, 3));
    EXPECT_EQ(values->Door, (Rect{{1, 2}, {3, 4}}));
    EXPECT_FALSE(values->IsEnabled());
    // A disabled component still wakes.
    EXPECT_TRUE(values->IsAwake);

    std::vector<std::string> children;
    for (SceneObject* child : truck->Children()) children.push_back(child->Name());
    // null removed the Lamp that the template brought, and the new Flag stands after the children
    // taken over.
    EXPECT_THAT(children, ElementsAre("Cabin", "Wheel", "Flag"));
    EXPECT_EQ(truck->Child(0)->LocalPosition(), Vector2(1, 2));
    EXPECT_EQ(truck->Child(0)->LocalDepth(), 4);
    // No layer gives Cabin a value, so it takes the child that has the field's name.
    EXPECT_EQ(values->Cabin, truck->Child(0));
}

TEST_F(SceneFileTest, APathReachesIntoWhatIsTakenOver) {
    Write("styles/cabin.json",
          R"({"Cabin": {"children": {"Door": {"children": {"Lock": {}, "Handle": {"depth": 1}}}}}})");
    // A key with a slash reaches a deeper node without repeating those between: Lock is removed,
    // and Handle keeps its depth and gains a position. The reference ".." names the parent.
    SceneObject* cabin = Load(R"({"Cabin": {"from": "cabin", "children": {
        "Door/Lock": null, "Door/Handle": {"position": [1, 2], "Truck": {"Cabin": ".."}}}}})");
    ASSERT_EQ(cabin->ChildCount(), 1);
    SceneObject* door = cabin->Child(0);
    ASSERT_EQ(door->ChildCount(), 1);
    EXPECT_EQ(door->Child(0)->LocalPosition(), Vector2(1, 2));
    EXPECT_EQ(door->Child(0)->LocalDepth(), 1);
    EXPECT_EQ(door->Child(0)->Get<Truck>()->Cabin, door);
}

TEST_F(SceneFileTest, FindsTheNearestObjectOfAName) {
    Write("templates/trailer.json", R"({"Trailer": {"Truck": {}, "children": {"Cabin": {}}}})");
    SceneObject* road = Load(R"({
        "Road": {"children": {
            "First": {"Truck": {"Leader": "Boss", "Trailer": "template:trailer"}, "children": {"Cabin": {}, "Boss": {}}},
            "Second": {"Truck": {"Leader": "First", "Cabin": "First/Cabin"}},
            "Boss": {"Truck": {"Cabin": null}}}}})");
    Truck* first = road->Child(0)->Get<Truck>();
    Truck* second = road->Child(1)->Get<Truck>();
    EXPECT_EQ(first->Leader, road->Child(2)->Get<Truck>());  // the nearer Boss is no truck
    EXPECT_EQ(second->Leader, first);
    EXPECT_EQ(second->Cabin, first->Cabin);
    ASSERT_TRUE(first->Trailer);
    EXPECT_TRUE(first->Trailer->Node().IsTemplate());
    // A reference to a template gives the template itself, which does not wake.
    EXPECT_FALSE(first->Trailer->IsAwake);
}

TEST_F(SceneFileTest, ACloneCallsItsOwnRow) {
    Write("templates/row.json", R"({"Row": {"Truck": {"Cabin": "."}, "children": {"Button": {"Truck": {
        "Cabin": ".", "OnArrive": [{"call": "Row.Pull", "with": 2}, {"call": "Row.Couple", "with": "Row"},
                                   {"call": "Pull", "with": "event"}, {"call": "Row.SetActive", "with": false}]}}}}})");
    SceneObject* original = Scenes::Template("row");
    // The calls name Row and the button's own Truck; in the clone they must lead to the clone's
    // objects.
    SceneObject* row = Clone(original);
    // "with": "event" passes on the 5 given to Run, whereas the call to Row.Pull keeps its fixed
    // 2.
    row->Child(0)->Get<Truck>()->OnArrive.Run(5);
    EXPECT_EQ(row->Get<Truck>()->Pulled, 2);
    EXPECT_EQ(row->Get<Truck>()->PulledBy, row->Get<Truck>());
    EXPECT_EQ(row->Child(0)->Get<Truck>()->Pulled, 5);
    EXPECT_FALSE(row->IsActive());
    EXPECT_EQ(original->Get<Truck>()->Pulled, 0);
}

TEST_F(SceneFileTest, TheCheckListsAllThatCannotBeResolved) {
    // Known is the one valid name of this kind, so the title Unknown below is reported.
    ContentCheck::Register("truck", [](const std::string& key) { return key == "Known"; });
    Write("styles/colors.json", "{}");
    // One node has many faults, to show that the check goes on after the first: both wrong entries
    // of Loads are listed.
    Write("templates/broken.json", R"({"Broken": {"colour": 1, "Lorry": {}, "Truck": {
        "Title": "Unknown", "Weight": 1, "Size": "big", "Loads": [1, "x", "y"], "Paint": "@ink", "Leader": "Nobody",
        "OnArrive": ["Truck.Fly", {"call": "Pull", "with": "far"}, "Pull"]}, "children": {"Copy": {"from": "nothing"}}}})");
    Write("templates/circle.json", R"({"Circle": {"from": "circle"}, "Second": {"Bus": {}}})");
    // What a style names may exist where it is taken over, so Outside and Close are not reported.
    // A missing template is, because it does not depend on the place.
    Write("styles/unused.json",
          R"({"Part": {"Truck": {"Leader": "Outside", "OnArrive": "Close", "Trailer": "template:none"}}})");
    Write("curves/unused.json", "[[1, 0], [0, 1]]");
    Write("scenes/comma.json", "{\"Road\": {},\n}");
    std::vector<std::string> found;
    for (const ContentProblem& problem : ContentCheck::Run())
        found.push_back(problem.File + "|" + problem.Node + "|" + problem.Text);
    // The problems come sorted by file, node and text and not in the order of the JSON, with
    // capitals before small letters.
    EXPECT_THAT(
        found, ElementsAre("curves/unused.json||the times of a curve ascend",
                           "scenes/comma.json||scenes/comma.json:2: a comma may not stand before '}'",
                           "styles/unused.json|Part|Truck.Trailer: no Truck template:none",
                           "templates/broken.json|Broken|Truck.Cabin: names nothing, and no object below has its name",
                           "templates/broken.json|Broken|Truck.Leader: no Truck Nobody",
                           "templates/broken.json|Broken|Truck.Loads: expected an integer of 32 bits, found \"x\"",
                           "templates/broken.json|Broken|Truck.Loads: expected an integer of 32 bits, found \"y\"",
                           "templates/broken.json|Broken|Truck.OnArrive: Pull needs a value: \"with\"",
                           "templates/broken.json|Broken|Truck.OnArrive: expected an integer of 32 bits, found \"far\"",
                           "templates/broken.json|Broken|Truck.OnArrive: nothing to call for Truck.Fly",
                           "templates/broken.json|Broken|Truck.Paint: no color @ink",
                           "templates/broken.json|Broken|Truck.Size: expected a vector, found \"big\"",
                           "templates/broken.json|Broken|Truck.Title: no truck Unknown",
                           "templates/broken.json|Broken|Truck.Weight: no such value",
                           "templates/broken.json|Broken|colour: an object has no such property",
                           "templates/broken.json|Broken|no component Lorry",
                           "templates/broken.json|Broken/Copy|no template or style nothing",
                           "templates/circle.json|Circle|circle takes over itself",
                           "templates/circle.json|Second|no component Bus"));
}

TEST_F(SceneFileTest, EverythingBelowACanvasHasARectangle) {
    // Neither Pointer nor Tip asks for a rectangle; they get one from the Canvas above, at
    // whatever depth.
    SceneObject* canvas = Load(R"({"Hud": {"Canvas": {}, "children": {"Pointer": {"children": {"Tip": {}}}}}})");
    EXPECT_TRUE(canvas->Find("Pointer")->Rectangle());
    EXPECT_TRUE(canvas->Find("Pointer/Tip")->Rectangle());
}
