/*
 * Draws a pattern as one SVG text, appended in layers so that later ones lie on top: solid ground,
 * the way, distance marks, orb rows, things and the title. PlanOf gathers these in a body first,
 * since the picture's bounds are known only after the points of the ground have been walked.
 * Stroke and Words take points with y upwards and turn them over while writing, so callers must
 * not do it themselves.
 */
#include "Plan.h"

namespace {
// In a drawing y runs downwards.
std::string Stroke(const std::vector<Vector2>& points, std::string_view style) {
    std::string text = "<polyline points='";
    for (Vector2 point : points) text += fmt::format("{:.0f},{:.0f} ", point.x, -point.y);
    return text + fmt::format("' {}/>\n", style);
}

std::string Words(Vector2 place, std::string_view words, std::string_view color) {
    return fmt::format("<text x='{:.0f}' y='{:.0f}' fill='{}'>{}</text>\n", place.x, -place.y, color, words);
}

// Adds nothing when all bits are set, else a blank and the letters: Easy | Hard is 10 and gives "
// EH".
std::string Letters(int difficulties) {
    if (difficulties == EveryDifficulty) return "";
    std::string letters = " ";
    for (auto [bit, letter] : {std::pair(Easy, 'E'), {Medium, 'M'}, {Hard, 'H'}, {Expert, 'X'}})
        if (difficulties & bit) letters += letter;
    return letters;
}

std::string Draw(const Thing& thing) {
    bool isScenery = thing.Kind->Name == "prop" || thing.Kind->Name == "hanging";
    // No bit outside Mutators is set, so the thing belongs to no difficulty; it gets a color of
    // its own and no label.
    bool isInSpot = (thing.Difficulties & ~Mutators) == 0;
    const char* color = isScenery ? "#6ED3B4" : isInSpot ? "#B8AFC7" : thing.Kind->Hurts ? "#F2545B" : "#2C73BF";
    Vector2 centre = thing.BoxCentre;
    Vector2 up = thing.BoxUp * thing.Size.y / 2.f, side = LeftOf(thing.BoxUp) * thing.Size.x / 2.f;
    std::string text = Stroke({centre - side - up, centre - side + up, centre + side + up, centre + side - up},
                              fmt::format("fill='{}' opacity='0.4'", color));
    if (!thing.Track.empty()) text += Stroke(thing.Track, fmt::format("stroke='{}' stroke-width='3'", color));
    if (!isScenery && !isInSpot) text += Words(centre, thing.Kind->Name + Letters(thing.Difficulties), color);
    return text;
}
}  // namespace

std::string PlanOf(const Pattern& pattern) {
    constexpr float Margin = 70, Mark = 200;
    const Passage& shape = pattern.Shape;
    // Starting from the origin keeps that point in the picture, wherever the ground lies.
    Vector2 low(0, 0), high(0, 0);
    std::string body;
    for (const Line* solid : shape.Solids()) {
        body += Stroke(solid->Points(), "stroke='#2B1A40' stroke-width='6'");
        for (Vector2 point : solid->Points()) {
            low = glm::min(low, point - Margin);
            high = glm::max(high, point + Margin);
        }
    }
    body += Stroke(shape.Way.Points(), "stroke='#B8AFC7' stroke-width='2'");
    for (float at = 0; at <= shape.Way.Length(); at += Mark)
        body += Words(shape.Way.At(at), fmt::format("{}", at), "grey");
    for (const OrbRow& row : pattern.Rows) {
        // Dashes of no length with round caps come out as dots, Spacing apart; a Spacing of 0 is
        // drawn as 60.
        std::string dots = fmt::format("stroke-dasharray='0 {}'", row.Spacing > 0 ? row.Spacing : 60);
        body += Stroke(row.Line.Points(), "stroke='#FFCB3D' stroke-width='20' stroke-linecap='round' " + dots);
    }
    for (const Thing& thing : pattern.Things) body += Draw(thing);
    std::string title = fmt::format("{}{}: {:.0f} long, {} objects", pattern.Name, Letters(pattern.Difficulties),
                                    shape.Way.Length(), pattern.ObjectCount());
    body += Words({low.x + 300, high.y - 35}, title, "black");

    Vector2 size = high - low;
    // With y turned over, the upper edge is -high.y: bounds from -100 to 500 give a top of -500
    // and a height of 600.
    return fmt::format("<svg xmlns='http://www.w3.org/2000/svg' viewBox='{0:.0f} {1:.0f} {2:.0f} {3:.0f}' fill='none' "
                       "font-family='sans-serif' font-size='26' text-anchor='middle'>\n"
                       "<rect x='{0:.0f}' y='{1:.0f}' width='{2:.0f}' height='{3:.0f}' fill='white'/>\n{4}</svg>\n",
                       low.x, -high.y, size.x, size.y, body);
}
