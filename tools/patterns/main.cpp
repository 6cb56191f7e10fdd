// patterns CONTENT BUILT PLANS
// Makes the files that the game builds its levels from, out of the short ones in CONTENT/patterns; see the README
// there.
#include <iostream>
#include <set>

#include "PatternFile.h"
#include "Plan.h"
#include "Rules.h"
#include "WorldFiles.h"
#include "backend/request/Contract.h"

namespace {
// Serves both as the folder below BUILT and as the path written into the lists, so the two cannot
// drift apart.
const std::string SetFolder = "patterns/built";

// False, and a line for the author, when the work is refused.
template <class Work>
bool Try(const Path& file, Work work) {
    // Only what derives from std::exception becomes a line for the author; anything else passes
    // through.
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        std::cerr << file.string() << ": " << error.what() << '\n';
        return false;
    }
}

// Patterns lie in the folders, tables beside them.
std::set<Path> SourceFiles(const Path& folder) {
    // The set sorts the paths. A directory is walked in no fixed order, and the patterns are
    // listed in the order they are read, so the output stays the same from run to run.
    std::set<Path> files;
    for (const Path& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.extension() == ".json" && file.parent_path() != folder) files.insert(file);
    return files;
}

// The file "low_bridge.json" gives the name "low bridge".
std::string NameOf(const Path& file) {
    std::string name = file.stem();
    std::ranges::replace(name, '_', ' ');
    return name;
}

void WriteList(const Path& file, int version, const Json& entries) {
    Json list{
        {"ClientVersion", version}, {"PatternsPath", entries.empty() ? "" : SetFolder}, {"PatternAssetDatas", entries}};
    WriteIfChanged(file, list.dump(1));
}

void WriteSet(const std::vector<Pattern>& patterns, const Path& built) {
    Json entries = Json::array();
    for (const Pattern& pattern : patterns) {
        std::string asset = SetFolder + "/" + pattern.FileName();
        WriteIfChanged(built / (asset + ".json"), PatternFile(pattern).dump());
        // Theme numbers, not bits: weights of 0, 3 and 1 give the list [1, 2].
        Json themes = Json::array();
        for (size_t theme = 0; theme < pattern.Weights.size(); ++theme)
            if (pattern.Weights[theme] > 0) themes.push_back(theme);
        entries.push_back({{"Themes", themes}, {"Asset", asset}});
    }
    WriteList(built / "patterns" / "Current.json", Backend::ClientVersion, entries);
    // The client version before this one gets a list without patterns.
    WriteList(built / "patterns" / "Previous.json", Backend::ClientVersion - 1, Json::array());
}
}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "usage: patterns CONTENT BUILT PLANS\n";
        return 2;
    }
    Tables tables{arguments[1]};
    Path folder = tables.Content / "patterns", built = arguments[2], plans = arguments[3];
    Path worlds = folder / "worlds.json", kinds = folder / "kinds.json";
    // Worlds come first, since reading the kinds looks for their templates in each world. Either
    // failure ends the run, as no pattern can be read without both tables.
    if (!Try(worlds, [&] { tables.ReadWorlds(ReadJson(worlds)); })) return 1;
    if (!Try(kinds, [&] { tables.ReadKinds(ReadJson(kinds)); })) return 1;

    bool isSound = true;
    std::vector<Pattern> patterns;
    for (const Path& file : SourceFiles(folder))
        isSound &= Try(file, [&] {
            // The reference holds only until the next emplace_back, which may move the vector's
            // contents; it must not be kept beyond this call.
            const Pattern& pattern = patterns.emplace_back(Pattern::Read(NameOf(file), ReadJson(file), tables));
            WriteIfChanged(plans / file.stem().concat(".svg"), PlanOf(pattern));  // also of one that is refused
            CheckPattern(pattern, tables);
        });
    // The set is checked only when every pattern passed alone. Until here nothing but plans has
    // been written, so a refused pattern leaves BUILT as it was.
    if (!isSound || !Try(folder, [&] { CheckSet(patterns); })) return 1;
    // Shortages are printed as advice and do not change the exit code.
    for (const std::string& shortage : FindShortages(patterns))
        std::cout << folder.string() << ": " << shortage << '\n';

    bool isWritten = Try(folder, [&] {
        WriteWorlds(tables, built);
        WriteSelectors(tables, built);
        WriteSet(patterns, built);
        // Must stay behind all the writers. When one of them throws, Try leaves before this line
        // and nothing is removed.
        for (const char* made : {"terrains", "templates", "patterns"}) RemoveUnwritten(built / made);
        RemoveUnwritten(plans);
    });
    return isWritten ? 0 : 1;
}
