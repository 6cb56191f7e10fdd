/*
 * Opens one pattern for viewing. It reads the options, searches the current pattern list by name,
 * builds the match and fits the camera around it. If no entry matches, it logs an error and builds
 * nothing.
 */
#include "devtools/patterns/PatternViewer.h"

#include "devtools/patterns/PatternPreviewScreenshoter.h"
#include "engine/core/Application.h"
#include "engine/data/TextFormat.h"
#include "level/curves/OrbCurve.h"
#include "level/patterns/PatternLoader.h"

COMPONENT(PatternViewer, Component, PatternName, Difficulty, EditorCamera)

void PatternViewer::OnStart() {
    // Has to precede the search, which uses the name it may replace.
    ReadOptions();
    for (const PatternAssetData& entry : Resources::Load<PatternListData>("patterns/Current")->PatternAssetDatas) {
        std::shared_ptr<PatternData> data = PatternLoader::Read(entry.Asset);
        // Entries that cannot be read are skipped, case is ignored, and the first match wins. Its
        // first theme is used, or Vape when it lists none.
        if (data && LowerCase(data->Name) == LowerCase(PatternName))
            return Show(data, entry.Themes.empty() ? ThemeManager::ThemeType::Vape : entry.Themes.front());
    }
    Log::Error("There is no pattern {}; content/patterns has their names.", PatternName);
}

void PatternViewer::ReadOptions() {
    if (const std::string* name = Application::Option("patterns")) PatternName = *name;
    const std::string* difficulty = Application::Option("difficulty");
    if (!difficulty) return;
    std::optional<int64_t> number = EnumerationOf<PatternData::PatternDifficulty>().Parse(*difficulty);
    // An unknown difficulty is reported, and the one already set stays in use.
    if (!number) return Log::Error("There is no difficulty {}.", *difficulty);
    Difficulty = PatternData::PatternDifficulty(*number);
}

void PatternViewer::Show(std::shared_ptr<PatternData> data, ThemeManager::ThemeType theme) {
    constexpr float Margin = 200;
    Pattern& pattern = *SceneObject::Create("Pattern")->Add<Pattern>();
    // Run to its end here, because the rows and bounds below need the finished objects.
    pattern.InitRoutine(std::move(data), theme, Difficulty, false).Drain();
    for (OrbCurve* row : Scenes::FindAll<OrbCurve>()) row->UpdatePreviewOrbs();

    Rect bounds = PatternPreviewScreenshoter::PatternBounds();
    // Bounds of 1000 by 600 give halves of 700 and 500. At an aspect of 2 the width needs a size
    // of 350, so the height's 500 is taken.
    Vector2 half = bounds.Size / 2.f + Margin;
    Camera& camera = *EditorCamera->EngineCamera;
    // Both are set, as the camera would otherwise ease back towards its old target size.
    camera.Size = EditorCamera->CurrentOrthoSize = std::max(half.y, half.x / camera.Aspect());
    EditorCamera->Node().SetPosition(bounds.Center());
}
