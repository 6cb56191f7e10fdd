#include "engine/core/ContentCheck.h"

#include <gtest/gtest.h>

#include "engine/core/SceneFile.h"
#include "support/GameContent.h"

using namespace engine;

TEST(Content, HasNothingThatCannotBeResolved) {
    UseGameContent();
    SceneFile::Clear();
    for (const ContentProblem& problem : ContentCheck::Run())
        ADD_FAILURE() << problem.File << ": " << problem.Node << ": " << problem.Text;
    SceneFile::Clear();
}
