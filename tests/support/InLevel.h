/*
 * Plays a real level frame by frame for tests. Start sets the options, loads the scene and returns
 * once the run is in play. The test then feeds input with Press, lets time pass with Until and
 * looks at the ball, the screen or the result through the short accessors, which need a started
 * level. TearDown undoes the options, input, scene and time scale.
 */
#pragma once
#include <gtest/gtest.h>

#include "devtools/autopilot/LevelTrial.h"
#include "engine/core/Application.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/core/Worker.h"
#include "engine/render/Window.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "screens/UIController.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameModeManager.h"
#include "support/GameContent.h"

// A run of a real level with its screens, without menus or a backend, as the option --level starts it.
class InLevel : public testing::Test {
protected:
    static constexpr int Second = 60;  // frames

    // Until the countdown begins.
    static void Start(std::map<std::string, std::string> options = {}, int width = 1280, int height = 720) {
        UseGameContent();
        Worker::MakePredictable();
        if (Window::IsOpen()) Window::Open(Window::Kind::ForPictures);  // nobody looks
        Window::Resize(width, height);
        Random::Seed(1);
        // emplace keeps a seed that the test has passed itself.
        options.emplace("seed", "1");
        Application::SetOptions(std::move(options));
        Scenes::Load("level");
        // At least one frame passes before LevelManager is asked, as its instance is used without
        // a check for null.
        do Loop::Frames(1);
        while (!LevelManager::Instance()->InPlay);
        Loop::Frames(1);
    }
    void TearDown() override {
        Application::SetOptions({});
        Input::Clear();
        Loop::Clear();
        SceneFile::Clear();
        Time::SetScale(1);
    }

    static Vazi& Ball() { return *Level::Instance()->Vazi; }
    static UIInGame& Hud() { return *UIController::Instance()->InGameMenu; }
    static GameResult& Result() { return *GameModeManager::CurrentResult(); }
    static void Press(std::string_view device, std::string_view button) {
        for (const char* way : {"down", "up"}) {
            Input::Feed(fmt::format("{} {} {}", device, way, button));
            // Down and up get a frame each, so that the game sees the button held before it is
            // released.
            Loop::Frames(1);
        }
    }
    // How many seconds it took; the limit when it has not happened.
    static float Until(const std::function<bool()>& condition, int mostSeconds = 30) {
        int frames = 0;
        // The condition is asked before each frame: one that holds at once gives 0, one that holds
        // after 90 frames gives 1.5. By default it stops after 1800.
        for (; frames < mostSeconds * Second && !condition(); ++frames) Loop::Frames(1);
        EXPECT_TRUE(condition());
        return float(frames) / Second;
    }
};
