#pragma once
#include <span>

#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "level/patterns/PatternData.h"

class DistanceTrack;
class GameTerrain;
class LevelObject;
class OrbCurve;
class PatternConnection;
class TerrainObject;

// A point of the way through a pattern, in the world.
struct DistanceNode {
    Vector2 Position{0, 0};
    float Distance = 0;  // along the way, from its first node
};

// A piece of level as it stands in a run: the objects of its record, built for one theme and difficulty.
class Pattern : public Component {
public:
    Ref<Pattern> LinkedEntryPattern;               // the one before; none for the first of a run
    std::vector<Ref<Pattern>> LinkedExitPatterns;  // one for each exit, in their order
    std::shared_ptr<PatternData> Data;
    float Length = 0;                          // from the exit before it to its own
    Ref<OrbCurve> OrbCurveStart, OrbCurveEnd;  // the nearest to the entry, and to the first exit
    ThemeManager::ThemeType Theme{};
    PatternData::PatternDifficulty Difficulty{};
    int DifficultyIndex = 0;  // of the highest one that it was built with; -1: none

    // ---- building, a little in each step, and taking down ----
    Steps<> InitRoutine(std::shared_ptr<PatternData> pattern, ThemeManager::ThemeType theme,
                        PatternData::PatternDifficulty difficulty, bool isInPlayMode);
    LevelObject* LoadObject(const std::shared_ptr<PatternObjectData>& data);  // none: there is no such template
    void NormalizeTerrainsUV();  // the band runs on where two terrains touch
    void Terminate();

    // ---- what it holds; looked up once ----
    const std::vector<Ref<LevelObject>>& Objects() const { return _objects; }
    PatternConnection* GetEntryPoint();
    const std::vector<Ref<PatternConnection>>& GetExitPoints();
    DistanceTrack* GetLengthTrack();  // none: the way is straight
    // The list itself: whoever links a terrain to the next pattern takes it out.
    std::vector<Ref<GameTerrain>>& GetTerrains();
    void ReloadTerrain();

    // ---- the way through it ----
    // From entry to exit in the world: along the orbs where a single row leads through, else along its own way.
    std::vector<Vector2> FlightLine();
    float SetAndGetPatternLength();
    void AddDistanceNode(Vector2 nodePosition);
    float DistanceTo(Vector2 position) const;  // below 0 before the way, above its length behind it
    bool AngleFitsExit(float angle) const;     // a pattern that is entered at this angle may follow
    static float GetLengthTo(std::span<const DistanceNode> nodes, int index);
    static int FindClosestIndex(std::span<const DistanceNode> nodes, Vector2 point);
    static int FindClosestIndex(std::span<const Vector2> nodes, Vector2 point);

private:
    Steps<> LoadObjects();
    void Prepare(LevelObject& object);
    void FindOuterOrbCurves();
    void LinkObjects(bool isInPlayMode);
    Vector2 NearestExit(Vector2 point);
    template <class T>
    std::vector<Ref<T>> ObjectsOf() const;

    std::vector<DistanceNode> _lengthNodes;
    std::vector<Ref<LevelObject>> _objects;
    std::vector<Ref<TerrainObject>> _terrainObjects;
    std::optional<Ref<DistanceTrack>> _lengthTrack;
    std::optional<Ref<PatternConnection>> _entryPoint;
    std::optional<std::vector<Ref<PatternConnection>>> _exitPoints;
    std::optional<std::vector<Ref<GameTerrain>>> _terrains;
};
