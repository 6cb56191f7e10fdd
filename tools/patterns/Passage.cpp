/*
 * Turns the JSON of a passage into smooth lines and finds footholds on them. Reading builds the
 * way first, because a wall without points of its own is laid out beside it; then the ends of both
 * walls are checked, a closed end gets its round cap, and the ceiling is turned round last.
 * Footholds are found from a distance along the way, by looking from there along its normal for a
 * wall or an island.
 */
#include "Passage.h"

namespace {
constexpr float Lead = 80;      // both ends are level for so long, and no joint can be felt
constexpr float CapRoom = 100;  // between an end of the way and the round wall that closes it
constexpr float Half = Passage::HalfHeight;

// A point of the way, with the room below and above it.
struct WayPoint {
    Vector2 Position;
    float Below = Half, Above = Half;
};

WayPoint ReadWayPoint(const Json& numbers) {
    auto values = numbers.get<std::vector<float>>();
    if (values.size() == 3) return {{values[0], values[1]}, values[2] / 2, values[2] / 2};
    if (values.size() == 4) return {{values[0], values[1]}, values[2], values[3]};
    Refuse("{} is neither [x, y, height] nor [x, y, below, above]", numbers.dump());
}

std::vector<WayPoint> WithLeads(std::vector<WayPoint> points) {
    if (points.size() < 2) Refuse("a line needs two points");
    // Copies, since the inserts below move the elements. A way from x = 0 to 1000 gets points at
    // 80 and 920, with the height and room of its ends, and the file's own points between must lie
    // from 100 to 900.
    WayPoint first = points.front(), last = points.back();
    first.Position.x += Lead;
    last.Position.x -= Lead;
    if (points[1].Position.x < first.Position.x + 20 || points[points.size() - 2].Position.x > last.Position.x - 20)
        Refuse("the first and the last {} units stay level and free of points", Lead + 20);
    points.insert(points.begin() + 1, first);
    points.insert(points.end() - 1, last);
    return points;
}

Line Smooth(const std::vector<WayPoint>& points, std::vector<float>* marks = nullptr) {
    std::vector<Vector2> positions;
    for (const WayPoint& point : points) positions.push_back(point.Position);
    return Line::Through(positions, false, marks);
}

// Floor or ceiling from left to right: as drawn in the file, else beside the way.
std::vector<Vector2> Wall(const Json& drawn, const Passage& passage, const std::vector<Vector2>& offsets) {
    if (drawn.is_null()) return passage.Along(offsets).Points();
    std::vector<WayPoint> points;
    for (Vector2 position : ToVectors(drawn)) points.push_back({position});
    return Smooth(WithLeads(points)).Points();
}

// Leads a wall on from one of its ends, and round to the height of the way. `side` is -1 behind and 1 ahead.
void AddCap(std::vector<Vector2>& wall, Vector2 wayEnd, float side) {
    constexpr int Steps = 24;
    // Taken before the loop, which moves the end of the wall. It is negative for the floor and
    // positive for the ceiling, so one arc serves both.
    float height = (side < 0 ? wall.front() : wall.back()).y - wayEnd.y;
    for (int i = 0; i <= Steps; ++i) {
        float angle = glm::radians(90.f * float(i) / Steps);
        // The arc runs from 100 units beyond the end to 300. Its last height is a plain 0, as the
        // cosine of 90 degrees is not quite that in floats, and floor and ceiling must meet in one
        // point.
        Vector2 offset(side * (CapRoom + Half * std::sin(angle)), i < Steps ? height * std::cos(angle) : 0);
        wall.insert(side < 0 ? wall.begin() : wall.end(), wayEnd + offset);
    }
}

Passage::Foothold FootholdOn(const Line& line, float at, float width) {
    Vector2 middle = line.At(at), normal = line.Normal(at);
    Vector2 betweenEnds = (line.At(at - width / 2) + line.At(at + width / 2)) / 2.f;
    // On a hump the point between the ends lies below the ground, say by 6, and the foothold sinks
    // by 6. In a hollow it lies above, and min keeps the foothold on the ground. A width of 0
    // changes nothing.
    return {middle + normal * std::min(glm::dot(betweenEnds - middle, normal), 0.f), normal};
}

void CheckEnds(const std::vector<Vector2>& wall, const Line& way, float offset) {
    auto isBeside = [&](Vector2 end, Vector2 wayEnd) {
        return glm::distance(end, wayEnd + Vector2(0, offset)) < 0.05f;
    };
    if (!isBeside(wall.front(), way.Points().front()) || !isBeside(wall.back(), way.Points().back()))
        Refuse("at both ends floor and ceiling lie {} below and above the way", Half);
}
}  // namespace

Passage Passage::Read(const Json& source) {
    std::vector<WayPoint> points;
    for (const Json& numbers : Need(source, "Way")) points.push_back(ReadWayPoint(numbers));
    points = WithLeads(points);
    Vector2 entry = points.front().Position, exit = points.back().Position;
    if (entry != Vector2(0, 0)) Refuse("the way begins at [0, 0]");
    if (exit != glm::round(exit)) Refuse("the way ends on whole numbers");

    Passage passage;
    std::vector<float> marks;
    // One mark for each point, leads included: its distance along the way, where its room below
    // and above is set out.
    passage.Way = Smooth(points, &marks);
    std::vector<Vector2> below, above;
    for (size_t i = 0; i < points.size(); ++i) {
        below.push_back({marks[i], -points[i].Below});
        above.push_back({marks[i], points[i].Above});
    }
    std::vector<Vector2> floor = Wall(source.value("Floor", Json()), passage, below);
    std::vector<Vector2> ceiling = Wall(source.value("Ceiling", Json()), passage, above);
    CheckEnds(floor, passage.Way, -Half);
    CheckEnds(ceiling, passage.Way, Half);

    std::string closed = source.value("Closed", "");
    passage.IsClosedBehind = closed == "behind";
    passage.IsClosedAhead = closed == "ahead";
    if (!closed.empty() && !passage.IsClosedBehind && !passage.IsClosedAhead) Refuse("\"Closed\" is behind or ahead");
    // Only after the check, because a cap moves the end of the wall away from the end of the way.
    for (auto* wall : {&floor, &ceiling}) {
        if (passage.IsClosedBehind) AddCap(*wall, entry, -1);
        if (passage.IsClosedAhead) AddCap(*wall, exit, 1);
    }
    passage.Floor = Line(floor);
    // Both walls ran from left to right until here. Reversed, the ceiling has its solid on the
    // right, and distances on it count from the exit side.
    passage.Ceiling = Line(ceiling).Reversed();

    for (const Json& outline : source.value("Islands", Json::array())) {
        Line island = Line::Through(ToVectors(outline), true);
        passage.Islands.push_back(island.IsClockwise() ? island : island.Reversed());
    }
    return passage;
}

Line Passage::Along(const std::vector<Vector2>& places) const {
    constexpr float Step = 16;
    if (places.size() < 2) Refuse("a line needs two points");
    for (size_t i = 1; i < places.size(); ++i)
        if (places[i].x <= places[i - 1].x) Refuse("distances along the way must rise: {} does not", places[i].x);
    float from = places.front().x, length = places.back().x - from;
    // Rising distances make the length positive, so there is at least one step and no division by
    // zero. A length of 100 takes 7 steps of about 14.3.
    int count = int(std::ceil(length / Step));
    std::vector<Vector2> points;
    for (int i = 0; i <= count; ++i) {
        float distance = from + length * float(i) / float(count);
        points.push_back(Place({distance, Eased(places, distance)}));
    }
    return Line(points);
}

Passage::Foothold Passage::On(const std::string& surface, float distance, float width) const {
    constexpr float Afar = 2000;
    bool isUnderside = surface == "ceiling" || surface == "under island";
    Vector2 from = Way.At(distance), towards = Way.Normal(distance) * (isUnderside ? 1.f : -1.f);
    std::vector<const Line*> lines;
    if (surface == "floor" || surface == "ceiling") {
        lines.push_back(isUnderside ? &Ceiling : &Floor);
    } else if (surface == "island" || surface == "under island") {
        for (const Line& island : Islands) lines.push_back(&island);
        // Starts far outside, so that the ray comes to the island's top from above or to its
        // underside from below, on whichever side the way passes.
        from -= towards * Afar;
    } else {
        Refuse("there is no surface \"{}\"", surface);
    }
    // The first line in the list that is hit decides, so islands one above the other are taken in
    // the order of the file.
    for (const Line* line : lines)
        if (std::optional<float> hit = line->Hit(from, towards)) return FootholdOn(*line, *hit, width);
    Refuse("there is no {} at {}", surface, distance);
}

float Passage::HeightAt(float distance) const {
    return glm::distance(On("floor", distance).Position, On("ceiling", distance).Position);
}

std::vector<const Line*> Passage::Solids() const {
    // Pointers into this passage: they last only until it goes away or its islands change.
    std::vector<const Line*> solids{&Floor, &Ceiling};
    for (const Line& island : Islands) solids.push_back(&island);
    return solids;
}
