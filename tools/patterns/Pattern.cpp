/*
 * Reads a pattern from its JSON and fills it with orbs, things and scenery. The shape must come
 * first, because all of these are placed by it, and the scenery last, because it keeps clear of
 * the things and counts the objects there are. Put gives a thing from the file its position, angle
 * and box, and DistanceTo measures from that box. A thing that is refused has its own JSON put in
 * front of the message.
 */
#include "Pattern.h"

#include <random>

namespace {
constexpr int UsualWeight = 10, OwnWeight = 30;

// ---- where and when it comes up ----

int ReadDifficulties(const std::string& letters) {
    static const std::map<char, int> bits{{'E', Easy}, {'M', Medium}, {'H', Hard}, {'X', Expert}, {'+', Mutators}};
    int difficulties = 0;
    for (char letter : letters) {
        if (!bits.contains(letter)) Refuse("\"In\" is made of E, M, H, X and +, not of {}", letter);
        difficulties |= bits.at(letter);
    }
    if (difficulties == 0) Refuse("\"In\" is empty");
    return difficulties;
}

// Under a mutator a pattern has its medium form.
int DifficultiesOfThing(const Json& source) {
    // Without "In" a thing is there in every difficulty. "MH" brings in the mutators by its M,
    // while "H" alone stays out of them.
    if (!source.contains("In")) return EveryDifficulty;
    int difficulties = ReadDifficulties(source["In"]);
    return difficulties & Medium ? difficulties | Mutators : difficulties;
}

Pattern::Use ReadUse(const std::string& word) {
    using enum Pattern::Use;
    static const std::map<std::string, Pattern::Use> uses{
        {"regular", Regular}, {"gate", Gate}, {"gate once", GateOnce}, {"named", Named}};
    if (!uses.contains(word)) Refuse("\"Use\" is regular, gate, gate once or named");
    return uses.at(word);
}

void Weigh(Pattern& pattern, const std::string& worlds, const Tables& tables) {
    if (worlds == "all") return pattern.Weights.fill(UsualWeight);
    size_t number = size_t(std::atoi(worlds.c_str()));
    // atoi stops at the first sign that is no digit, so the number is written out again and
    // compared: "3x" and "03" both read as 3 and are refused.
    bool isOnwards = worlds == fmt::format("{}+", number);
    if (number < 1 || number > tables.Worlds.size() || !(isOnwards || worlds == std::to_string(number)))
        Refuse("\"Worlds\" is \"all\", one such as \"3\", or all from one on, such as \"3+\"");
    size_t last = isOnwards ? tables.Worlds.size() : number;
    // Worlds count from 1. With five of them, "3+" gives the themes of 3, 4 and 5 a weight of 10,
    // and "3" gives that one 30; themes left out keep their 0.
    for (size_t i = number; i <= last; ++i)
        pattern.Weights[size_t(tables.Worlds[i - 1].Theme)] = isOnwards ? UsualWeight : OwnWeight;
}

// ---- things ----

void StandOn(Thing& thing, Passage::Foothold ground) {
    const Kind& kind = *thing.Kind;
    thing.BoxUp = ground.Normal;
    // With a lift of 5 and a height of 60, a centred kind is placed 35 above the ground and any
    // other 5, as its position is its foot.
    thing.Position = ground.Position + ground.Normal * (kind.Lift + (kind.IsCentred ? thing.Size.y / 2 : 0));
}

void StandAcross(Thing& thing, const Passage& shape) {
    constexpr float Buried = 20;  // at each end
    Vector2 foot = shape.On("floor", thing.Distance).Position, head = shape.On("ceiling", thing.Distance).Position;
    thing.BoxUp = glm::normalize(head - foot);
    // Replaces a height from the file: with 400 between floor and ceiling it becomes 440, and 20
    // at each end disappear in the solid.
    thing.Size.y = std::round(glm::distance(foot, head)) + 2 * Buried;
    thing.Position = thing.Kind->IsCentred ? (foot + head) / 2.f : foot - thing.BoxUp * Buried;
}

// `where` is an offset from the way, or the name of a surface.
void Put(Thing& thing, const Json& where, const Passage& shape, float extraAngle = 0) {
    if (where.is_number()) {
        thing.Position = shape.Place({thing.Distance, where.get<float>()});
        thing.BoxUp = shape.Way.Normal(thing.Distance);
    } else if (where == "across") {
        StandAcross(thing, shape);
    } else {
        StandOn(thing, shape.On(where, thing.Distance, thing.Kind->IsUpright ? 0 : thing.Size.x));
    }
    float standing = DegreesOf(thing.BoxUp) - 90;
    // The 720 keeps the sum positive for fmod, so -30 becomes 690 and then 330.
    thing.Angle = std::fmod(std::round((thing.Kind->IsUpright ? 0 : standing) + extraAngle) + 720, 360.f);
    float boxAngle = glm::radians(standing + extraAngle);
    thing.BoxUp = {-std::sin(boxAngle), std::cos(boxAngle)};
    thing.BoxCentre = thing.Position + thing.BoxUp * (thing.Kind->IsCentred ? 0 : thing.Size.y / 2);
}

// The kind's values hold until the file says otherwise. The thing keeps a pointer to its kind, so
// the tables must outlive the pattern.
Thing NewThing(const Kind& kind, float distance) {
    return {.Kind = &kind, .Distance = distance, .Size = kind.Size, .Wake = kind.Wake, .Settings = kind.Settings};
}

Thing ReadThing(const Json& source, const Passage& shape, const Tables& tables) {
    const Json& at = Need(source, "At");
    if (at.size() != 2 || !at[0].is_number()) Refuse("\"At\" is a distance, then an offset or a surface");
    Thing thing = NewThing(tables.KindOf(Need(source, "Is")), at[0]);
    thing.Difficulties = DifficultiesOfThing(source);
    if (source.contains("Size")) thing.Size = ToVector(source["Size"]);
    thing.IsFlipped = source.value("Flip", false);
    thing.Wake = source.value("Wake", thing.Wake);
    // After the size, since the box and the sinking into a hump depend on it; before the track,
    // which starts where the thing stands.
    Put(thing, at[1], shape, source.value("Angle", 0.f));

    if (source.contains("Track")) {
        thing.Walk = source["Track"];
        AllowOnly(thing.Walk, {"Through", "Speed", "Phase", "Wait", "Round", "Hop"});
        thing.Track.push_back(thing.Position);
        for (Vector2 place : ToVectors(Need(thing.Walk, "Through"))) thing.Track.push_back(shape.Place(place));
    }
    thing.Turn = source.value("Turn", Json());
    AllowOnly(thing.Turn,
              {"Speed", "RotateDegree", "WaitTime", "PingPong", "ForceUseTime", "AnchorPosX", "AnchorPosY"});

    Json settings = source;
    // What is left over goes into the record, over the kind's own settings. A key that gets a
    // meaning above must be added here too, or it would also be written out as a setting.
    for (const char* key : {"Is", "At", "In", "Size", "Flip", "Wake", "Angle", "Track", "Turn"}) settings.erase(key);
    thing.Settings.update(settings);
    return thing;
}

void ReadThings(Pattern& pattern, const Json& source, const Tables& tables) {
    Json things = source.value("Things", Json::array());
    if (source.contains("Crate")) things.push_back({{"Is", "crate"}, {"At", source["Crate"]}});
    if (source.contains("Chest")) things.push_back({{"Is", "chest"}, {"At", source["Chest"]}});
    for (const Json& thing : things) try {
            pattern.Things.push_back(ReadThing(thing, pattern.Shape, tables));
        } catch (const std::exception& error) {
            Refuse("{}: {}", thing.dump(), error.what());
        }
}

// An offset goes to the side of the way where the orbs are not.
Json AwayFromOrbs(const Json& where, float distance, const Json& source) {
    std::vector<Vector2> orbs = ToVectors(source.value("Orbs", Json::array()));
    if (!where.is_number() || orbs.empty()) return where;
    Vector2 nearest = std::ranges::min(orbs, {}, [&](Vector2 place) { return std::abs(place.x - distance); });
    // With the nearest orbs above the way, an offset of 80 turns into -80; with them on it or
    // below, it stays 80.
    return nearest.y > 0 ? Json(-where.get<float>()) : where;
}

void FillSpots(Pattern& pattern, const Json& source, const Tables& tables) {
    for (float distance : source.value("Spots", Json::array()))
        for (const auto& [name, kind] : tables.Kinds) {
            if (!kind.Mutator) continue;
            // The mutators' things share the spot, as each is limited to the difficulties of its
            // kind. The reference holds only until the next emplace_back.
            Thing& thing = pattern.Things.emplace_back(NewThing(kind, distance));
            thing.Difficulties = kind.Mutator;
            Put(thing, AwayFromOrbs(kind.SpotAt, distance, source), pattern.Shape);
        }
}

// ---- orbs ----

void ReadOrbs(Pattern& pattern, const Json& source) {
    constexpr float Level = 100;  // the row meets its neighbours straight
    const Passage& shape = pattern.Shape;
    float length = shape.Way.Length();
    std::vector<Vector2> places = ToVectors(source.value("Orbs", Json::array()));
    // Towards a closed end there is nothing to meet: the row ends where the file says.
    if (!shape.IsClosedBehind || places.empty()) places.insert(places.begin(), {{0, 0}, {Level, 0}});
    // An open way of 1000 with one place at 500 gets a row through 0, 100, 500, 900 and 1000, and
    // Along refuses a place outside the inner pair. Closed ahead, fewer than three places means
    // that the file gave none, and the row runs to the end after all.
    if (!shape.IsClosedAhead || places.size() < 3) places.insert(places.end(), {{length - Level, 0}, {length, 0}});
    pattern.Rows.push_back({shape.Along(places)});

    for (const Json& row : source.value("MoreOrbs", Json::array())) {
        AllowOnly(row, {"Through", "In", "Spacing"});
        Line line = shape.Along(ToVectors(Need(row, "Through")));
        pattern.Rows.push_back({line, DifficultiesOfThing(row), row.value("Spacing", 0.f)});
    }
}

// ---- scenery ----

// Strews things of a kind over the stretches of a line that face up (1) or down (-1), and are free.
void Strew(Pattern& pattern, const Kind& kind, const Line& line, float facing, float spacing, std::mt19937& chance) {
    constexpr float Flat = 0.8f, Elbowroom = 45;
    auto share = [&] { return float(chance() % 1000) / 1000; };
    // With a spacing of 200, the first try lies about 20 to 100 units in, and the next ones follow
    // about 110 to 290 apart.
    for (float at = spacing * (0.1f + 0.4f * share()); at < line.Length() - 10;
         at += spacing * (0.55f + 0.9f * share())) {
        Passage::Foothold ground{line.At(at), line.Normal(at)};
        auto isNear = [&](const Thing& other) { return other.DistanceTo(ground.Position) < Elbowroom; };
        // 0.8 lets through slopes of up to about 37 degrees. Scenery strewn before counts among
        // the things too.
        if (ground.Normal.y * facing < Flat || std::ranges::any_of(pattern.Things, isNear)) continue;
        if (pattern.Role == Pattern::Use::Regular && pattern.ObjectCount() >= Pattern::MostObjects) return;

        Thing thing = NewThing(kind, ground.Position.x);
        StandOn(thing, ground);
        thing.BoxCentre = thing.Position + ground.Normal * thing.Size.y / 2.f;
        // Half as slanted as the ground: it grows towards the light.
        float slant = DegreesOf(ground.Normal * facing) - 90;
        // A slant of -20 is halved to -10 and written as 350.
        thing.Angle = kind.IsUpright ? 0 : std::fmod(std::round(slant / 2) + 360, 360.f);
        thing.IsFlipped = share() < 0.5f;
        pattern.Things.push_back(thing);
    }
}

// By the pattern's name, so that it stays the same from build to build.
void StrewScenery(Pattern& pattern, const Tables& tables) {
    std::mt19937 chance(uint32_t(std::stoul(pattern.Id.substr(0, 8), nullptr, 16)));
    const Kind &prop = tables.KindOf("prop"), &hanging = tables.KindOf("hanging");
    // One generator serves all lines in turn, so another island also changes the scenery of floor
    // and ceiling. Where a regular pattern fills up, the ceiling is the first to go bare.
    for (const Line& island : pattern.Shape.Islands) Strew(pattern, prop, island, 1, 150, chance);
    Strew(pattern, prop, pattern.Shape.Floor, 1, 190, chance);
    Strew(pattern, hanging, pattern.Shape.Ceiling, -1, 480, chance);
}
}  // namespace

float Thing::DistanceTo(Vector2 point) const {
    Vector2 offset = point - BoxCentre;
    // Turned into the box's own axes. With a box of 40 by 60, a point 50 to the left of the centre
    // and 10 up comes out as 30 and -20 past the edges; the negative counts as 0, and the distance
    // is 30. Inside the box it is 0.
    Vector2 inBox(glm::dot(offset, LeftOf(BoxUp)), glm::dot(offset, BoxUp));
    return glm::length(glm::max(glm::abs(inBox) - Size / 2.f, 0.f));
}

Pattern Pattern::Read(const std::string& name, const Json& source, const Tables& tables) {
    AllowOnly(source, {"Use", "In", "Worlds", "Tight", "Way", "Floor", "Ceiling", "Islands", "Closed", "Orbs",
                       "MoreOrbs", "Things", "Crate", "Chest", "Spots"});
    Pattern pattern{name, Md5(name), ReadUse(source.value("Use", "regular"))};
    if (pattern.Role == Use::Regular) {
        pattern.Difficulties = ReadDifficulties(Need(source, "In"));
        Weigh(pattern, Need(source, "Worlds"), tables);
    } else if (source.contains("In") || source.contains("Worlds")) {
        Refuse("only regular patterns have \"In\" and \"Worlds\": the others serve everywhere");
    }
    // Named patterns keep weights of 0, and Themes makes up for it by giving them every theme.
    if (pattern.IsGate()) Weigh(pattern, "all", tables);
    bool servesMutators = pattern.Role == Use::Regular && (pattern.Difficulties & Mutators);
    if (servesMutators != source.contains("Spots")) Refuse("\"Spots\" and a + in \"In\" go together");

    pattern.IsTight = source.contains("Tight");
    pattern.Shape = Passage::Read(source);
    ReadOrbs(pattern, source);
    ReadThings(pattern, source, tables);
    FillSpots(pattern, source, tables);
    StrewScenery(pattern, tables);
    return pattern;
}

int Pattern::Themes() const {
    int themes = 0;
    for (size_t theme = 0; theme < Weights.size(); ++theme)
        if (Weights[theme] > 0 || Role == Use::Named) themes |= 1 << theme;
    return themes;
}

int Pattern::ObjectCount() const {
    constexpr int Frame = 5;  // entry, exit, floor, ceiling, the way
    int most = 0;
    // One bit at a time, as each difficulty may have its own things. Two islands, three rows and
    // twelve plain things make 5 + 2 + 3 + 12 = 22; a thing with both a wake and a track counts as
    // three.
    for (int difficulty = 1; difficulty < EveryDifficulty; difficulty <<= 1) {
        if (!(Difficulties & difficulty)) continue;
        int count = Frame + int(Shape.Islands.size());
        for (const OrbRow& row : Rows) count += (row.Difficulties & difficulty) != 0;
        for (const Thing& thing : Things) count += thing.Difficulties & difficulty ? thing.ObjectCount() : 0;
        most = std::max(most, count);
    }
    return most;
}

std::string Pattern::FileName() const {
    std::string fileName = Name + "_" + Id;
    std::ranges::replace(fileName, ' ', '_');
    return fileName;
}
