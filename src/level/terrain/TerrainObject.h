#pragma once
#include "level/curves/CurveObject.h"
#include "level/terrain/GameTerrain.h"

// A piece of ground or ceiling as a pattern places it.
class TerrainObject : public CurveObject, public IPathListener {
public:
    Ref<::GameTerrain> GameTerrain;

    void SetTheme(ThemeManager::ThemeType theme) { GameTerrain->Theme = theme; }  // it waits for that

    Steps<> InitializeAsync(bool inPlayMode) override;
    Steps<> RefreshCurveRoutine(bool inPlayMode) override;
    void Save() override;
    void FlipHorizontal() override;
    void FlipVertical() override;
    void OnPathChanged(WPath& sender) override { GameTerrain->Generate(); }
};
