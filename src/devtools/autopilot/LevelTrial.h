#pragma once
#include "engine/Engine.h"
#include "level/run/LevelData.h"

// Starts a level as soon as its scene stands, without menus or a backend. The program's options say which:
// --level, --patterns, --difficulty, --seed and --balance.
class LevelTrial : public Component {
public:
    Ref<SceneObject> Screens;  // off while nobody watches

    // A copy to change. Whatever the letter case; none when there is no such level.
    static std::shared_ptr<LevelData> FindLevel(std::string_view name);
    static void RestrictTo(LevelData& level, std::vector<std::string> patternIds);  // and then the end
    static void RestrictTo(LevelData& level, PatternData::PatternDifficulty difficulty);

    void OnStart() override { StartTask(Start()); }

private:
    Task Start();
    Task PlayAgainAndAgain(std::shared_ptr<LevelData> level);
};
