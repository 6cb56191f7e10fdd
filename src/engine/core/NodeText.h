#pragma once
#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json.hpp>

#include "engine/core/ContentProblem.h"
#include "engine/core/Math.h"

namespace engine {

// A node as content files describe it, before any object is made. What one text takes over from
// another lies below it: values of later layers replace those of earlier ones.
struct NodeText {
    struct Layer {
        const nlohmann::ordered_json* Values;  // an object; lives as long as ContentFiles
        std::string_view File;
    };
    std::string Name;
    std::vector<Layer> Layers;
    std::vector<NodeText> Children;
    bool IsRemoved = false;  // takes a child of the same name away from what it is laid over

    void LayOver(NodeText over);
    NodeText* Find(std::string_view path);  // "Panel/Title" below this node, itself for an empty path
};

// Scene, template and style files, parsed while somebody holds a ContentFiles.
class ContentFiles {
public:
    ContentFiles();
    ~ContentFiles();

    // All nodes of one file in order; false when there is no such file.
    static bool Read(std::string_view path, std::vector<NodeText>& nodes);

    // What a name such as "popups/shop" or "rows/friend/Row/Icon" stands for: a file, one of its nodes
    // (the first unless the name goes on with another) and an object below it.
    struct Place {
        std::string_view File, Node, Below;
        explicit operator bool() const { return !Node.empty(); }
    };
    static Place Find(std::string_view folder, std::string_view name);
    static NodeText Read(const Place& place);  // of the node
    // "#RRGGBB", "#RRGGBBAA", "@ink" of styles/colors.json, or ["@ink", 0.5] with an alpha. Throws when it is none.
    static Color ReadColor(const nlohmann::ordered_json& value);

private:
    static NodeText Read(std::string_view name, const nlohmann::ordered_json& values, std::string_view file);
    static void TakeOver(NodeText& node, const nlohmann::ordered_json& from, std::string_view file);
};

}  // namespace engine
