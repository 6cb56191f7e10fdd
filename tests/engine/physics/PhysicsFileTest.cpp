/*
 * Writes a template and a material into a temporary folder, loads them through the resource roots
 * and compares the members of cloned objects with what the files say. A second test asks the
 * game's own layer table for names and for pairs that meet. Roots and scene files are shared by
 * the whole program, so the fixture resets them after each test.
 */
#include <fstream>

#include "engine/core/ContentCheck.h"
#include "engine/core/Log.h"
#include "engine/core/SceneFile.h"
#include "engine/data/Resources.h"
#include "engine/physics/Effectors.h"
#include "engine/physics/PhysicsScene.h"
#include "support/TemporaryFolder.h"

using namespace engine;

namespace {
class PhysicsFileTest : public PhysicsTest {
protected:
    // Runs before _folder is destroyed, so the roots stop pointing at the folder while it still
    // exists.
    ~PhysicsFileTest() override {
        Loop::Clear();
        SceneFile::Clear();
        Resources::SetRoots({});
    }
    TemporaryFolder _folder;
};
}  // namespace

TEST_F(PhysicsFileTest, FilesAndClonesSetEveryMember) {
    std::filesystem::create_directories(_folder.Path + "/templates");
    std::filesystem::create_directories(_folder.Path + "/physics");
    std::ofstream(_folder.Path + "/physics/ice.json") << R"({"Friction": 0.05, "Bounciness": 0.3})";
    std::ofstream(_folder.Path + "/templates/swing.json") << R"({
        "Swing": {
            "layer": "Magnet",
            "Rigidbody": {"Type": "Kinematic"},
            "AreaEffector": {"Force": 5, "Direction": 90},
            "BuoyancyEffector": {"Density": 2, "SurfaceLevel": 10},
            "children": {
                "Seat": {
                    "position": [0, -50],
                    "Rigidbody": {"GravityScale": 0.5, "AutoMass": true, "Drag": 0.1, "Continuous": true, "CanSleep": false,
                                  "Smooth": true, "RotationFrozen": true, "Material": "ice"},
                    "PolygonCollider": {"Points": [[0, 0], [0, 10], [20, 10], [20, 0]], "Density": 0.1},
                    "CircleCollider": {"Radius": 7, "Offset": [1, 2], "Trigger": true},
                    "BoxCollider": {"Size": [30, 4]},
                    "HingeJoint": {"ConnectedBody": "Swing", "Anchor": [0, 50], "LowerLimit": -30, "UpperLimit": 30},
                    "SpringJoint": {"ConnectedBody": "Swing", "Frequency": 4, "Damping": 0.3, "Distance": 50}
                }
            }
        }
    })";
    // Looked up before the roots change to a folder that holds no layer table, then compared with
    // the clone's layer below.
    int magnet = Layers::Find("Magnet");  // the game's own layers stay
    Resources::SetRoots({_folder.Path});
    for (const ContentProblem& problem : ContentCheck::Run())
        ADD_FAILURE() << problem.File << " " << problem.Node << " " << problem.Text;

    // The first clone must tie its joints to its own swing instead of the template's. The seat is
    // then cloned once more by itself, and its joints must keep pointing to the swing, which lies
    // outside the copied part.
    SceneObject* swing = Clone(Scenes::Template("swing"));
    EXPECT_EQ(swing->Layer(), magnet);
    SceneObject* seat = Clone(swing->Child(0), swing);
    Rigidbody& body = *seat->Get<Rigidbody>();
    EXPECT_EQ(body.GravityScale(), 0.5f);
    EXPECT_TRUE(body.IsAutoMass() && body.IsContinuous() && body.IsSmooth() && body.IsRotationFrozen() &&
                !body.CanSleep());
    // The polygon covers 20 by 10 at density 0.1, which gives 20, and the box 30 by 4 at density
    // 1, which gives 120. The circle is a trigger and adds nothing.
    EXPECT_NEAR(body.Mass(), 0.1 * 200 + 120, 0.01);
    EXPECT_EQ(body.Material()->Friction(), 0.05f);
    EXPECT_EQ(seat->Get<CircleCollider>()->Radius(), 7);
    EXPECT_TRUE(seat->Get<CircleCollider>()->IsTrigger());
    HingeJoint& hinge = *seat->Get<HingeJoint>();
    EXPECT_EQ(hinge.ConnectedBody(), swing->Get<Rigidbody>());
    EXPECT_EQ(hinge.LowerLimit(), -30);
    // The file has no switch for either: giving limits turns them on, and leaving out the
    // connected anchor keeps it automatic.
    EXPECT_TRUE(hinge.HasLimits() && hinge.IsAutoAnchor());
    Steps(60);
    // The hinge's anchor, 50 above the seat, falls on the swing's origin, so the seat should hang
    // where it was placed.
    EXPECT_NEAR(seat->Position().y, -50, 1);
}

TEST_F(PhysicsFileTest, TheGameHasTheLayersThatItsCodeNames) {
    // Errors logged earlier in the same run must not count, so the test compares with the number
    // at its start.
    int errors = Log::ErrorCount();
    for (const char* name : {"Vazi", "SoftCollider", "VaziGhostPowerup", "SoftColliderGhostPowerup", "VaziGhostReplay",
                             "SoftColliderGhostReplay", "LunsaRagdoll", "LunsaRagdollGhostReplay", "SweatNova"})
        EXPECT_GE(Layers::Find(name), 0) << name;
    EXPECT_EQ(Log::ErrorCount(), errors);
    int ball = Layers::Find("Vazi"), ghost = Layers::Find("VaziGhostPowerup");
    // The same two layers must stop the ball and let the ghost through.
    for (int barrier : {15, 26}) EXPECT_TRUE(Layers::Meet(ball, barrier) && !Layers::Meet(ghost, barrier));
}
