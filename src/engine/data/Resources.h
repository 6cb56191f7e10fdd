#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/Asset.h"

namespace engine {

// A plain text of the content folder.
class TextAsset : public Asset {
public:
    std::string Text;
};

// Content by path, without extension, below the content folder. The same path serves as texture and
// as sprite. Missing is none, remembered and cheap; paths that leave the folder are refused.
class Resources {
public:
    template <class T> static std::shared_ptr<T> Load(std::string_view path) {
        return std::dynamic_pointer_cast<T>(Load(typeid(T), path));
    }
    static std::shared_ptr<Asset> Load(std::type_index type, std::string_view path);
    static bool Exists(std::type_index type, std::string_view path);

    // How one kind of asset is read. `file` is the path that was found, `path` the one asked for.
    struct Kind {
        std::string Folder;                   // below content, such as "sounds"
        std::vector<std::string> Extensions;  // tried in order, such as ".ogg"
        std::function<std::shared_ptr<Asset>(const std::string& file, std::string_view path)> Read;
    };
    static void Register(std::type_index type, Kind kind);

    // For tools and the content check only; the game never lists folders.
    static std::vector<std::string> List(std::type_index type, std::string_view folder = {});
    // Where content is looked for: what the build made first, then the written files.
    static void SetRoots(std::vector<std::string> folders);
    static std::string FindFile(std::string_view relativePath);  // empty when absent or refused
};

}  // namespace engine
