/*
 * Reads the tables of worlds and kinds and works out which templates each selector can spawn in
 * which themes. ReadWorlds must run before ReadKinds, because FindLooks walks the worlds to find
 * the looks of a kind. Errors are caught where a file or a line is read and refused again with its
 * name in front.
 */
#include "Tables.h"

namespace {
Path TemplateFile(const Path& content, const std::string& name) { return content / "templates" / (name + ".json"); }

std::string TemplateIdIn(const Path& file) try {
    Json nodes = ReadJson(file);
    // Only the first node is searched, and in it the first component that has the key.
    for (const Json& component : nodes.front())
        if (component.contains("TemplateId")) return component["TemplateId"];
    Refuse("its first node needs a \"TemplateId\" of its own");
} catch (const std::exception& error) {
    Refuse("{}: {}", file.string(), error.what());
}

Kind ReadKind(const std::string& name, const Json& line) try {
    AllowOnly(line, {"Selector", "Class", "Template", "Size", "Lift", "Centred", "Upright", "Hurts", "Wake",
                     "HeightKey", "Settings", "Tag", "Mutator", "SpotAt"});
    Kind kind{name};
    // "Template" wins when a line has both; a line with neither is refused for lacking "Selector".
    // Class is filled only for a line with "Selector", and that is what IsSelector goes by.
    kind.TemplateId = Need(line, line.contains("Template") ? "Template" : "Selector");
    if (line.contains("Selector")) kind.Class = line.value("Class", "Selector");
    kind.Size = ToVector(Need(line, "Size"));
    kind.Lift = line.value("Lift", 0.f);
    kind.IsCentred = line.value("Centred", false);
    kind.IsUpright = line.value("Upright", false);
    kind.Hurts = line.value("Hurts", false);
    // Only an explicit false forbids waking. A missing "Wake" is null, which differs from false,
    // so the kind can wake and its Wake is 0.
    kind.CanWake = line.value("Wake", Json()) != false;
    if (kind.CanWake) kind.Wake = line.value("Wake", 0.f);
    kind.HeightKey = line.value("HeightKey", "");
    kind.Settings = line.value("Settings", Json::object());
    kind.Tag = line.value("Tag", -1);
    kind.Mutator = line.value("Mutator", 0);
    kind.SpotAt = line.value("SpotAt", Json("floor"));
    return kind;
} catch (const std::exception& error) {
    Refuse("{}: {}", name, error.what());
}
}  // namespace

int Kind::Themes() const {
    int themes = 0;
    for (const Look& look : Looks) themes |= look.Themes;
    return themes;
}

void Tables::ReadWorlds(const Json& table) {
    for (const auto& [folder, themeName] : table.items()) {
        auto theme = std::ranges::find(ThemeNames, themeName.get<std::string>());
        if (theme == ThemeNames.end()) Refuse("there is no theme {}", themeName.dump());
        // The first world is taken as it is; a later one without a background borrows the first
        // one's folder but keeps its own theme. The order of the two tests matters, as front()
        // needs a world to be there.
        bool hasLook = Worlds.empty() || HasTemplate("worlds/" + folder + "/background");
        Worlds.push_back({hasLook ? folder : Worlds.front().Folder, int(theme - ThemeNames.begin())});
    }
    if (Worlds.empty()) Refuse("there is no world");
}

void Tables::ReadKinds(const Json& table) {
    for (const auto& [name, line] : table.items()) {
        Kind& kind = Kinds[name] = ReadKind(name, line);
        if (kind.IsSelector()) kind.Looks = FindLooks(name);
    }
}

// One for each theme at most: selectors draw without the seed, and an event must be the same for everybody.
std::vector<Look> Tables::FindLooks(const std::string& kind) const {
    // Keyed by template, so worlds that share one end up in a single look. If the first world has
    // theme 0, the second theme 1, and both fall back to hazards/, the bits are 1 | 2 | 1024 =
    // 1027, where 1024 is the tutorial.
    std::map<std::string, int> themesOfTemplate;
    for (const World& world : Worlds) {
        std::string own = fmt::format("worlds/{}/{}", world.Folder, kind);
        // A world's own template goes before the common one; with neither, the theme stays without
        // a look, and CheckLook refuses patterns that need it.
        std::string name = HasTemplate(own) ? own : "hazards/" + kind;
        if (!HasTemplate(name)) continue;
        themesOfTemplate[name] |= 1 << world.Theme;
        if (&world == &Worlds.front()) themesOfTemplate[name] |= 1 << TutorialTheme;
    }
    std::vector<Look> looks;
    for (const auto& [name, themes] : themesOfTemplate) {
        std::string id = TemplateIdIn(TemplateFile(Content, name));
        // WriteSelectors lists the looks by this id, so two of them must not share it.
        if (std::ranges::count(looks, id, &Look::TemplateId)) Refuse("two looks of {} have the id {}", kind, id);
        looks.push_back({name, id, themes});
    }
    return looks;
}

// The reference stays valid while other kinds are added, since a std::map does not move its
// entries.
const Kind& Tables::KindOf(const std::string& name) const {
    auto found = Kinds.find(name);
    if (found == Kinds.end()) Refuse("kinds.json knows no \"{}\"", name);
    return found->second;
}

bool Tables::HasTemplate(const std::string& name) const { return exists(TemplateFile(Content, name)); }
