/*
 * Points the engine's global state at a temporary player and loads the course before each test,
 * then clears that state afterwards.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "engine/render/Window.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

// The trial course, about to be loaded for a new player.
class OnCourse : public testing::Test {
protected:
    static constexpr int Second = 60;  // frames

    void SetUp() override {
        engine::Files::SetDataFolder(_player.Path);
        UseGameContent();
        if (engine::Window::IsOpen()) engine::Window::Open(engine::Window::Kind::ForPictures);  // nobody looks
        engine::Window::Resize(1280, 720);
        // Seeded before the load, so that random draws made while loading repeat as well.
        engine::Random::Seed(1);
        engine::Scenes::Load("course");
    }
    void TearDown() override {
        engine::Input::Clear();
        engine::SceneFile::Clear();
        engine::Loop::Clear();
        engine::Time::SetScale(1);
        engine::Files::SetDataFolder(_usualFolder);
    }

private:
    TemporaryFolder _player;
    // Read while the fixture is constructed, before SetUp changes the folder, so TearDown can
    // restore it.
    std::string _usualFolder = engine::Files::DataFolder();
};
