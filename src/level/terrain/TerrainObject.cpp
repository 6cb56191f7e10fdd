/*
 * Makes a curve object into terrain: it restores and saves the side, waits for a theme, and
 * regenerates the ground whenever the curve is refreshed, flipped or changed. The base class
 * handles the curve first in each step, and GameTerrain builds from the result.
 */
#include "level/terrain/TerrainObject.h"

#include "level/patterns/PatternObjectData.h"

COMPONENT(TerrainObject, CurveObject, GameTerrain)

Steps<> TerrainObject::InitializeAsync(bool inPlayMode) {
    std::optional<int> side = PatternObjectData ? PatternObjectData->AdditionalData.Integer("Side") : std::nullopt;
    if (side) GameTerrain->Side = TerrainSide(*side);

    // In one call nobody could come and set it.
    while (!GameTerrain->Theme && !StepSequence::IsDraining()) co_yield Empty;
    if (!GameTerrain->Theme) Log::Error("the terrain {} is built without a theme", Node().Name());
    co_yield CurveObject::InitializeAsync(inPlayMode);
}

Steps<> TerrainObject::RefreshCurveRoutine(bool inPlayMode) {
    co_yield CurveObject::RefreshCurveRoutine(inPlayMode);
    // A curve of one node or none has no line to build on, so its terrain is hidden until there
    // are two.
    GameTerrain->Node().SetActive(Curve->Nodes().size() > 1);
    co_yield GameTerrain->GenerateRoutine();
}

void TerrainObject::Save() {
    CurveObject::Save();
    // Stored as a plain number that InitializeAsync casts back, so reordering TerrainSide would
    // change the meaning of saved patterns.
    PatternObjectData->AdditionalData.Set("Side", int(GameTerrain->Side));
}

void TerrainObject::FlipHorizontal() {
    CurveObject::FlipHorizontal();
    // Mirroring makes a clockwise loop run counterclockwise. An open curve has its solid on the
    // mirrored side instead.
    if (Curve->Loop())
        Reverse();  // clockwise again
    else
        GameTerrain->Side = MirroredLeftToRight(GameTerrain->Side);
    GameTerrain->Generate();
}

void TerrainObject::FlipVertical() {
    CurveObject::FlipVertical();
    if (Curve->Loop())
        Reverse();
    else
        GameTerrain->Side = MirroredTopToBottom(GameTerrain->Side);
    GameTerrain->Generate();
}
