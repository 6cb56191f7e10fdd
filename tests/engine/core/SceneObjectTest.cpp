/*
 * Builds small trees of scene objects, runs frames by hand and compares what the hooks wrote to
 * the shared list Heard with the expected order. Speaker writes a line for each hook, Seeker
 * searches from its wake hook, and Meddler runs functions that a test hands it, so the tree
 * changes in the middle of a pass. The fixture empties Heard before each test and clears the loop
 * after it. Components added to active objects wake at once, so tests that care only for later
 * hooks empty Heard again.
 */
#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "engine/core/Scene.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
std::vector<std::string> Heard;

class Speaker : public Component {
public:
    bool BearsAnother = false;  // in its next frame

    void OnWake() override { Say("wake"); }
    void OnEnabled() override { Say("enabled"); }
    void OnDisabled() override { Say("disabled"); }
    void OnStart() override { Say("start"); }
    void OnFrame() override {
        Say("frame");
        // The flag is taken back before the newborn is made, so one request gives one newborn and
        // not another in each frame.
        if (std::exchange(BearsAnother, false)) SceneObject::Create("newborn")->Add<Speaker>();
    }
    void OnLateFrame() override { Say("late"); }
    void OnDestroyed() override { Say("destroyed"); }

private:
    void Say(const char* what) { Heard.push_back(Node().Name() + " " + what); }
};

// Looks for somebody who wakes after it.
class Seeker : public Component {
public:
    void OnWake() override { Found = Scenes::FindFirst<Speaker>(); }
    Ref<Speaker> Found;
};

// Does things to the tree from inside its hooks.
class Meddler : public Component {
public:
    // Each may stay empty, and calling an empty std::function throws, so every hook asks first.
    // Functions that capture locals of a test by reference must not be called after its body has
    // returned, and TearDown runs later than that.
    std::function<void()> Wakes, Runs, Stops, Ends;
    void OnWake() override {
        if (Wakes) Wakes();
    }
    void OnFrame() override {
        if (Runs) Runs();
    }
    void OnDisabled() override {
        if (Stops) Stops();
    }
    void OnDestroyed() override {
        if (Ends) Ends();
    }
};

class SceneObjectTest : public testing::Test {
protected:
    void SetUp() override { Heard.clear(); }
    void TearDown() override { Loop::Clear(); }
};
}  // namespace

COMPONENT(Speaker, Component)
COMPONENT(Seeker, Component)
COMPONENT(Meddler, Component)

TEST_F(SceneObjectTest, TellsTheHooksInOrder) {
    SceneObject* original = SceneObject::Create("a");
    // Nothing wakes in an inactive tree, so it can be put together in any order without a line in
    // Heard.
    original->SetActive(false);
    original->Add<Speaker>();
    SceneObject::Create("c", SceneObject::Create("b", original))->Add<Speaker>();
    // b gets its Speaker after c, yet b is expected before c: the order comes from the tree, not
    // from the order of adding.
    original->Child(0)->Add<Speaker>();
    SceneObject* copy = Clone(original);
    EXPECT_THAT(Heard, IsEmpty());

    copy->SetActive(true);
    Loop::Frames(1);
    // The reference turns false as soon as Destroy returns, though only the parent was named.
    Ref<SceneObject> child = copy->Child(0);
    Destroy(copy);
    EXPECT_FALSE(child);
    // Each hook reaches the whole tree, parents first, before the next hook begins. Every line
    // comes from the copy, which has the same names, since the first tree stays inactive.
    EXPECT_THAT(Heard,
                ElementsAre("a wake", "b wake", "c wake", "a enabled", "b enabled", "c enabled", "a start", "b start",
                            "c start", "a frame", "b frame", "c frame", "a late", "b late", "c late", "a disabled",
                            "b disabled", "c disabled", "a destroyed", "b destroyed", "c destroyed"));
}

TEST_F(SceneObjectTest, WhoIsMadeDuringAPassJoinsTheNext) {
    SceneObject::Create("mother")->Add<Speaker>()->BearsAnother = true;
    Heard.clear();
    Loop::Frames(1);
    // The newborn wakes inside the frame hook of its mother and starts in the same frame. It
    // misses the frame pass that is already under way, but takes part in the late one.
    EXPECT_THAT(Heard, ElementsAre("mother start", "mother frame", "newborn wake", "newborn enabled", "newborn start",
                                   "mother late", "newborn late"));
    Heard.clear();
    Loop::Frames(1);
    EXPECT_THAT(Heard, ElementsAre("mother frame", "newborn frame", "mother late", "newborn late"));
}

// As the objects of a pool do: they wake, and are switched off before they have started.
TEST_F(SceneObjectTest, WhoComesBackDuringAPassStartsBeforeItsFirstFrame) {
    Meddler* spawner = SceneObject::Create("spawner")->Add<Meddler>();
    SceneObject* pooled = &SceneObject::Create("pooled")->Add<Speaker>()->Node();
    pooled->SetActive(false);
    // Runs in both frames. In the second the object is active already, so no further "enabled" is
    // heard.
    spawner->Runs = [&] { pooled->SetActive(true); };
    Heard.clear();
    Loop::Frames(2);
    // No second wake, as that came before the list was emptied. The start was still owed and comes
    // ahead of the first late frame; the first frame hook follows a frame later.
    EXPECT_THAT(Heard, ElementsAre("pooled enabled", "pooled start", "pooled late", "pooled frame", "pooled late"));
}

TEST_F(SceneObjectTest, SwitchedOffComponentsRestAndComeBackInTheirPlace) {
    Speaker* first = SceneObject::Create("first")->Add<Speaker>();
    SceneObject::Create("second")->Add<Speaker>();
    first->SetEnabled(false);
    Loop::Frames(2);
    first->SetEnabled(true);
    // Asking twice must not enter the component twice, or its hooks would be heard double.
    first->SetEnabled(true);
    Heard.clear();
    Loop::Frames(1);
    // The start that it missed while switched off comes now, and it runs ahead of second again.
    EXPECT_THAT(Heard, ElementsAre("first start", "first frame", "second frame", "first late", "second late"));
}

TEST_F(SceneObjectTest, HooksMaySwitchAndDestroyTheirOwnTree) {
    SceneObject* parent = SceneObject::Create("parent");
    parent->SetActive(false);
    SceneObject* off = SceneObject::Create("off", parent);
    SceneObject* gone = SceneObject::Create("gone", parent);
    off->Add<Speaker>();
    gone->Add<Speaker>();
    Meddler* meddler = parent->Add<Meddler>();
    // The parent wakes before its children, so both are out of the way before their turn and never
    // say a word, not even when the tree is destroyed.
    meddler->Wakes = [&] { off->SetActive(false), Destroy(gone); };
    // Runs while the parent is being destroyed. The new child still gets its full set of hooks,
    // from wake to destroyed.
    meddler->Stops = [&] { SceneObject::Create("late", parent)->Add<Speaker>(); };
    // The parent is already going here: destroying or switching it once more must neither begin a
    // second round nor wake anything.
    meddler->Ends = [&] { Destroy(parent), parent->SetActive(false), parent->SetActive(true); };
    parent->SetActive(true);
    EXPECT_THAT(Heard, IsEmpty());

    Destroy(parent);
    EXPECT_THAT(Heard, ElementsAre("late wake", "late enabled", "late disabled", "late destroyed"));
}

TEST_F(SceneObjectTest, ALoadedSceneCanBeSearchedBeforeAllHaveWoken) {
    SceneObject* root = SceneObject::Create("root");
    root->SetActive(false);
    Seeker* seeker = SceneObject::Create("seeker", root)->Add<Seeker>();
    Speaker* speaker = SceneObject::Create("speaker", root)->Add<Speaker>();
    // An object that is not active is not found.
    EXPECT_FALSE(Scenes::FindFirst<Speaker>());
    root->SetActive(true);
    // The seeker comes first in the tree and searches before the speaker has had its wake hook.
    EXPECT_EQ(seeker->Found, speaker);
}

TEST_F(SceneObjectTest, ADestroyedObjectIsStillFoundInAListOfReferences) {
    SceneObject* gone = SceneObject::Create("gone");
    SceneObject* stays = SceneObject::Create("stays");
    std::vector<Ref<SceneObject>> all{gone, stays};
    Destroy(gone);
    EXPECT_FALSE(all[0]);
    // The dead reference reads as false but still equals the old pointer, so exactly this entry is
    // removed.
    std::erase(all, gone);
    EXPECT_THAT(all, ElementsAre(Ref<SceneObject>(stays)));
}

TEST_F(SceneObjectTest, KeepsItsWorldPoseBelowANewParent) {
    SceneObject* parent = SceneObject::Create("parent");
    parent->SetPosition({10, 0});
    parent->SetRotation(90);
    parent->SetLocalScale(2);
    SceneObject* child = SceneObject::Create("child");
    child->SetPosition({10, 4});
    child->SetParent(parent);
    // From the parent the child lies at (0, 4). Turned back by 90 degrees that is (4, 0), and
    // divided by the scale of 2 it is (2, 0).
    EXPECT_TRUE(Same(child->LocalPosition(), {2, 0}));
    // The child had no rotation of its own, so 0 - 90 = -90, given as 270.
    EXPECT_FLOAT_EQ(child->LocalRotation(), 270);
    EXPECT_TRUE(Same(child->Position(), {10, 4}));
}
