/*
 * Builds trees of scene objects from JSON content without waking them. A scene is made in steps
 * that a caller can spread over time: first the root trees, then their values. Templates are built
 * in one go and kept in shared tables, so later requests get the same tree until Clear destroys
 * it.
 */
#include "engine/core/SceneFile.h"

#include "engine/core/Log.h"
#include "engine/core/NodeText.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TreeBuilder.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {
struct Built {
    std::map<std::string, SceneObject*> Trees;                // by file and node
    std::map<std::string, SceneObject*, std::less<>> ByName;  // as asked for; none where there is none
};
Built& Templates() {
    static Built templates;
    return templates;
}

SceneObject* Build(const ContentFiles::Place& place) {
    // The reference stays valid if Fill adds further templates, because map insertions move no
    // element.
    SceneObject*& root = Templates().Trees[fmt::format("{}#{}", place.File, place.Node)];
    if (root) return root;
    TreeBuilder builder;
    root = builder.Make(ContentFiles::Read(place));  // known before its values, which may name it
    builder.Fill().Drain();
    return root;
}
}  // namespace

bool SceneFile::HasScene(std::string_view name) {
    return !Resources::FindFile(fmt::format("scenes/{}.json", name)).empty();
}

// The coroutine holds its own copy of the name, but roots is a reference and must outlive the last
// step.
Steps<float> SceneFile::BuildScene(std::string name, std::vector<SceneObject*>& roots) {
    ContentFiles files;
    std::vector<NodeText> nodes;
    ContentFiles::Read(fmt::format("scenes/{}.json", name), nodes);
    TreeBuilder builder;
    for (const NodeText& node : nodes) {
        roots.push_back(builder.Make(node));
        co_yield 0;
    }
    Steps<float> filling = builder.Fill();
    while (filling.Next()) co_yield *filling.Last();
}

SceneObject* SceneFile::Template(std::string_view name) {
    Built& all = Templates();
    if (auto known = all.ByName.find(name); known != all.ByName.end()) return known->second;
    ContentFiles files;
    ContentFiles::Place place = ContentFiles::Find("templates", name);
    SceneObject* found = place ? Build(place) : nullptr;
    if (found && !place.Below.empty()) found = found->Find(place.Below);
    if (!found && !ContentProblem::IsCollecting()) Log::Error("no template {}", name);
    // A failed search is kept as null too, so the next request returns early without reading
    // files.
    return all.ByName[std::string(name)] = found;
}

void SceneFile::Clear() {
    // Both tables are empty before the first Destroy. ByName only points into these trees.
    for (auto& [name, root] : std::exchange(Templates(), {}).Trees) Destroy(root);
}

}  // namespace engine
