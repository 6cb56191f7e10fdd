/*
 * Indexes the files below the content roots by relative path and loads assets from that index on
 * demand. A load goes from the asset's type to its registered Kind, then to a listed file by
 * folder, path and extension, then through the Kind's reader. Index and loaded assets share one
 * Content object, so setting roots drops both together. If no roots were set, the first lookup
 * lists the usual ones.
 */
#include "engine/data/Resources.h"

#include <filesystem>
#include <set>

#include <SDL_filesystem.h>

#include "engine/core/ContentProblem.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"

namespace engine {

namespace {

namespace fs = std::filesystem;

struct Content {
    std::unordered_map<std::string, std::string> Files;  // path below a root -> file; the first root wins
    // By type first, so that one path can hold a different asset for each type. The transparent
    // comparison lets a string_view be looked up without building a string.
    std::unordered_map<std::type_index, std::map<std::string, std::shared_ptr<Asset>, std::less<>>> Loaded;
    bool IsListed = false;
};
Content& TheContent() {
    static Content content;
    return content;
}

// Registrations run during static initialization, in no fixed order between source files. A local
// static is built by whichever caller comes first.
std::unordered_map<std::type_index, Resources::Kind>& Kinds() {
    static std::unordered_map<std::type_index, Resources::Kind> kinds;
    return kinds;
}

// Throws instead of returning an empty text, so that Load can report an unreadable file as a
// problem and an empty file stays valid.
std::string ReadWhole(const std::string& file) {
    if (std::optional<std::string> text = Files::Read(file)) return std::move(*text);
    throw std::runtime_error("cannot be read");
}

std::vector<std::string> UsualRoots() {
    // SDL's base path ends with a separator, so the folder names are appended directly. The string
    // belongs to the caller and goes back through SDL_free.
    std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetBasePath(), SDL_free);
    if (!folder) return {"build/content", "content"};
    return {std::string(folder.get()) + "content", std::string(folder.get()) + "../content"};
}

const std::unordered_map<std::string, std::string>& ListedFiles() {
    if (!TheContent().IsListed) Resources::SetRoots({});
    return TheContent().Files;
}

// Paths also come from servers and other players.
bool IsAllowed(std::string_view path) {
    bool isPlain = !path.empty() && path[0] != '/' && path.find('\\') == path.npos &&
                   std::none_of(path.begin(), path.end(), [](char c) { return (unsigned char)c < 32 || c == 127; });
    // Compares whole segments: "a/../b" is refused at its second one, while "a..b" passes.
    for (size_t start = 0; isPlain && start <= path.size();) {
        size_t end = std::min(path.find('/', start), path.size());
        isPlain = path.substr(start, end - start) != "..";
        start = end + 1;
    }
    if (!isPlain && !path.empty()) Log::WarningOnce("refused the content path {:?}", path);
    return isPlain;
}

using ListedFile = std::pair<const std::string, std::string>;
const ListedFile* FileOf(const Resources::Kind& kind, std::string_view path) {
    if (!IsAllowed(path)) return nullptr;
    std::string name = kind.Folder.empty() ? std::string(path) : kind.Folder + "/" + std::string(path);
    size_t length = name.size();
    for (const std::string& extension : kind.Extensions) {
        // Overwrites the extension tried before. Folder "sounds" and path "hit" give
        // "sounds/hit.ogg", then "sounds/hit.wav" if that is the next extension. The pointer
        // returned leads into the index and holds until SetRoots runs again.
        name.replace(length, name.npos, extension);
        auto found = ListedFiles().find(name);
        if (found != ListedFiles().end()) return &*found;
    }
    return nullptr;
}

const Resources::Kind& KindOf(std::type_index type) {
    auto found = Kinds().find(type);
    if (found == Kinds().end()) throw std::logic_error(std::string("no content of this kind: ") + type.name());
    return found->second;
}

const bool textsAreRegistered = [] {
    Resources::Register(typeid(TextAsset), {"", {".json", ".txt"}, [](const std::string& file, std::string_view) {
                                                auto text = std::make_shared<TextAsset>();
                                                text->Text = ReadWhole(file);
                                                return text;
                                            }});
    return true;
}();

}  // namespace

void Resources::Register(std::type_index type, Kind kind) { Kinds()[type] = std::move(kind); }

std::shared_ptr<Asset> Resources::Load(std::type_index type, std::string_view path) {
    ListedFiles();  // listing them forgets what was loaded
    // Stays valid when a reader loads assets of other types in turn, because a growing
    // unordered_map does not move its elements.
    auto& loaded = TheContent().Loaded[type];
    auto known = loaded.find(path);
    if (known != loaded.end()) return known->second;

    const Kind& kind = KindOf(type);
    const ListedFile* file = FileOf(kind, path);
    std::shared_ptr<Asset> asset;
    // Only a file that was found can get as far as throwing here, so `file` is not null in the
    // handler. An unregistered type throws earlier, from KindOf, and reaches the caller.
    try {
        if (file) asset = kind.Read(file->second, path);
        if (asset && asset->Name().empty()) asset->SetName(std::string(path));
    } catch (const std::exception& error) {
        ContentProblem::Report({file->first, "", error.what()});
    }
    // One that is missing or broken is remembered too, and not looked for again.
    return loaded[std::string(path)] = asset;
}

// Asks the index only: a file that exists may still fail to load.
bool Resources::Exists(std::type_index type, std::string_view path) { return FileOf(KindOf(type), path); }

std::vector<std::string> Resources::List(std::type_index type, std::string_view folder) {
    const Kind& kind = KindOf(type);
    std::string start = kind.Folder.empty() ? "" : kind.Folder + "/";
    std::string prefix = start + (folder.empty() ? "" : std::string(folder) + "/");
    // Sorts, and merges a path that is there with two extensions. For the folder "ui" of a kind in
    // "sounds", "sounds/ui/click.ogg" becomes "ui/click", which Load accepts as it is.
    std::set<std::string> paths;
    for (const auto& [name, file] : ListedFiles())
        for (const std::string& extension : kind.Extensions)
            if (name.starts_with(prefix) && name.ends_with(extension))
                paths.insert(name.substr(start.size(), name.size() - start.size() - extension.size()));
    return {paths.begin(), paths.end()};
}

void Resources::LoadAll() {
    for (const auto& [type, kind] : Kinds()) {
        // Such a kind, like TextAsset, would claim the JSON files of all folders, whatever they
        // are for.
        if (kind.Folder.empty() && kind.Extensions.front() == ".json") continue;
        for (const std::string& path : List(type)) Load(type, path);
    }
}

void Resources::SetRoots(std::vector<std::string> folders) {
    Content& content = TheContent();
    content = {};
    content.IsListed = true;
    if (folders.empty()) folders = UsualRoots();
    std::error_code error;
    for (const std::string& given : folders) {
        // Made absolute, so that the stored paths still hold if the working directory changes.
        fs::path folder = fs::absolute(given).lexically_normal();
        // The error is set anew for each root, so a folder that does not exist is passed over and
        // the next one is still walked.
        for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
            if (entry->is_regular_file(error))
                content.Files.try_emplace(entry->path().lexically_relative(folder).generic_string(),
                                          entry->path().string());
    }
}

// Unlike Load, this wants the full name below the root, extension included.
std::string Resources::FindFile(std::string_view relativePath) {
    if (!IsAllowed(relativePath)) return {};
    auto found = ListedFiles().find(std::string(relativePath));
    return found == ListedFiles().end() ? "" : found->second;
}

std::string Resources::ReadFile(std::string_view relativePath) {
    std::string file = FindFile(relativePath);
    if (file.empty()) throw std::runtime_error("no content file " + std::string(relativePath));
    return ReadWhole(file);
}

}  // namespace engine
