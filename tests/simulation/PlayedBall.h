/*
 * Sets up and takes down a small running game around one ball, for the test fixtures that build on
 * it. SetUp makes the pools, the game manager and the ball before the level that points to the
 * ball, and starts the ball last. The tests then move time on with Wait or WaitUntil, 60 frames to
 * the second, and add ground, an event or a mode where they need one. Gravity and time scale are
 * global, so TearDown puts both back before it clears the scene and the loop.
 */
#pragma once
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "foundation/PoolManager.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "screens/UIController.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/run/GameManager.h"
#include "simulation/run/GameModeManager.h"
#include "support/GameContent.h"

// The game's own ball at the start of a run, in an empty place, with the values that it is played with.
class PlayedBall : public testing::Test {
protected:
    void SetUp() override {
        UseGameContent();
        // Read before a test can change it, so that TearDown has the true value to restore.
        Gravity = Physics::Gravity();
        SceneObject::Create("Pools")->Add<PoolManager>([](PoolManager& pools) {
            pools.ActiveRoot = SceneObject::Create("Active", &pools.Node());
            pools.InactiveRoot = SceneObject::Create("Inactive", &pools.Node());
            // Whatever is parked under this root is inactive with it.
            pools.InactiveRoot->SetActive(false);
        });
        Game = SceneObject::Create("Game")->Add<GameManager>();
        // The numbers that the tests count with, however the game is tuned.
        Game->BaseGameplayValues = {};
        Game->BaseGameplayValues.Take(std::array{900.f, 450.f, 0.75f, 30.f});
        Game->SetCurrentGameplayValues(Game->BaseGameplayValues.Values);
        Ball = Clone(Scenes::Template("vazi"))->Get<Vazi>();
        Ball->LifetimeDepletionRate = 1;
        Ball->Lifetime->RefillWaitTime = 0.5f;
        Run = SceneObject::Create("Level")->Add<Level>([&](Level& level) { level.Vazi = Ball; });
        Run->LevelData = std::make_shared<LevelData>();
        // Needs the gameplay values and the level from above. Tests call it again to start a new
        // run.
        Ball->Init(nullptr);
    }
    void TearDown() override {
        Physics::SetGravity(Gravity);
        Time::SetScale(1);
        SceneFile::Clear();
        Loop::Clear();
    }

    // Rounded rather than cut off, since a product such as 1 / 60.f * 60 may fall just short of a
    // whole frame. Less than half a frame waits for nothing.
    static void Wait(float seconds) { Loop::Frames(int(std::lround(seconds * 60))); }
    // The position is the middle of the box: at y -60 with a height of 40 the surface lies at -40.
    static void AddGround(Vector2 position, Vector2 size) {
        SceneObject* ground = SceneObject::Create("Ground");
        ground->SetPosition(position);
        ground->SetLayer(Layers::Find("Terrain"));
        ground->Add<BoxCollider>()->SetSize(size);
    }
    template <class T>
    static T* Add() {
        return SceneObject::Create("Object")->Add<T>();
    }
    static LevelManager* PlayEvent(std::vector<Data::Event::Mutators> mutators) {
        auto* levels = Add<LevelManager>();
        levels->PlayMode = LevelManager::PlayModes::Event;
        levels->CurrentEventData = std::make_shared<Data::Event::EventData>();
        levels->CurrentEventData->Mutators = std::move(mutators);
        return levels;
    }
    static UIController* AddWindows() {
        auto* windows = Add<UIController>();
        windows->PauseMenu = Add<UIWindow>();
        windows->GameOverMenu = Add<UIWindow>();
        return windows;
    }
    BaseMode* ChooseMode(const LevelData& level = {}) const {
        // A second manager is never added: a later call in the same test takes the present one and
        // gives it the templates again.
        GameModeManager* modes = GameModeManager::Instance() ? GameModeManager::Instance() : Add<GameModeManager>();
        modes->NoneModeTemplate = Scenes::Template("modes/None")->Get<NoneMode>();
        modes->DistanceModeTemplate = Scenes::Template("modes/Distance")->Get<DistanceMode>();
        modes->RaceModeTemplate = Scenes::Template("modes/Race")->Get<RaceMode>();
        Run->LevelData = std::make_shared<LevelData>(level);
        modes->ChooseMode(level);
        return modes->CurrentMode();
    }
    // Seconds until it holds, or the longest wait.
    template <class F>
    static float WaitUntil(F holds, float longest) {
        // The condition is tested before each frame, so one that already holds gives 0 and runs no
        // frame. A result of about the longest wait means that it may never have held.
        int frames = 0;
        for (; !holds() && float(frames) < longest * 60; ++frames) Loop::Frames(1);
        return float(frames) / 60;
    }

    Vector2 Gravity;
    GameManager* Game = nullptr;
    Vazi* Ball = nullptr;
    Level* Run = nullptr;
};
