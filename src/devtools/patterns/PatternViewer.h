#pragma once
#include "devtools/patterns/PatternEditorCamera.h"
#include "level/patterns/Pattern.h"

// Builds one pattern in editing mode when its scene starts. The options --patterns and --difficulty go before its
// fields.
class PatternViewer : public Component {
public:
    std::string PatternName;  // of several with this name, the one of the first world
    PatternData::PatternDifficulty Difficulty = PatternData::PatternDifficulty::Easy;
    Ref<PatternEditorCamera> EditorCamera;

    void OnStart() override;

private:
    void ReadOptions();
    void Show(std::shared_ptr<PatternData> data, ThemeManager::ThemeType theme);
};
