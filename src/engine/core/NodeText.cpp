/*
 * Turns JSON content files into trees of NodeText and resolves what nodes take over from templates
 * and styles. Read lays the bases down first and the node's own values and children last, so the
 * nearer text wins. Layers and places only point into the parsed trees, which a cache shared by
 * all ContentFiles keeps until the last of them is gone. Followed and Above go along with the
 * recursion, to stop circles and to name nodes in messages.
 */
#include "engine/core/NodeText.h"

#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

// ---- layers ----------------------------------------------------------------------------------------

void NodeText::LayOver(NodeText over) {
    Layers.insert(Layers.end(), over.Layers.begin(), over.Layers.end());
    for (NodeText& child : over.Children) {
        auto same =
            std::find_if(Children.begin(), Children.end(), [&](const NodeText& c) { return c.Name == child.Name; });
        // A removed child without a counterpart is kept with its mark, so it can still take that
        // child away when this node is laid over another.
        if (same == Children.end())
            Children.push_back(std::move(child));
        else if (child.IsRemoved)
            Children.erase(same);
        else
            same->LayOver(std::move(child));
    }
}

NodeText* NodeText::Find(std::string_view path) {
    if (path.empty()) return this;
    // For "Panel/Title" the child Panel looks for "Title", whose own search gets an empty path and
    // gives itself.
    size_t slash = std::min(path.find('/'), path.size());
    for (NodeText& child : Children)
        if (child.Name == path.substr(0, slash)) return child.Find(path.substr(std::min(slash + 1, path.size())));
    return nullptr;
}

// ---- files -----------------------------------------------------------------------------------------

namespace {
int Holders = 0;
// Entries of a map stay in place when others are added, which the views and pointers into names
// and trees rely on.
std::map<std::string, JsonTree, std::less<>>& Parsed() {
    static std::map<std::string, JsonTree, std::less<>> files;
    return files;
}
std::vector<std::string> Followed;  // names that `from` leads through, to notice a circle
std::string Above;                  // nodes above the one that is read, for messages

void Complain(std::string_view file, const std::string& node, std::string text) {
    ContentProblem::Report({std::string(file), Above + node, std::move(text)});
}

// For a child whose name is a path, "Face/Label". False when the path leads nowhere.
bool LayOverBelow(NodeText& node, NodeText over) {
    if (!node.Find(over.Name)) return false;
    const size_t slash = over.Name.rfind('/');
    // Not null, since the longer path was found. For "Face/Label" this is Face, and a holder with
    // the single child Label is laid over it, so that replacing and removing work as for direct
    // children.
    NodeText* parent = node.Find(over.Name.substr(0, slash));
    over.Name.erase(0, slash + 1);
    NodeText holder{parent->Name};
    holder.Children.push_back(std::move(over));
    parent->LayOver(std::move(holder));
    return true;
}

const std::pair<const std::string, JsonTree>& Parse(std::string_view path) {
    auto known = Parsed().find(path);
    if (known != Parsed().end()) return *known;
    JsonTree tree = JsonTree::object();
    try {
        tree = Json::Parse(Resources::ReadFile(path), path);
        if (!tree.is_object()) throw std::runtime_error("a file holds an object with nodes");
    } catch (const std::exception& error) {
        ContentProblem::Report({std::string(path), "", error.what()});
        // The empty object is cached too, so a broken file is reported once and not read again
        // while the cache lives.
        tree = JsonTree::object();
    }
    return *Parsed().emplace(path, std::move(tree)).first;
}
}  // namespace

ContentFiles::ContentFiles() { ++Holders; }
ContentFiles::~ContentFiles() {
    if (--Holders == 0) Parsed().clear();
}

bool ContentFiles::Read(std::string_view path, std::vector<NodeText>& nodes) {
    if (Resources::FindFile(path).empty()) return false;
    const auto& [file, tree] = Parse(path);
    // Hands on the cache's copy of the file name, because layers keep a view of it and the
    // caller's path may end sooner.
    for (const auto& [name, values] : tree.items()) nodes.push_back(Read(name, values, file));
    return true;
}

ContentFiles::Place ContentFiles::Find(std::string_view folder, std::string_view name) {
    // The longest part of the name that is a file.
    for (size_t end = name.size(); end != name.npos && end > 0; end = name.rfind('/', end - 1)) {
        // "rows/friend/Row/Icon" is tried whole, then as "rows/friend/Row", then as "rows/friend";
        // if that is the file, the rest is "Row/Icon": node Row, and Icon below it.
        std::string path = fmt::format("{}/{}.json", folder, name.substr(0, end));
        if (Resources::FindFile(path).empty()) continue;
        const auto& [file, tree] = Parse(path);
        if (tree.empty()) return {};
        std::string_view rest = name.substr(std::min(end + 1, name.size()));
        size_t slash = std::min(rest.find('/'), rest.size());
        auto node = tree.find(rest.substr(0, slash));
        // The rest does not begin with a node's name, so all of it is a path below the first node.
        // Below remains a view of the caller's name.
        if (node == tree.end()) return {file, tree.begin().key(), rest};
        return {file, node.key(), rest.substr(std::min(slash + 1, rest.size()))};
    }
    return {};
}

Color ContentFiles::ReadColor(const JsonTree& value) {
    bool hasAlpha = value.is_array() && value.size() == 2 && value[0].is_string();
    const JsonTree& name = hasAlpha ? value[0] : value;
    if (!name.is_string() || !name.get_ref<const std::string&>().starts_with('@')) return Json::FromTree<Color>(value);
    // Keeps the cache alive while `found` points into it, even if nobody else holds one.
    ContentFiles files;
    const JsonTree* found =
        Json::Member(Parse("styles/colors.json").second, name.get_ref<const std::string&>().substr(1));
    if (!found) throw std::runtime_error("no color " + name.get<std::string>());
    Color color = Json::FromTree<Color>(*found);
    return hasAlpha ? color.WithAlpha(Json::FromTree<float>(value[1])) : color;
}

NodeText ContentFiles::Read(const Place& place) {
    const auto& [file, tree] = Parse(place.File);
    // The node is not checked for: the place must come from a successful Find, with a ContentFiles
    // held since then.
    return Read(place.Node, *tree.find(place.Node), file);
}

NodeText ContentFiles::Read(std::string_view name, const JsonTree& values, std::string_view file) {
    NodeText node{std::string(name)};
    node.IsRemoved = values.is_null();
    if (values.is_string()) TakeOver(node, values, file);
    if (!values.is_object()) {
        if (!values.is_string() && !values.is_null())
            Complain(file, node.Name, "a node is an object, or the name of another");
        return node;
    }
    if (const JsonTree* from = Json::Member(values, "from")) TakeOver(node, *from, file);
    NodeText own{node.Name, {{&values, file}}};
    const JsonTree* children = Json::Member(values, "children");
    if (children && !children->is_object())
        Complain(file, node.Name, "children are an object: name, then node");
    else if (children) {
        size_t length = Above.size();
        Above += node.Name + "/";
        for (const auto& [child, text] : children->items()) {
            // A name with a slash reaches into what was taken over, not into siblings written
            // here. Those are laid on afterwards and win, whatever their order in the file.
            if (child.find('/') == child.npos)
                own.Children.push_back(Read(child, text, file));
            else if (!LayOverBelow(node, Read(child, text, file)))
                Complain(file, child, "what is taken over has no such node");
        }
        Above.resize(length);
    }
    node.LayOver(std::move(own));
    return node;
}

void ContentFiles::TakeOver(NodeText& node, const JsonTree& from, std::string_view file) {
    if (from.is_array()) {
        // Later entries lie over earlier ones, and may also remove their children.
        for (const JsonTree& one : from) TakeOver(node, one, file);
        return;
    }
    std::string name = from.is_string() ? from.get<std::string>() : from.dump();
    // Holds just the names being read now: if a takes over b and b takes over a, the second a
    // stops here, while using one name twice side by side is fine.
    if (std::find(Followed.begin(), Followed.end(), name) != Followed.end())
        return Complain(file, node.Name, name + " takes over itself");

    // A template hides a style of the same name.
    Place place = Find("templates", name);
    if (!place) place = Find("styles", name);
    if (!place) return Complain(file, node.Name, "no template or style " + name);
    Followed.push_back(name);
    // The base has its own file, so paths in messages start afresh there.
    std::string above = std::exchange(Above, "");
    NodeText base = Read(place);
    Above = above;
    Followed.pop_back();
    // The whole node was read, but only the part that the name leads to is laid on; the node keeps
    // its own name.
    if (NodeText* part = base.Find(place.Below))
        node.LayOver(std::move(*part));
    else
        Complain(file, node.Name, "no template or style " + name);
}

}  // namespace engine
