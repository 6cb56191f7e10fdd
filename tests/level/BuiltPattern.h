/*
 * Gives tests a small scene holding the theme, object and pool managers, and builds patterns in
 * it. A test takes data from Shipped, or starts with EmptyPattern and appends records through Add
 * and AddCurve, then hands it to Build, which carries out the whole initialisation in one call.
 * The managers come first, so a fixture that overrides SetUp calls this one before its own work.
 * TearDown empties the global Loop and SceneFile state that tests would otherwise share.
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "level/patterns/ObjectDatabaseController.h"
#include "level/patterns/Pattern.h"
#include "level/patterns/PatternListData.h"
#include "support/GameContent.h"

// Builds patterns from the game's own templates, without a run around them.
class BuiltPattern : public testing::Test {
protected:
    using Difficulty = PatternData::PatternDifficulty;
    using Theme = ThemeManager::ThemeType;

    void SetUp() override {
        UseGameContent();
        SceneObject* managers = SceneObject::Create("Managers");
        managers->Add<ThemeManager>();
        managers->Add<ObjectDatabaseController>();
        auto* pools = managers->Add<PoolManager>();
        pools->ActiveRoot = SceneObject::Create("active");
        pools->InactiveRoot = SceneObject::Create("inactive");
        pools->InactiveRoot->SetActive(false);
    }
    void TearDown() override {
        Loop::Clear();
        SceneFile::Clear();
    }

    // Each call reads and parses the files anew, so a test may change the patterns it gets without
    // affecting another call.
    static std::vector<std::shared_ptr<PatternData>> Shipped() {
        std::vector<std::shared_ptr<PatternData>> patterns;
        for (const PatternAssetData& entry : Resources::Load<PatternListData>("patterns/Current")->PatternAssetDatas)
            patterns.push_back(
                Json::Deserialize<std::shared_ptr<PatternData>>(Resources::ReadFile(entry.Asset + ".json")));
        return patterns;
    }
    // The caller's `data` is changed too: records dropped here are gone for later builds of the
    // same pattern.
    static Pattern& Build(std::shared_ptr<PatternData> data, Vector2 position = {0, 0},
                          Difficulty difficulty = Difficulty::Easy, Theme theme = Theme::Vape, bool inPlayMode = true) {
        // These two ask the run whether they are due.
        std::erase_if(data->Objects, [](const auto& object) {
            return object->TemplateId == "Other_Crate" || object->TemplateId == "Other_LootBox";
        });
        Pattern& pattern = *SceneObject::Create("Pattern")->Add<Pattern>();
        pattern.Node().SetPosition(position);
        // Drain runs the routine to its end with no frame in between. The position is set before
        // it, so what is placed in world space meanwhile lands correctly.
        pattern.InitRoutine(data, theme, difficulty, inPlayMode).Drain();
        return pattern;
    }

    // With an entry at the origin and an exit 1000 to the right.
    static std::shared_ptr<PatternData> EmptyPattern() {
        auto pattern = std::make_shared<PatternData>();
        Add(*pattern, "Other_ConnectionEntry").Angle = 90;
        Add(*pattern, "Other_ConnectionExit").X = 1000;
        return pattern;
    }
    static PatternObjectData& Add(PatternData& pattern, const std::string& templateId) {
        // The vector holds shared pointers, so this reference stays good when later records make
        // it grow.
        return *pattern.Objects.emplace_back(std::make_shared<PatternObjectData>(templateId));
    }
    static PatternObjectData& AddCurve(PatternData& pattern, const std::string& templateId,
                                       const std::vector<Vector2>& points, bool loop = false) {
        auto path = std::make_shared<WPath::PathData>();
        path->Loop = loop;
        for (Vector2 point : points) {
            WPath::PathNode node{.LocalPosition = point, .Curve = WPath::CurveType::Linear};
            path->Nodes.push_back(std::make_shared<WPath::PathNode>(node));
        }
        PatternObjectData& record = Add(pattern, templateId);
        // The record shares this PathData, so nodes changed after a Build count in the next one.
        record.AdditionalData.Share("Curve", path);
        return record;
    }
    template <class T>
    static std::vector<T*> All(const Pattern& pattern) {
        return pattern.Node().GetAllInChildren<T>();
    }
};
