/*
 * Tests the game's real content in two ways: everything in it must resolve, and loading and
 * leaving the level again and again must not pile anything up. Both tests clear the scene files
 * afterwards, so that the next one does not inherit them.
 */
#include "engine/core/ContentCheck.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TaskRunner.h"
#include "engine/core/Time.h"
#include "engine/core/Worker.h"
#include "engine/physics/world/PhysicsWorld.h"
#include "support/GameContent.h"

using namespace engine;

TEST(Content, HasNothingThatCannotBeResolved) {
    UseGameContent();
    SceneFile::Clear();
    for (const ContentProblem& problem : ContentCheck::Run()) ADD_FAILURE() << problem.ToText();
    SceneFile::Clear();
}

TEST(Content, FiftyRunsThatStopAtOnceLeaveNothingBehind) {
    UseGameContent();
    Worker::MakePredictable();
    Clock::Replace(std::make_shared<ManualClock>());  // else a busy machine builds less in a frame
    auto countsAfterARun = [](int frames) {
        // The same seed for each run, so that only the number of frames differs between them.
        Random::Seed(1);
        Scenes::Load("level");
        Loop::Frames(frames);
        Scenes::Load("contacts");
        Loop::Frames(2);
        AssetCounts assets = CountAssets();
        return std::tuple(SceneObjectAccess::LivingObjects(), SceneObjectAccess::LivingComponents(),
                          TaskRunner::Count(), PhysicsWorld::Get().Library().GetBodyCount(), assets.Meshes,
                          assets.Materials, assets.Textures);
    };
    // The first run is the measure for the rest. Its 60 frames are more than any later run has,
    // and those go from 1 to 50; the first that differs stops the test and names its frames.
    auto first = countsAfterARun(60);  // with the templates and pictures, which stay
    for (int frames = 1; frames <= 50; ++frames) ASSERT_EQ(countsAfterARun(frames), first) << frames;
    Loop::Clear();
    SceneFile::Clear();
}
