/*
 * Builds a piece of level from its record, a little per step, and then answers where things are
 * along the way through it. InitRoutine gives the order: the objects are cloned, the length track
 * is initialised and measured, the other objects are prepared and initialised, and last the orb
 * rows are chosen and the objects linked. The lookups of entry, exits, track and terrains keep
 * their first answer, so they must not be asked before the objects are there. DistanceTo reads the
 * nodes that SetAndGetPatternLength lays down.
 */
#include "level/patterns/Pattern.h"

#include <algorithm>

#include <fmt/ranges.h>

#include "foundation/WMath.h"
#include "level/curves/DistanceTrack.h"
#include "level/curves/OrbCurve.h"
#include "level/patterns/ObjectDatabaseController.h"
#include "level/patterns/PatternConnection.h"
#include "level/selectors/Selector.h"
#include "level/terrain/TerrainObject.h"

COMPONENT(Pattern, Component, Length, Theme, Difficulty)

namespace {
float SquaredWay(Vector2 from, Vector2 to) { return glm::dot(to - from, to - from); }

// The first of those that are equally near.
template <class Items, class PositionOf>
int NearestIndex(const Items& items, Vector2 point, PositionOf positionOf) {
    auto way = [&](const auto& item) { return SquaredWay(std::invoke(positionOf, item), point); };
    // With no items this gives 0, which is no valid index, so callers must see to it that there is
    // something to choose from.
    return int(std::ranges::min_element(items, {}, way) - items.begin());
}

// The end of a row of orbs at its left or right, in the pattern's frame.
Vector2 EndOfRow(const OrbCurve& row, bool atTheRight) {
    // The row must have nodes. One that runs from x = 10 to x = 0 does not run right, so its right
    // end is the first node and its left end the last.
    Vector2 first = row.Curve->First()->LocalPosition, last = row.Curve->Last()->LocalPosition;
    bool runsRight = last.x > first.x;
    return row.Node().LocalPosition() + (runsRight == atTheRight ? last : first);
}

// Lets the band of one terrain go on from that of an earlier one, if their ends touch.
void ContinueBand(GameTerrain& terrain, const GameTerrain& earlier) {
    constexpr float Touching = 10;
    using enum GameTerrain::LineEndTypes;
    // An end position needs a node to stand on.
    if (terrain.Curve->Nodes().empty() || earlier.Curve->Nodes().empty()) return;
    // The first pair of ends that touches decides, and the terrain's own first end is tried before
    // its last.
    for (auto end : {First, Last})
        for (auto earlierEnd : {First, Last})
            if (glm::distance(terrain.EndPosition(end), earlier.EndPosition(earlierEnd)) < Touching)
                return terrain.StretchTopUVs(earlierEnd == First ? earlier.StartU() : earlier.EndU(), end);
}
}  // namespace

// ---- building ----

Steps<> Pattern::InitRoutine(std::shared_ptr<PatternData> pattern, ThemeManager::ThemeType theme,
                             PatternData::PatternDifficulty difficulty, bool isInPlayMode) {
    Node().SetName(pattern->Name.empty() ? pattern->Id : pattern->Name);
    Data = pattern;
    Theme = theme;
    Difficulty = difficulty;
    DifficultyIndex = LastFlaggedIndex(difficulty);

    co_yield LoadObjects();
    // The track goes ahead of the other objects because the length on the next line is measured
    // along its curve.
    if (DistanceTrack* track = GetLengthTrack()) co_yield track->InitializeRoutine(isInPlayMode);
    SetAndGetPatternLength();

    // Prepare fills this list again in the loop below.
    _terrainObjects.clear();
    for (const Ref<LevelObject>& object : _objects) {
        // The track has had its turn above and must not be initialised twice.
        if (!object || object.Get() == GetLengthTrack()) continue;
        Prepare(*object);
        co_yield object->InitializeRoutine(isInPlayMode);
    }
    FindOuterOrbCurves();
    LinkObjects(isInPlayMode);
}

// In about ten steps.
Steps<> Pattern::LoadObjects() {
    // Filtering comes first so that the steps are counted over the objects that will really be
    // made.
    PatternData::Records used;
    for (const auto& record : Data->Objects)
        if (PatternObjectData::VerifyTags(int(Difficulty), Theme, record->Tag)) used.push_back(record);

    // 25 objects give every = 2, a pause after objects 0, 2, 4 and so on. Under ten the division
    // gives 0, which the lower bound lifts to 1, as the remainder below must not divide by zero.
    size_t every = std::max<size_t>(used.size() / 10, 1);
    for (size_t i = 0; i < used.size(); ++i) {
        LoadObject(used[i]);
        if (i % every == 0) co_yield Empty;
    }
}

// Puts a clone of the record's template under this node and adds it to the objects. An unknown
// template is logged and adds nothing. The object is not initialised here, and the database must
// exist.
LevelObject* Pattern::LoadObject(const std::shared_ptr<PatternObjectData>& data) {
    const ObjectDatabaseController& database = *ObjectDatabaseController::Instance();
    const LevelObject* original = database.GetObjectTemplateById(data->TemplateId);
    if (!original) {
        Log::ErrorOnce("Object does not exists : '{}'. Available templates:\n'{}'\n", data->TemplateId,
                       fmt::join(database.ObjectIds(), "'\n'"));
        return nullptr;
    }
    LevelObject* object = Clone(original, &Node());
    object->PatternObjectData = data;
    // Mirroring is a negative X scale: FlipX with a ScaleX of 2 gives -2. Objects whose
    // MirrorsItself is false keep a positive sign here.
    float side = data->FlipX && object->MirrorsItself() ? -1.f : 1.f;
    object->Node().SetLocalPosition(data->Position());
    object->Node().SetLocalRotation(data->Angle);
    object->Node().SetLocalScale(Vector3(side * data->ScaleX, data->ScaleY, 1));
    _objects.push_back(object);
    return object;
}

// What an object must know of the pattern before it is initialised.
void Pattern::Prepare(LevelObject& object) {
    // Selectors and terrains must have their theme before InitializeRoutine runs. Anything else
    // earns a warning unless its template id contains "Other_", but it is built all the same.
    if (auto* selector = dynamic_cast<Selector*>(&object)) {
        selector->SetDifficultyAndTheme(Difficulty, Theme);
    } else if (auto* terrain = dynamic_cast<TerrainObject*>(&object)) {
        terrain->SetTheme(Theme);
        _terrainObjects.push_back(terrain);
    } else if (object.TemplateId.find("Other_") == std::string::npos) {
        Log::Warning("Object {} is spawning without a selector in {}", object.TemplateId, Data->Name);
    }
}

void Pattern::FindOuterOrbCurves() {
    std::vector<Ref<OrbCurve>> rows = ObjectsOf<OrbCurve>();
    // EndOfRow reads the first and last node, so rows without nodes have to go.
    std::erase_if(rows, [](const OrbCurve* row) { return row->Curve->Nodes().empty(); });
    if (rows.empty()) return;
    // Taken from the record, since these positions are in the pattern's frame like those of
    // EndOfRow. The record must have an entry and an exit, which PatternLoader checks when it
    // reads one.
    Vector2 entry = Data->GetEntryConnection()->Position(), exit = Data->GetExitConnections().front()->Position();
    // Left ends compete for the entry and right ends for the exit. One row may win both, and
    // FlightLine takes that as a row that leads through.
    OrbCurveStart = rows[size_t(NearestIndex(rows, entry, [](const OrbCurve* row) { return EndOfRow(*row, false); }))];
    OrbCurveEnd = rows[size_t(NearestIndex(rows, exit, [](const OrbCurve* row) { return EndOfRow(*row, true); }))];
}

void Pattern::LinkObjects(bool isInPlayMode) {
    // Works on a copy, so an object that is added to the pattern during linking does not disturb
    // the loop.
    std::vector<LevelObject*> objects(_objects.begin(), _objects.end());
    std::erase(objects, nullptr);
    for (LevelObject* object : objects) object->PostInitObjectLinking(isInPlayMode, objects);
}

void Pattern::NormalizeTerrainsUV() {
    // Goes in list order, so a terrain takes its band from earlier ones that have already been
    // through this loop themselves.
    for (size_t i = 1; i < _terrainObjects.size(); ++i)
        for (size_t earlier = 0; earlier < i; ++earlier)
            ContinueBand(*_terrainObjects[i]->GameTerrain, *_terrainObjects[earlier]->GameTerrain);
}

void Pattern::Terminate() {
    for (LevelObject* object : _objects)
        if (object) object->Terminate();
}

// ---- what it holds ----

template <class T>
std::vector<Ref<T>> Pattern::ObjectsOf() const {
    // Keeps the order of the objects. Empty references drop out, since a cast of null gives null.
    std::vector<Ref<T>> found;
    for (LevelObject* object : _objects)
        if (auto* fitting = dynamic_cast<T*>(object)) found.push_back(fitting);
    return found;
}

PatternConnection* Pattern::GetEntryPoint() {
    // The optional tells "not looked up yet" from "looked up and there is none", so a missing
    // entry is not searched for again.
    if (!_entryPoint) {
        std::vector<Ref<PatternConnection>> connections = ObjectsOf<PatternConnection>();
        auto entry = std::ranges::find_if(connections, [](const PatternConnection* one) { return one->IsEntry; });
        _entryPoint = entry == connections.end() ? Ref<PatternConnection>() : *entry;
    }
    return *_entryPoint;
}

const std::vector<Ref<PatternConnection>>& Pattern::GetExitPoints() {
    if (!_exitPoints) {
        // The order is that of the objects, and PatternConnection uses an exit's index here to
        // find its pattern in LinkedExitPatterns.
        _exitPoints = ObjectsOf<PatternConnection>();
        std::erase_if(*_exitPoints, [](const PatternConnection* connection) { return connection->IsEntry; });
    }
    return *_exitPoints;
}

DistanceTrack* Pattern::GetLengthTrack() {
    if (!_lengthTrack) {
        std::vector<Ref<DistanceTrack>> tracks = ObjectsOf<DistanceTrack>();
        _lengthTrack = tracks.empty() ? Ref<DistanceTrack>() : tracks.front();
    }
    return *_lengthTrack;
}

std::vector<Ref<GameTerrain>>& Pattern::GetTerrains() {
    if (!_terrains) ReloadTerrain();
    return *_terrains;
}

void Pattern::ReloadTerrain() {
    // Starts afresh, so terrains that a caller had taken out of the list are back in it.
    _terrains.emplace();
    for (const TerrainObject* object : ObjectsOf<TerrainObject>()) _terrains->push_back(object->GameTerrain);
}

// ---- the way through it ----

std::vector<Vector2> Pattern::FlightLine() {
    const CurveObject* way = GetLengthTrack();
    // A row that is nearest to both entry and exit beats the length track. With neither, the line
    // is just the two end points.
    if (OrbCurveStart && OrbCurveStart == OrbCurveEnd) way = OrbCurveStart;

    std::vector<Vector2> points{GetEntryPoint()->Node().Position()};
    if (way)
        for (Vector2 point : SamplePath(*way->Curve)) points.push_back(way->Curve->Node().ToWorld(point));
    points.push_back(GetExitPoints().front()->Node().Position());
    return points;
}

float Pattern::SetAndGetPatternLength() {
    constexpr float FarBeyond = 10'000;  // times the last segment
    // Laid down anew in each call, so it can be repeated once LinkedEntryPattern is known.
    _lengthNodes.clear();
    Vector2 entry = GetEntryPoint()->Node().Position();
    // The way then begins at the earlier pattern's exit. With that at x = 0, the entry at 10, an
    // exit at 100 and no track, the distances are 0, 10 and 100, and Length is 100.
    if (LinkedEntryPattern) AddDistanceNode(LinkedEntryPattern->NearestExit(entry));

    DistanceTrack* track = GetLengthTrack();
    if (track && track->Curve->Nodes().size() >= 2) {
        const WPath& path = *track->Curve;
        // Distances must grow from left to right, so a track that was laid the other way is turned
        // round.
        if (path.First()->LocalPosition.x > path.Last()->LocalPosition.x) track->Reverse();
        for (const auto& node : path.Nodes()) AddDistanceNode(node->LocalPosition + path.Node().Position());
    } else {
        AddDistanceNode(entry);
        AddDistanceNode(NearestExit(entry));
    }
    // Read before the far node is added, which must not count. Both branches leave at least two
    // nodes, as the next step needs.
    Length = _lengthNodes.back().Distance;

    // So that a place behind the exit has a distance too.
    Vector2 last = _lengthNodes.back().Position, beforeLast = _lengthNodes[_lengthNodes.size() - 2].Position;
    AddDistanceNode(last + (last - beforeLast) * FarBeyond);
    return Length;
}

Vector2 Pattern::NearestExit(Vector2 point) {
    auto positionOf = [](const PatternConnection* exit) { return exit->Node().Position(); };
    return positionOf(GetExitPoints()[size_t(NearestIndex(GetExitPoints(), point, positionOf))]);
}

void Pattern::AddDistanceNode(Vector2 nodePosition) {
    // The first node is measured from itself and gets 0. After that (0,0), (3,4), (3,10) give 0, 5
    // and 11.
    DistanceNode before = _lengthNodes.empty() ? DistanceNode{nodePosition, 0} : _lengthNodes.back();
    _lengthNodes.push_back({nodePosition, before.Distance + glm::distance(before.Position, nodePosition)});
}

float Pattern::DistanceTo(Vector2 position) const {
    if (_lengthNodes.size() < 2) return 0;
    // Stops one short of the last node, so that a following segment exists.
    size_t nearest = std::min(size_t(FindClosestIndex(_lengthNodes, position)), _lengthNodes.size() - 2);
    Vector2 node = _lengthNodes[nearest].Position;
    while (nearest + 2 < _lengthNodes.size() && _lengthNodes[nearest + 1].Position == node) ++nearest;  // no gap
    bool isBehindIt = glm::dot(_lengthNodes[nearest + 1].Position - node, position - node) > 0;
    // With nodes at 0, 10 and 30, a point at 12 is past node 10 and is measured from there: 10 +
    // 2. A point at 8 is before it and is measured from node 0. At distance 0 there is no earlier
    // segment, so a point at -5 is projected on the first one and gives -5.
    size_t from = isBehindIt || _lengthNodes[nearest].Distance == 0 ? nearest : nearest - 1;

    const DistanceNode& start = _lengthNodes[from];
    Vector2 segment = _lengthNodes[from + 1].Position - start.Position;
    float length = glm::length(segment);
    // The projection is not clamped, which lets the result fall below 0. Two nodes in one place
    // have no direction, and then the start's distance stands.
    return start.Distance + (length > 0 ? glm::dot(position - start.Position, segment / length) : 0);
}

bool Pattern::AngleFitsExit(float angle) const {
    constexpr float WidestKink = 45;
    // One fitting exit is enough. A difference of 30 degrees fits, one of exactly 45 does not.
    return std::ranges::any_of(Data->GetExitConnections(), [&](const auto& exit) {
        return std::abs(WMath::ClampWrapAngleDeg(exit->Angle - angle)) < WidestKink;
    });
}

float Pattern::GetLengthTo(std::span<const DistanceNode> nodes, int index) {
    // An index outside the nodes, such as -1, counts as the start of the way.
    return index >= 0 && size_t(index) < nodes.size() ? nodes[size_t(index)].Distance : 0;
}

int Pattern::FindClosestIndex(std::span<const DistanceNode> nodes, Vector2 point) {
    return NearestIndex(nodes, point, &DistanceNode::Position);
}

int Pattern::FindClosestIndex(std::span<const Vector2> nodes, Vector2 point) {
    return NearestIndex(nodes, point, std::identity());
}
