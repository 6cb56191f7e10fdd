#include "engine/core/ContentCheck.h"

#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {
std::map<std::string, std::function<bool(const std::string&)>, std::less<>>& Kinds() {
    static std::map<std::string, std::function<bool(const std::string&)>, std::less<>> kinds;
    return kinds;
}
std::vector<std::function<void()>>& Checks() {
    static std::vector<std::function<void()>> checks;
    return checks;
}
}  // namespace

void ContentCheck::Add(std::function<void()> check) { Checks().push_back(std::move(check)); }

void ContentCheck::Register(std::string kind, std::function<bool(const std::string&)> exists) {
    Kinds()[std::move(kind)] = std::move(exists);
}

void ContentCheck::CheckNames(const Field& field, void* value, const std::function<void(std::string)>& report) {
    if (field.Marks.Names.empty() || !ContentProblem::IsCollecting()) return;
    auto kind = Kinds().find(field.Marks.Names);
    if (kind == Kinds().end())
        return ContentProblem::Report({"", "", fmt::format("nobody has said which names of the kind \"{}\" exist", field.Marks.Names)});
    auto check = [&](const std::string& name) {
        if (!name.empty() && !kind->second(name)) report(fmt::format("no {} {}", field.Marks.Names, name));
    };
    if (field.Type->Kind == ValueKind::Text) check(*static_cast<const std::string*>(value));
    else if (field.Type->Element && field.Type->Element->Kind == ValueKind::Text)
        field.Type->ForEach(value, [&](const void*, void* element) { check(*static_cast<const std::string*>(element)); });
}

std::vector<ContentProblem> ContentCheck::Run() {
    std::vector<ContentProblem> problems;
    ContentProblem::Collect(&problems);
    ContentFiles files;  // each is read once
    for (const std::string& path : Resources::List(typeid(TextAsset), "templates"))
        SceneFile::Template(path.substr(path.find('/') + 1));
    for (const std::string& path : Resources::List(typeid(TextAsset), "scenes")) {
        std::vector<SceneObject*> roots;
        SceneFile::BuildScene(path.substr(path.find('/') + 1), roots).Drain();
        for (SceneObject* root : roots) Destroy(root);
        SceneObjectAccess::FreeDestroyed();
    }
    for (const std::string& name : Scenes::Names())
        if (!SceneFile::HasScene(name))
            ContentProblem::Report({"scenes.json", "", "no scene " + name});
    for (const std::function<void()>& check : Checks()) check();
    ContentProblem::Collect(nullptr);
    std::sort(problems.begin(), problems.end());
    problems.erase(std::unique(problems.begin(), problems.end()), problems.end());
    return problems;
}

}  // namespace engine
