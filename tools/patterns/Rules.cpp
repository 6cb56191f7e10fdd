/*
 * Checks patterns against what the ball can do and what a level needs, first each alone, then as a
 * set. CheckPattern tests the ground, the way, the orbs and the things in this order, then what
 * the pattern's role demands. A broken rule ends in Refuse, and the code behind it relies on
 * Refuse not returning. FindShortages differs: it refuses nothing and returns lines of text. The
 * limits come from one table, searched by difficulty bits.
 */
#include "Rules.h"

#include <set>

namespace {
// What the ball can be asked to do.
struct Limits {
    Difficulty Bit;
    const char* Name;
    float Passage, BendRadius, Slope;
    float Clearance;  // from the line of orbs to what hurts
};
// The rows must stay in order from the easiest to the hardest, since Easiest takes the first that
// matches.
constexpr Limits LimitsByDifficulty[] = {
    {Easy, "E", 400, 500, 20, 130},
    {Medium, "M", 340, 400, 30, 100},
    {Hard, "H", 280, 300, 45, 80},
    {Expert, "X", 240, 220, 55, 60},
};
constexpr float NarrowestPassage = 150;  // also for tight patterns
constexpr float ShortestRegular = 1400, LongestRegular = 2400;
constexpr size_t MostIslands = 2;
constexpr float OrbsToGround = 34;    // the ball takes them within this
constexpr float SafeEnds = 300;       // without damage
constexpr float EarliestFinal = 400;  // the exit before it must have been left
constexpr int FewestChoices = 6;      // five are alive, and cannot be chosen
constexpr float Probe = 20;

// None when only mutators are among them.
const Limits* Easiest(int difficulties) {
    // The first match is also the strictest: Medium | Expert gives the row of M, whose passage
    // must be 340 high, not 240. What suits the easiest difficulty then suits the harder ones.
    for (const Limits& limits : LimitsByDifficulty)
        if (difficulties & limits.Bit) return &limits;
    return nullptr;
}

void CheckCrossings(const Passage& shape) {
    std::vector<const Line*> solids = shape.Solids();
    // Starting k at i also tests each line against itself, so a single line that forms a loop is
    // found.
    for (size_t i = 0; i < solids.size(); ++i)
        for (size_t k = i; k < solids.size(); ++k)
            if (auto place = solids[i]->Crossing(*solids[k]))
                Refuse("the ground crosses itself near [{:.0f}, {:.0f}]", place->x, place->y);

    // The next pattern's ground stands there.
    float exit = shape.Way.Points().back().x;
    // The way's entry is at x = 0 and its exit at the x of its last point. The 0.1 leaves room for
    // rounding, and a closed end is exempt because ground may shut it off.
    for (const Line* solid : solids)
        for (Vector2 point : solid->Points())
            if ((point.x < -0.1f && !shape.IsClosedBehind) || (point.x > exit + 0.1f && !shape.IsClosedAhead))
                Refuse("the ground reaches beyond an end of the way, to [{:.0f}, {:.0f}]", point.x, point.y);
}

// Measures at steps along the way, against the easiest difficulty of the pattern. A tight pattern
// is only held to NarrowestPassage; slope and bends are not looked at.
void CheckWay(const Pattern& pattern) {
    const Line& way = pattern.Shape.Way;
    const Limits* limits = Easiest(pattern.Difficulties);
    if (!limits) Refuse("\"In\" needs one of E, M, H and X");
    for (float at : way.EvenSteps(Probe)) {
        // Rounded before comparing, so that the message never says 400 is less than 400: a height
        // of 399.6 passes for E, 399.4 is refused.
        float height = std::round(pattern.Shape.HeightAt(at));
        float least = pattern.IsTight ? NarrowestPassage : limits->Passage;
        if (height < least) Refuse("the passage is {} high at {:.0f}, and needs {}", height, at, least);
        if (pattern.IsTight) continue;

        float slope = std::abs(DegreesOf(way.Direction(at)));
        // Half a degree of tolerance matches the rounding in the message: in E, 20.4 degrees pass
        // and 20.6 are refused.
        if (slope > limits->Slope + 0.5f)
            Refuse("the way has {:.0f} degrees at {:.0f}; {} allows {}", slope, at, limits->Name, limits->Slope);
        if (way.RadiusAt(at) < limits->BendRadius)
            Refuse("the way bends with a radius of {:.0f} at {:.0f}; {} needs {}", way.RadiusAt(at), at, limits->Name,
                   limits->BendRadius);
    }
}

void CheckOrbs(const Pattern& pattern) {
    for (const OrbRow& row : pattern.Rows) {
        // A Spacing of 0 is let through, as it stands for no value given; the plan shows such a
        // row too.
        if (row.Spacing != 0 && row.Spacing < 30) Refuse("orbs stand at least 30 apart");
        for (Vector2 point : row.Line.Points())
            for (const Line* solid : pattern.Shape.Solids())
                if (solid->DistanceTo(point) < OrbsToGround)
                    Refuse("orbs run into the ground near [{:.0f}, {:.0f}]", point.x, point.y);
    }
}

// A selector's template is written later by WriteSelectors, so only a kind that is placed directly
// must have one already. A selector instead needs a look in every theme of the pattern.
void CheckLook(const Thing& thing, const Pattern& pattern, const Tables& tables) {
    const Kind& kind = *thing.Kind;
    if (!kind.IsSelector() && !tables.HasTemplate("objects/" + kind.TemplateId))
        Refuse("{} has no template objects/{}", thing.Label(), kind.TemplateId);
    // The bits of the pattern's themes that no look covers. With pattern themes 0b110 and looks
    // for 0b010, 0b100 is left; its lowest bit is number 2, so the message names Halloween.
    int without = kind.IsSelector() ? pattern.Themes() & ~kind.Themes() : 0;
    if (without)
        Refuse("{} has no look in the theme {}: it needs templates/hazards/{}.json, or one of that world's own",
               thing.Label(), ThemeNames[size_t(std::countr_zero(unsigned(without)))], kind.Name);
}

// Keeps damage away from both ends, and dangers that stand still away from the orbs.
void CheckDanger(const Thing& thing, const Pattern& pattern) {
    const Line& way = pattern.Shape.Way;
    // Half the box's width as seen along the way, so a tilted box counts with less. At 100, a
    // thing at distance 380 begins at 280, which is within SafeEnds and refused.
    float halfLength = std::abs(glm::dot(LeftOf(thing.BoxUp), way.Direction(thing.Distance))) * thing.Size.x / 2;
    if (thing.Distance - halfLength < SafeEnds || thing.Distance + halfLength > way.Length() - SafeEnds)
        Refuse("{} hurts within {} of an end", thing.Label(), SafeEnds);

    // What moves is passed by timing.
    const Limits* limits = Easiest(thing.Difficulties & pattern.Difficulties);
    // Without limits the thing shares no difficulty with the pattern except by mutator bits, so
    // there is no clearance to hold it to.
    if (!limits || !thing.Track.empty() || !thing.Turn.is_null()) return;
    float nearest = std::numeric_limits<float>::max();
    // Only the first row is measured, so the pattern must have one by now, and it should be the
    // line that the ball is meant to follow.
    for (Vector2 point : pattern.Rows.front().Line.Points()) nearest = std::min(nearest, thing.DistanceTo(point));
    if (std::round(nearest) < limits->Clearance)
        Refuse("{} is {:.0f} from the orbs; {} needs {}", thing.Label(), nearest, limits->Name, limits->Clearance);
}

void CheckThings(const Pattern& pattern, const Tables& tables) {
    // A set of names, so three dangers of one kind count once, while two kinds are refused below.
    std::set<std::string> easyDangers;
    for (const Thing& thing : pattern.Things) {
        CheckLook(thing, pattern, tables);
        if (!(thing.Difficulties & pattern.Difficulties)) Refuse("{} is in none of its difficulties", thing.Label());
        // Any value other than all the bits is taken to come from an "In".
        if (pattern.Role != Pattern::Use::Regular && thing.Difficulties != EveryDifficulty)
            Refuse("{} has \"In\", which only serves in regular patterns", thing.Label());
        // Waking needs either a kind that allows it or a track to move along.
        if (thing.Wake > 0 && !thing.Kind->CanWake && thing.Track.empty()) Refuse("{} cannot be woken", thing.Label());
        if (thing.Settings.value("Final", false) && thing.Distance < EarliestFinal)
            Refuse("a final gate stands at least {} behind the entry", EarliestFinal);
        if (!thing.Kind->Hurts) continue;
        CheckDanger(thing, pattern);
        // Both the thing and the pattern must include E; a danger that appears only in harder
        // difficulties does not count.
        if (thing.Difficulties & pattern.Difficulties & Easy) easyDangers.insert(thing.Kind->Name);
    }
    if (easyDangers.size() > 1) Refuse("in E one kind of danger is enough");
}

void RequireKind(const Pattern& pattern, const std::string& kind) {
    if (std::ranges::none_of(pattern.Things, [&](const Thing& thing) { return thing.Kind->Name == kind; }))
        Refuse("it needs a {}", kind);
}

// Rules for patterns that are drawn at random into a level; the other roles skip them. The length
// is rounded first, so 1399.6 passes as 1400.
void CheckRegular(const Pattern& pattern) {
    float length = std::round(pattern.Shape.Way.Length());
    if (length < ShortestRegular || length > LongestRegular)
        Refuse("the way is {} long, not {} to {}", length, ShortestRegular, LongestRegular);
    if (pattern.ObjectCount() > Pattern::MostObjects)
        Refuse("it has {} objects with its triggers and tracks, {} at most", pattern.ObjectCount(),
               Pattern::MostObjects);
    if (pattern.Shape.Islands.size() > MostIslands) Refuse("it has more than {} islands", MostIslands);
    RequireKind(pattern, "crate");
    RequireKind(pattern, "chest");
}
}  // namespace

// The way comes before the things, so that a pattern without any difficulty is refused for that,
// before its things are compared with its difficulties.
void CheckPattern(const Pattern& pattern, const Tables& tables) {
    bool isClosed = pattern.Shape.IsClosedBehind || pattern.Shape.IsClosedAhead;
    if (isClosed && pattern.Role != Pattern::Use::Named) Refuse("only a named pattern can be closed");
    CheckCrossings(pattern.Shape);
    CheckWay(pattern);
    CheckOrbs(pattern);
    CheckThings(pattern, tables);
    if (pattern.Role == Pattern::Use::Regular) CheckRegular(pattern);
    if (pattern.IsGate()) RequireKind(pattern, "gate");
}

void CheckSet(const std::vector<Pattern>& patterns) {
    // Each pattern also counts itself, so a name is taken twice only from 2 on.
    for (const Pattern& pattern : patterns)
        if (std::ranges::count(patterns, pattern.Name, &Pattern::Name) > 1) Refuse("two are called {}", pattern.Name);
    if (std::ranges::count(patterns, Pattern::Use::Gate, &Pattern::Role) != 1)
        Refuse("exactly one has \"Use\": \"gate\"; a second one would never be chosen");
}

// Counts the regular patterns for each pair of difficulty and theme, leaving out the tutorial.
// With five that serve E in Vape, the line for E names Vape; with six it does not. A theme with a
// weight of 0 does not count as served.
std::vector<std::string> FindShortages(const std::vector<Pattern>& patterns) {
    std::vector<std::string> shortages;
    for (const Limits& limits : LimitsByDifficulty) {
        std::string themes;
        for (size_t theme = 0; theme < TutorialTheme; ++theme) {
            auto serves = [&](const Pattern& pattern) {
                return pattern.Role == Pattern::Use::Regular && pattern.Weights[theme] &&
                       pattern.Difficulties & limits.Bit;
            };
            if (std::ranges::count_if(patterns, serves) < FewestChoices)
                themes += fmt::format(" {}", ThemeNames[theme]);
        }
        if (!themes.empty())
            shortages.push_back(fmt::format("fewer than {} patterns in {} for{}", FewestChoices, limits.Name, themes));
    }
    return shortages;
}
