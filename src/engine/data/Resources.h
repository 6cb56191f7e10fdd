#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/Asset.h"

namespace engine {

// A plain text of the content folder: ".json" or ".txt".
class TextAsset : public Asset {
public:
    std::string Text;
};

// Content by path, without extension, below the content folder. The same path serves as texture and
// as sprite. Missing is none, and remembered; paths that leave the folder are refused. Main thread only.
class Resources {
public:
    template <class T>
    static std::shared_ptr<T> Load(std::string_view path) {
        return std::dynamic_pointer_cast<T>(Load(typeid(T), path));
    }
    static std::shared_ptr<Asset> Load(std::type_index type, std::string_view path);
    static bool Exists(std::type_index type, std::string_view path);

    // How one kind of asset is read. `file` is the path that was found, `path` the one asked for.
    struct Kind {
        std::string Folder;                   // below content, such as "sounds"; may be empty
        std::vector<std::string> Extensions;  // tried in order, such as ".ogg"
        std::function<std::shared_ptr<Asset>(const std::string& file, std::string_view path)> Read;  // may throw
    };
    static void Register(std::type_index type, Kind kind);  // callable before main

    // For tools and the content check only, sorted; the game never lists folders.
    static std::vector<std::string> List(std::type_index type, std::string_view folder = {});
    static void LoadAll();  // every file whose folder or extension tells its kind
    // Where content is looked for: what the build made first, then the written files. None, or no call:
    // "content" beside the program and beside the program's folder. Forgets all that was loaded.
    static void SetRoots(std::vector<std::string> folders);
    static std::string FindFile(std::string_view relativePath);  // empty when absent or refused
    static std::string ReadFile(std::string_view relativePath);  // throws when absent
};

}  // namespace engine
