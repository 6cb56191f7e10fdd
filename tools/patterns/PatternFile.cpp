/*
 * Writes a pattern out as JSON for the game: a head with length, weights and tags, and one flat
 * list of objects. Lines become paths of nodes, thinned out where they are level. Objects refer to
 * each other by GUID, so a trigger is added before the track, and both before the thing that names
 * them. A GUID comes from the pattern's name and the number of objects before it, so a change in
 * the order of adding changes the GUIDs that follow.
 */
#include "PatternFile.h"

#include <set>

namespace {
// Added to the place of every object: the entry is written at a height of 200, and the floor there
// lies at 0.
const Vector2 EntryPlace(0, Passage::HalfHeight);

// The game's numbers for these.
enum Segment { Linear = 0, Hermite = 2 };
enum Surface { CeilingSurface = 0, FloorSurface = 2, TransitionOut = 3 };
enum Side { Top = 2, Bottom = 3, TopLeftOut = 4, TopRightOut = 5, BottomLeftOut = 6, BottomRightOut = 7 };

// ---- paths ----

double Tenths(float value) { return std::round(double(value) * 10) / 10; }

Json Node(Vector2 position, Segment segment) {
    return {{"LocalPosition", {{"x", Tenths(position.x)}, {"y", Tenths(position.y)}}}, {"Curve", segment}};
}

Json PathOf(Json nodes, double resolution, bool isLoop = false) {
    return {{"$type", "PathData"}, {"Loop", isLoop}, {"Resolution", resolution}, {"Nodes", std::move(nodes)}};
}

// Level stretches become straight segments without nodes between: they cost one collider, not twenty. A curved
// segment takes its direction from the nodes before and behind it, which therefore stay.
Json Straightened(const Json& nodes) {
    auto height = [&](int i) { return nodes[size_t(std::clamp(i, 0, int(nodes.size()) - 1))]["LocalPosition"]["y"]; };
    // Heights are rounded to tenths by now, so they can be compared exactly. Beyond either end the
    // end node counts again, so a path that begins or ends level is level there.
    auto isLevel = [&](int from, int to) {
        for (int i = from; i < to; ++i)
            if (height(i) != height(to)) return false;
        return true;
    };
    Json kept = Json::array();
    for (int i = 0, last = int(nodes.size()) - 1; i <= last; ++i) {
        // If nodes 0 to 9 are level and 10 rises, then 1 to 6 go, and a straight segment joins 0
        // and 7. Node 7 has to stay, since the curve from 8 to 9 takes its direction from 7 and
        // 10.
        if (i > 0 && i < last && isLevel(i - 3, i + 3)) continue;
        kept.push_back(nodes[size_t(i)]);
        if (isLevel(i - 1, i + 2)) kept.back()["Curve"] = Linear;
    }
    return kept;
}

// A transition of the band lasts from one node to the next, and its picture is drawn for that length.
constexpr float GroundSpacing = 66;

// The band of the floor lies on whatever faces upwards by more than `leastUp`.
Json GroundNodes(const Line& line, float leastUp, float spacing = GroundSpacing) {
    Json nodes = Json::array();
    for (float at : line.EvenSteps(spacing)) {
        // The transition to the floor begins at its first node, so that must be one early.
        bool isFloor = line.Normal(at).y > leastUp || line.Normal(std::min(at + spacing, line.Length())).y > leastUp;
        nodes.push_back(Node(line.At(at), Hermite));
        nodes.back()["CustomData"] = {{"10", isFloor ? FloorSurface : CeilingSurface}};
    }
    return nodes;
}

// Points per unit: as few as look round, since in a hollow each costs a collider.
double ResolutionFor(const Line& ground) {
    float radius = std::numeric_limits<float>::max();
    for (float at : ground.EvenSteps(20)) radius = std::min(radius, ground.RadiusAt(at));
    // The tightest bend decides for the whole line: a radius of 120 gives 0.125, 200 gives 0.075,
    // and 300 or more gives 0.055.
    return radius < 150 ? 0.125 : radius < 300 ? 0.075 : 0.055;
}

// From below the middle, where no transition is.
Json IslandNodes(const Line& island) {
    Json nodes = GroundNodes(island, 0.5f, 54);
    // The line is closed, so its last node would lie on the first.
    nodes.erase(nodes.size() - 1);
    auto height = [](const Json& node) { return node["LocalPosition"]["y"].get<double>(); };
    auto& list = nodes.get_ref<Json::array_t&>();
    // The path is a loop, so it may be turned to start at its lowest node without a change to the
    // outline.
    std::ranges::rotate(list, std::ranges::min_element(list, {}, height));
    return nodes;
}

// ---- tracks ----

constexpr float TrackAcceleration = 600;  // towards each node, and away from it

bool Hops(const Thing& thing) { return thing.Walk.value("Hop", false); }

float SpeedOnTrack(const Thing& thing) {
    if (!Hops(thing)) return thing.Walk.value("Speed", 100.f);
    float height = glm::distance(thing.Track.front(), thing.Track.back());
    // The speed that is just used up at the top: for a hop of 75 it is the root of 2 * 600 * 75,
    // which is 300. A "Speed" in the file has no say here.
    return std::round(std::sqrt(2 * TrackAcceleration * height));
}

// ---- the file ----

class Writer {
public:
    explicit Writer(const Pattern& pattern) : _pattern(pattern), _shape(pattern.Shape) {}

    Json Write() {
        std::vector<Vector2> way = MeasuredWay();
        Add("Other_ConnectionEntry", way.front())["Angle"] = 90;
        Add("Other_ConnectionExit", way.back())["Angle"] = 90;
        if (way.size() > 2) AddCurve("Other_DistanceTrack", StraightPath(way, {0, 0}));
        AddGround();
        for (const OrbRow& row : _pattern.Rows) AddOrbs(row);
        for (const Thing& thing : _pattern.Things) AddThing(thing);

        float length = std::round(Line(way).Length());
        // -1 has all bits set, so a gate or a named pattern serves in each difficulty.
        int difficulties = _pattern.Role == Pattern::Use::Regular ? _pattern.Difficulties : -1;
        return {{"Id", _pattern.Id},
                {"Name", _pattern.Name},
                {"FileName", _pattern.FileName()},
                {"UseOnce", _pattern.Role == Pattern::Use::GateOnce},
                {"IsCheckpoint", _pattern.IsGate()},
                {"Length", length},
                {"ThemeWeights", _pattern.Weights},
                {"Tags", Tags(length)},
                {"SupportedDifficultyPerTheme", std::vector(ThemeNames.size(), difficulties)},
                {"Objects", _objects}};
    }

private:
    // Only its two ends where it is straight.
    std::vector<Vector2> MeasuredWay() const {
        // A cap reaches 300 beyond the end of the way, so this lies 100 behind it.
        constexpr float InTheWall = 400;
        const Line& way = _shape.Way;
        std::vector<Vector2> points{way.Points().front(), way.Points().back()};
        // With ends 1000 apart, a way of up to 1005 counts as straight; a longer one is measured
        // by points every 120 units.
        if (way.Length() > glm::distance(points[0], points[1]) + 5) {
            points.clear();
            for (float at : way.EvenSteps(120)) points.push_back(glm::round(way.At(at)));
        }
        // Write takes the length from these points, so a way closed ahead comes out longer by this
        // as well.
        if (_shape.IsClosedAhead) points.back().x += InTheWall;
        return points;
    }

    std::set<int> Tags(float length) const {
        // 1600 is already medium, and 2000 long. In a set, many things of one kind give their tag
        // only once.
        std::set<int> tags{length < 1600 ? 0 : length < 2000 ? 1 : 2};  // short, medium, long
        for (const Thing& thing : _pattern.Things)
            if (thing.Kind->Tag >= 0) tags.insert(thing.Kind->Tag);
        return tags;
    }

    // The answer is good until the next one is added.
    Json& Add(const std::string& templateId, Vector2 position, int difficulties = EveryDifficulty) {
        Vector2 place = glm::round(position + EntryPlace);
        _objects.push_back({{"Tag", TagOf(difficulties)},
                            {"TemplateId", templateId},
                            {"GUID", Md5(fmt::format("{}/{}", _pattern.Name, _objects.size()))},
                            {"X", int(place.x)},
                            {"Y", int(place.y)},
                            {"AdditionalData", Json::object()}});
        return _objects.back();
    }

    // Nodes count from the place of their object, so `origin` must be what was taken off them
    // before.
    Json& AddCurve(const std::string& templateId, Json path, int difficulties = EveryDifficulty, Vector2 origin = {}) {
        Json& object = Add(templateId, origin, difficulties);
        object["AdditionalData"]["Curve"] = std::move(path);
        return object;
    }

    static Json StraightPath(const std::vector<Vector2>& points, Vector2 origin) {
        Json nodes = Json::array();
        for (Vector2 point : points) nodes.push_back(Node(point - origin, Linear));
        return PathOf(nodes, 0.1);
    }

    void AddGround() {
        auto add = [&](Json path, Side side) { AddCurve("Terrain", std::move(path))["AdditionalData"]["Side"] = side; };
        bool behind = _shape.IsClosedBehind, ahead = _shape.IsClosedAhead;

        // At a closed end the floor's band turns into the ceiling's just where the two meet.
        Json floor = GroundNodes(_shape.Floor, -0.4f);
        // The floor's cap ends upright, which by the -0.4 still counts as floor, so its outermost
        // node is set by hand. The floor runs from left to right: its front is the end behind, and
        // its back the end ahead.
        if (behind) floor.front()["CustomData"]["10"] = CeilingSurface;
        if (ahead) floor.back()["CustomData"]["10"] = TransitionOut;
        add(PathOf(Straightened(floor), ResolutionFor(_shape.Floor)), behind  ? BottomLeftOut
                                                                      : ahead ? BottomRightOut
                                                                              : Bottom);
        Json ceiling = GroundNodes(_shape.Ceiling, 0.4f);
        add(PathOf(Straightened(ceiling), ResolutionFor(_shape.Ceiling)), behind  ? TopLeftOut
                                                                          : ahead ? TopRightOut
                                                                                  : Top);
        for (const Line& island : _shape.Islands) add(PathOf(IslandNodes(island), ResolutionFor(island), true), Bottom);
    }

    void AddOrbs(const OrbRow& row) {
        Json nodes = Json::array();
        for (float at : row.Line.EvenSteps(90)) nodes.push_back(Node(row.Line.At(at), Hermite));
        Json& object = AddCurve("Other_OrbCurve", PathOf(Straightened(nodes), 0.05), row.Difficulties);
        if (row.Spacing > 0) object["AdditionalData"]["DistanceBetweenOrbs"] = row.Spacing;
    }

    // Across the whole passage. Before the entry the ground is another pattern's, and may lie anywhere.
    Json AddTrigger(const Thing& thing) {
        // Negative when the thing wakes before the entry: at 300 with a wake of 500 it is -200.
        // The trigger is then 4000 high without a call to HeightAt, which refuses where it finds
        // no floor or ceiling.
        float at = thing.Distance - thing.Wake;
        Json& trigger = Add("Other_AwakeTrigger", _shape.Way.At(at), thing.Difficulties);
        trigger["Angle"] = std::fmod(std::round(DegreesOf(_shape.Way.Direction(at))) + 360, 360.f);
        trigger["AdditionalData"] = {{"Width", 100}, {"Height", at < 0 ? 4000 : std::round(2 * _shape.HeightAt(at))}};
        // Returned as a copy, so it outlasts the next Add.
        return trigger["GUID"];
    }

    Json AddTrack(const Thing& thing, const Json& triggerId) {
        // Add rounds the place as well, and nodes measured from an unrounded position would be
        // shifted by the difference.
        Vector2 origin = glm::round(thing.Position);
        Json path = StraightPath(thing.Track, origin);
        path["Loop"] = true;
        path["PingPong"] = !thing.Walk.value("Round", false);
        for (Json& node : path["Nodes"]) {
            node["WaitBeforeNext"] = thing.Walk.value("Wait", 0.0);
            node["AccelerationToNext"] = node["DecelerationFromPrevious"] = TrackAcceleration;
        }
        if (Hops(thing)) {  // it leaves the ground at full speed, and lands with it
            path["Nodes"].front()["AccelerationToNext"] = 0;
            path["Nodes"].back()["WaitBeforeNext"] = 0;
        }
        Json& track = AddCurve("Other_Track", path, thing.Difficulties, origin);
        if (!triggerId.is_null()) track["AdditionalData"]["TriggerID"] = triggerId;
        return track["GUID"];
    }

    void AddThing(const Thing& thing) {
        const Kind& kind = *thing.Kind;
        Json settings = thing.Settings;
        settings.update({{"Width", thing.Size.x}, {"Height", thing.Size.y}});
        if (!kind.HeightKey.empty()) settings[kind.HeightKey] = thing.Size.y;

        // Here the thing's record parts from the settings: the looks of a selector get no trigger,
        // track or rotation, which stay with the thing.
        Json own = settings;
        // Trigger and track have to come before the Add for the thing itself, whose reference
        // another Add could spoil.
        Json triggerId = thing.Wake > 0 ? AddTrigger(thing) : Json();
        // A kind that cannot wake gets no link of its own, but its trigger is still written, and
        // the track takes the GUID.
        if (thing.Wake > 0 && kind.CanWake) own["TriggerID"] = triggerId;
        if (!thing.Track.empty()) {
            own["TrackID"] = AddTrack(thing, triggerId);
            own["TrackSpeed"] = SpeedOnTrack(thing);
            own["TrackPhase"] = thing.Walk.value("Phase", 0.0);
        }
        if (!thing.Turn.is_null()) own["ObjectRotator"] = thing.Turn.dump();
        // The kind's own settings are among these, so only a thing with none at all and of the
        // usual size goes without items.
        bool hasSettings = !thing.Settings.empty() || thing.Size != kind.Size;
        if (kind.IsSelector() && hasSettings) own["ItemsData"] = Items(kind, settings);

        Json& object = Add(kind.TemplateId, thing.Position, thing.Difficulties);
        // Replaces AdditionalData as a whole, so what is not in `own` by now is not written.
        object.update({{"Angle", thing.Angle}, {"FlipX", thing.IsFlipped}, {"AdditionalData", own}});
    }

    // Whichever look is spawned gets the same settings.
    Json Items(const Kind& kind, const Json& settings) const {
        Json items = Json::array();
        // Themes are bits: for a pattern with 6, which is 2 and 4, a look with 2 is listed and one
        // with 1 is not. The tags of a look carry all its own themes, not just the shared ones.
        for (const Look& look : kind.Looks)
            if (look.Themes & _pattern.Themes())
                items.push_back({{"ID", look.TemplateId},
                                 {"SpawnTags", TagOf(EveryDifficulty, look.Themes)},
                                 {"AdditionalData", settings}});
        return {{"$type", "SelectableData[]"}, {"$values", items}};
    }

    const Pattern& _pattern;
    const Passage& _shape;
    Json _objects = Json::array();
};
}  // namespace

Json PatternFile(const Pattern& pattern) { return Writer(pattern).Write(); }
