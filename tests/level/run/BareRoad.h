/*
 * Sets up the game's scene for the run tests, fills the pattern database by hand and steers road
 * and ball directly. After SetUp a test adds patterns, changes Data and calls Start. It then goes
 * on either with MoveOn, which just tells the road that the ball is in the next pattern, or with
 * Fly, which lets physics carry the ball over the exits. Start hands over a clone of Data, so a
 * change to Data takes effect with the next Start.
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "level/patterns/PatternConnection.h"
#include "level/patterns/PatternDatabase.h"
#include "level/run/Level.h"
#include "level/run/LevelManager.h"
#include "level/run/LevelPatternGenerator.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"
#include "support/GameContent.h"

// The game's own run, without gravity, on patterns that have nothing but an entry and an exit. Their ids are
// their names.
class BareRoad : public testing::Test {
protected:
    using Difficulty = PatternData::PatternDifficulty;

    void SetUp() override {
        UseGameContent();
        // Gravity is global, so the old value is kept and given back in TearDown.
        _gravity = Physics::Gravity();
        Physics::SetGravity({0, 0});
        SceneObject::Create("Game")->Add<GameManager>();
        Clone(Scenes::Template("run/pattern_database"));
        Clone(Scenes::Template("run/gameplay"));
        Road = Level::Instance()->PatternGenerator;
        Ball = Level::Instance()->Vazi;
        Countdown().CanShowCountdown = false;

        Data->Theme = ThemeManager::ThemeType::Vape;
        Data->PatternsSeed = 7;
        Data->StartingPatterns = {"start"};
        Data->EndPattern = "end";
        // The first number is the distance from which an entry holds, so Easy can be drawn from
        // the very beginning.
        Data->PatternSpawnChance = {{int(Difficulty::Easy), {{0, 10, 10, 0}}}};
        // Without weights "start" and "end" are not drawn as regular patterns and appear only
        // where Data names them.
        AddPattern("start", 1500).ThemeWeights.clear();
        AddPattern("end", 1000).ThemeWeights.clear();
    }
    void TearDown() override {
        Physics::SetGravity(_gravity);
        Loop::Clear();
        SceneFile::Clear();
    }

    // The record is held by a shared pointer, so the returned reference stays good when more
    // objects are added, and callers can set further fields through it.
    static PatternObjectData& Place(PatternData& pattern, const std::string& templateId, int x, float angle = 0) {
        PatternObjectData& record = *pattern.Objects.emplace_back(std::make_shared<PatternObjectData>(templateId));
        record.X = x;
        record.Angle = angle;
        return record;
    }
    // The entry lies at 0 and the exit at length, both at 90 degrees unless a test bends the
    // entry. Each theme gets the same weight of 10.
    static PatternData& AddPattern(const std::string& id, int length, float entryAngle = 90) {
        auto& patterns = PatternDatabase::Instance()->CurrentVersion->PatternData;
        PatternData& pattern = *patterns.emplace_back(std::make_shared<PatternData>());
        pattern.Id = pattern.Name = id;
        pattern.Length = float(length);
        pattern.ThemeWeights.assign(pattern.ThemeWeights.size(), 10);
        Place(pattern, "Other_ConnectionEntry", 0, entryAngle);
        Place(pattern, "Other_ConnectionExit", length, 90);
        return pattern;
    }
    static void AddRegularPatterns(int count = 8, int length = 1000) {
        for (int i = 0; i < count; ++i) AddPattern(std::string(1, char('a' + i)), length);
    }
    static LevelCountdown& Countdown() { return Level::Instance()->Countdown; }

    bool Start() { return LevelManager::Instance()->TryOut(Data->Clone()); }
    // Into the next pattern, as if the ball had crossed the exit; all that this brings is built.
    void MoveOn(int patterns = 1) {
        while (patterns-- > 0) {
            // The first call makes the next pattern the current one and starts building what it
            // brings. The second, with the same pattern, completes that, so tests do not see a
            // road half built.
            Road->SetCurrentPattern(Road->Current()->LinkedExitPatterns.front());
            Road->SetCurrentPattern(Road->Current());
        }
    }
    void Fly(float speed, float toX) {
        // The product is positive while the target still lies ahead in the direction of flight:
        // from 300 to 100 at -300 it is -200 * -300. The limit of 1000 frames ends the loop if
        // something holds the ball up.
        for (int frame = 0; frame < 1000 && (toX - Ball->Position().x) * speed > 0; ++frame) {
            // Set anew in each frame, so whatever the ball touches cannot slow it down for long.
            Ball->SoftBody->SetVelocityToAllBodies({speed, 0});
            Loop::Frames(1);
        }
    }

    std::shared_ptr<LevelData> Data = std::make_shared<LevelData>();
    LevelPatternGenerator* Road = nullptr;
    Vazi* Ball = nullptr;

private:
    Vector2 _gravity;
};
