/*
 * Writes the files that are found by theme name or template id: a terrain and a background for
 * each world, and a selector template for each kind with looks. The tables must be read completely
 * before, because folders, themes and looks are taken from them as they stand. Everything goes
 * through WriteIfChanged.
 */
#include "WorldFiles.h"

#include "PatternFile.h"

namespace {
// Paths are returned without "art" and ".svg", though the file is looked up with both. Missing art
// is refused, except for "floor_ends", whose texture becomes null so that the list keeps four
// bands.
Json GroundOf(const World& world, const Path& content) {
    auto picture = [&](std::string_view name, bool isNeeded = true) -> Json {
        std::string path = fmt::format("worlds/{}/{}", world.Folder, name);
        if (exists(content / "art" / (path + ".svg"))) return path;
        if (isNeeded) Refuse("there is no art/{}.svg", path);
        return nullptr;
    };
    Json bands = Json::array();
    for (Json texture : {picture("ceiling"), picture("floor_begins"), picture("floor"), picture("floor_ends", false)})
        bands.push_back({{"Texture", texture}});
    return {{"Fill", picture("fill")}, {"Floors", bands}, {"FloorShader", "Contour"}};
}
}  // namespace

void WriteWorlds(const Tables& tables, const Path& built) {
    for (const World& world : tables.Worlds) {
        std::string theme = ThemeNames[size_t(world.Theme)];
        std::string ground = GroundOf(world, tables.Content).dump(1);
        WriteIfChanged(built / "terrains" / (theme + ".json"), ground);
        // The tutorial has no world of its own and gets the ground of the first, just as FindLooks
        // gives it the first one's looks.
        if (&world == &tables.Worlds.front()) WriteIfChanged(built / "terrains" / "Tutorial.json", ground);

        std::string name = "Background_" + theme;
        Json background{{name, fmt::format("worlds/{}/background", world.Folder)}};
        WriteIfChanged(built / "templates" / "backgrounds" / (name + ".json"), background.dump(1));
    }
}

void WriteSelectors(const Tables& tables, const Path& built) {
    for (const auto& [name, kind] : tables.Kinds) {
        // A kind that is placed directly already has its template, and a selector without looks
        // would have nothing to choose from.
        if (!kind.IsSelector() || kind.Looks.empty()) continue;
        Json candidates = Json::array();
        for (const Look& look : kind.Looks)
            candidates.push_back({{"ID", look.TemplateId},
                                  {"PatternObject", "template:" + look.Template},
                                  {"SpawnTags", TagOf(EveryDifficulty, look.Themes)}});
        // The tag joins all difficulty bits with the look's themes from bit 8 on: Themes of 3
        // gives 255 | 768 = 1023.
        Json selector{{"TemplateId", kind.TemplateId},
                      {"DefaultSize", {kind.Size.x, kind.Size.y}},
                      {"SelectableLevelObjects", candidates}};
        Json node{{"from", "selectors/" + kind.Class}, {kind.Class, selector}};
        WriteIfChanged(built / "templates" / "objects" / (kind.TemplateId + ".json"),
                       Json{{kind.TemplateId, node}}.dump(1));
    }
}
