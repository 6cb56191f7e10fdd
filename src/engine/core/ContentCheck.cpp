/*
 * Finds faults in content by building it for real and gathering what is reported on the way. Run
 * redirects ContentProblem into a list and turns logged errors into entries too, then loads the
 * resources, builds styles, templates and scenes, and calls the added checks. CheckNames looks up
 * the names in marked members through the function registered for their kind, and only while
 * problems are being collected.
 */
#include "engine/core/ContentCheck.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TreeBuilder.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {
// Created on first use, because Register and Add may run before main, when a plain global of this
// file might not exist yet.
std::map<std::string, std::function<bool(const std::string&)>, std::less<>>& Kinds() {
    static std::map<std::string, std::function<bool(const std::string&)>, std::less<>> kinds;
    return kinds;
}
std::vector<std::function<void()>>& Checks() {
    static std::vector<std::function<void()>> checks;
    return checks;
}

std::vector<NodeText> NodesOf(const std::string& path) {
    std::vector<NodeText> nodes;
    ContentFiles::Read(path + ".json", nodes);
    return nodes;
}

// Also those that nobody takes over yet.
void CheckStyles() {
    for (const std::string& path : Resources::List(typeid(TextAsset), "styles")) {
        if (path == "styles/colors" || path.starts_with("styles/text/")) continue;  // these hold no nodes
        for (const NodeText& node : NodesOf(path)) {
            TreeBuilder builder(TreeBuilder::Extent::Part);
            SceneObject* root = builder.Make(node);
            // The values must be filled in to the end before the tree goes, or their faults would
            // not show.
            builder.Fill().Drain();
            Destroy(root);
        }
    }
}

void CheckTemplates() {
    // From "templates/ui/rows" and a node "Row" comes "ui/rows/Row": the first folder is cut off.
    for (const std::string& path : Resources::List(typeid(TextAsset), "templates"))
        for (const NodeText& node : NodesOf(path))
            SceneFile::Template(path.substr(path.find('/') + 1) + "/" + node.Name);
}

void CheckScenes() {
    for (const std::string& path : Resources::List(typeid(TextAsset), "scenes")) {
        std::vector<SceneObject*> roots;
        SceneFile::BuildScene(path.substr(path.find('/') + 1), roots).Drain();
        for (SceneObject* root : roots) Destroy(root);
        SceneObjectAccess::FreeDestroyed();
    }
    for (const std::string& name : Scenes::Names())
        if (!SceneFile::HasScene(name)) ContentProblem::Report({"scenes.json", "", "no scene " + name});
}
}  // namespace

void ContentCheck::Add(std::function<void()> check) { Checks().push_back(std::move(check)); }

void ContentCheck::Register(std::string kind, std::function<bool(const std::string&)> exists) {
    Kinds()[std::move(kind)] = std::move(exists);
}

void ContentCheck::CheckNames(const FieldMarks& marks, const ValueType& type, void* value,
                              const std::function<void(std::string)>& report) {
    if (marks.Names.empty() || !ContentProblem::IsCollecting()) return;
    auto kind = Kinds().find(marks.Names);
    // An unregistered kind is itself a fault, as its names could not be looked up.
    if (kind == Kinds().end())
        return report(fmt::format("nobody has said which names of the kind \"{}\" exist", marks.Names));
    if (type.Kind == ValueKind::Text) {
        const std::string& name = *static_cast<const std::string*>(value);
        // An empty name counts as none given, and passes.
        if (!name.empty() && !kind->second(name)) report(fmt::format("no {} {}", marks.Names, name));
    } else if (type.ForEach) {
        // Lists and other containers are searched to any depth, with the marks of the member.
        type.ForEach(value, [&](const void*, void* element) { CheckNames(marks, *type.Element, element, report); });
    }
}

std::vector<ContentProblem> ContentCheck::Run() {
    std::vector<ContentProblem> problems;
    ContentProblem::Collect(&problems);
    // Some faults show only when a component looks at its values.
    int listener = Log::Listen([](const LogEntry& entry) {
        if (entry.Type != LogType::Information && entry.Type != LogType::Warning)
            ContentProblem::Report({"", "", entry.Message});
    });
    ContentFiles files;  // each is read once
    Resources::LoadAll();
    CheckStyles();
    CheckTemplates();
    CheckScenes();
    for (const std::function<void()>& check : Checks()) check();
    // Must come before the listener leaves and collecting ends, so that entries delivered here
    // still reach the list.
    Log::Deliver();
    Log::StopListening(listener);
    ContentProblem::Collect(nullptr);
    // Sorted by file, node and text, which also brings equal problems together, as unique drops
    // only neighbours.
    std::sort(problems.begin(), problems.end());
    problems.erase(std::unique(problems.begin(), problems.end()), problems.end());
    return problems;
}

}  // namespace engine
