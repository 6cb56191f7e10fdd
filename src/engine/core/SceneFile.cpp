#include "engine/core/SceneFile.h"

#include "engine/core/Log.h"
#include "engine/core/NodeText.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TreeBuilder.h"

namespace engine {

namespace {
struct Built {
    std::map<std::string, SceneObject*> Trees;                   // by file and node
    std::map<std::string, SceneObject*, std::less<>> ByName;     // as asked for; none where there is none
};
Built& Templates() {
    static Built templates;
    return templates;
}

SceneObject* Build(const ContentFiles::Place& place) {
    SceneObject*& root = Templates().Trees[fmt::format("{}#{}", place.File, place.Node)];
    if (root) return root;
    TreeBuilder builder;
    root = builder.Make(ContentFiles::Read(place));  // known before its values, which may name it
    builder.Fill();
    return root;
}
}  // namespace

bool SceneFile::BuildScene(std::string_view name, std::vector<SceneObject*>& roots) {
    ContentFiles files;
    std::vector<NodeText> nodes;
    if (!ContentFiles::Read(fmt::format("scenes/{}.json", name), nodes)) return false;
    TreeBuilder builder;
    for (const NodeText& node : nodes) roots.push_back(builder.Make(node));
    builder.Fill();
    return true;
}

SceneObject* SceneFile::Template(std::string_view name) {
    Built& all = Templates();
    if (auto known = all.ByName.find(name); known != all.ByName.end()) return known->second;
    ContentFiles files;
    ContentFiles::Place place = ContentFiles::Find("templates", name);
    SceneObject* found = place ? Build(place) : nullptr;
    if (found && !place.Below.empty()) found = found->Find(place.Below);
    if (!found) Log::Error("no template {}", name);
    return all.ByName[std::string(name)] = found;
}

void SceneFile::Clear() {
    for (auto& [name, root] : std::exchange(Templates(), {}).Trees) Destroy(root);
}

}  // namespace engine
