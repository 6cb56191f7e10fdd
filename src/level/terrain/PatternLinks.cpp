/*
 * Joins the terrains of a new pattern to those of the previous one. For each open terrain it picks
 * the end that lies rearmost in the direction of entry, searches the previous pattern for the
 * foremost compatible end, and lets GameTerrain build the link between them. The orb curves are
 * linked after the terrains. All of it runs as a routine that can pause, so the patterns are held
 * by Ref and tested again after each terrain link.
 */
#include "level/terrain/PatternLinks.h"

#include "level/curves/OrbCurve.h"
#include "level/patterns/Pattern.h"
#include "level/terrain/GameTerrain.h"

namespace {
struct FarthestEnd : FarthestPoint {
    GameTerrain* Terrain = nullptr;
    LineEnd EndType = LineEnd::First;

    void TestMax(GameTerrain& terrain, LineEnd endType) {
        if (!Consider(terrain.EndPosition(endType))) return;
        Terrain = &terrain;
        EndType = endType;
    }
};

bool HasEnds(const GameTerrain* terrain) { return terrain && !terrain->Curve->Loop() && terrain->Curve->First(); }

// The direction is negated, so the farthest point is the rearmost. Entering along (1, 0), ends at
// x = 3 and x = 10 reach -3 and -10, and the one at 3 wins. On a tie First stays, because it is
// tested first.
LineEnd RearEnd(GameTerrain& terrain, Vector2 dirEntry) {
    FarthestEnd rear{{-dirEntry}};
    rear.TestMax(terrain, LineEnd::First);
    rear.TestMax(terrain, LineEnd::Last);
    return rear.EndType;
}

// Terrain stays null in the result when no end is compatible; the caller then leaves that terrain
// without a link.
FarthestEnd FindPartner(Pattern& previousPattern, TerrainSide side, LineEnd endType, Vector2 dirEntry) {
    FarthestEnd front{{dirEntry}};
    for (GameTerrain* previous : previousPattern.GetTerrains()) {
        if (!HasEnds(previous)) continue;
        for (LineEnd end : {LineEnd::First, LineEnd::Last})
            if (GameTerrain::AreSidesCompatible(previous->Side, end, side, endType)) front.TestMax(*previous, end);
    }
    return front;
}

Steps<> LinkPatterns(Ref<Pattern> newPattern, Ref<Pattern> previousPattern) {
    if (previousPattern->GetTerrains().empty() || newPattern->GetTerrains().empty()) co_return;
    Vector2 dirEntry = TravelDirection(*newPattern->Data->GetEntryConnection());
    Ref<SceneObject> parent = &newPattern->Node();

    // This is a copy of the list, so changes to the pattern's own list during a pause do not
    // disturb the loop.
    auto terrains = newPattern->GetTerrains();
    for (GameTerrain* terrain : terrains) {
        if (!HasEnds(terrain)) continue;
        LineEnd endTypeEntry = RearEnd(*terrain, dirEntry);
        FarthestEnd partner = FindPartner(*previousPattern, terrain->Side, endTypeEntry, dirEntry);
        if (!partner.Terrain) continue;
        std::erase(previousPattern->GetTerrains(), partner.Terrain);  // it is linked once only
        co_yield GameTerrain::CreateLinkRoutine(partner.Terrain, partner.EndType, terrain, endTypeEntry, parent);
        if (!newPattern || !previousPattern) co_return;
    }
    co_yield OrbCurve::CreateLinkRoutine(previousPattern->OrbCurveEnd, newPattern->OrbCurveStart, parent);
}
}  // namespace

// An angle of 90 means travelling along (1, 0).
Vector2 TravelDirection(const PatternObjectData& connection) { return Rotated({1, 0}, connection.Angle - 90); }

Steps<> ConnectPatternTerrainToPreviousPatternRoutine(Pattern& newPattern, Pattern& previousPattern) {
    return LinkPatterns(&newPattern, &previousPattern);
}
