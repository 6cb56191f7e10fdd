#pragma once
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "foundation/PoolManager.h"
#include "level/run/Level.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/rider/Lunsa.h"
#include "simulation/run/GameManager.h"
#include "support/GameContent.h"

// The game's own ball at the start of a run, in an empty place, with the values that it is played with.
class PlayedBall : public testing::Test {
protected:
    void SetUp() override {
        UseGameContent();
        Gravity = Physics::Gravity();
        SceneObject::Create("Pools")->Add<PoolManager>([](PoolManager& pools) {
            pools.ActiveRoot = SceneObject::Create("Active", &pools.Node());
            pools.InactiveRoot = SceneObject::Create("Inactive", &pools.Node());
            pools.InactiveRoot->SetActive(false);
        });
        Game = SceneObject::Create("Game")->Add<GameManager>([](GameManager& game) {
            game.BaseGameplayValues.SetAcceleration(900);
            game.BaseGameplayValues.SetMaxSpeed(450);
            game.BaseGameplayValues.SetLateralCompensation(0.75f);
            game.BaseGameplayValues.SetMaxLifetimeFactor(30);
        });
        Ball = Clone(Scenes::Template("vazi"))->Get<Vazi>();
        Run = SceneObject::Create("Level")->Add<Level>([&](Level& level) { level.Vazi = Ball; });
        Ball->Init(nullptr);
    }
    void TearDown() override {
        Physics::SetGravity(Gravity);
        Loop::Clear();
        SceneFile::Clear();
    }

    static void Wait(float seconds) { Loop::Frames(int(std::lround(seconds * 60))); }
    static void AddGround(Vector2 position, Vector2 size) {
        SceneObject* ground = SceneObject::Create("Ground");
        ground->SetPosition(position);
        ground->SetLayer(Layers::Find("Terrain"));
        ground->Add<BoxCollider>()->SetSize(size);
    }

    Vector2 Gravity;
    GameManager* Game = nullptr;
    Vazi* Ball = nullptr;
    Level* Run = nullptr;
};
