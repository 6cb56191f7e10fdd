/*
 * Builds trees of objects from node texts in two passes. Make creates an object, sets its own
 * properties, attaches its components and recurses into the children, while _byName and _parts
 * collect what was made. Fill then reads the values of each part, layer by layer, and binds
 * references that no layer mentioned. Values pass from Read through Json::FromTree, which comes
 * back to ReadSpecially for the kinds handled here; references among them are looked up from _node
 * by Nearest. _node, _file and _place say what is being read and have to be set before anything is
 * reported.
 */
#include "engine/core/TreeBuilder.h"

#include "engine/core/ContentCheck.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/data/NamedEntry.h"
#include "engine/data/Resources.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

namespace engine {

namespace {

constexpr std::string_view TemplateMark = "template:";

// The capital letter alone tells a component from a property of the object itself; an empty key
// counts as neither.
bool IsComponentKey(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

std::string PathOf(const SceneObject* object) {
    return object->Parent() ? PathOf(object->Parent()) + "/" + object->Name() : object->Name();
}

// Adds to the place in the messages while a member is read.
struct Within {
    // Cuts back to the old length when it goes out of scope, also on an exception. With "Image" in
    // place, "Sprite" makes "Image.Sprite", and the end leaves "Image" again. Instances must
    // therefore nest strictly.
    std::string& Place;
    size_t Length;
    Within(std::string& place, std::string_view member) : Place(place), Length(place.size()) {
        if (!place.empty()) place += '.';
        place += member;
    }
    ~Within() { Place.resize(Length); }
};

// Follows the last child down to a leaf. As children are made after their parents and in order,
// this is the object below that was made last, and Nearest takes its Id as the upper end of a
// subtree.
const SceneObject& LastBelow(const SceneObject& object) {
    return object.ChildCount() ? LastBelow(*object.Children().back()) : object;
}
// `to` must lie at or below `from`, or the walk runs past the root. With no `from` the walk ends
// above the root, so a root counts as one step.
int StepsDown(const SceneObject* from, const SceneObject* to) {
    return to == from ? 0 : 1 + StepsDown(from, to->Parent());
}

// What a call of this name on the object takes; none when nothing on it has such an operation.
const ValueType* ArgumentOf(const ClassInfo& type, std::string_view name) {
    // A true operation wins over a field. Without one, "SetVolume" is taken as setting the field
    // "Volume", and the type of that field is the argument.
    if (auto operation = type.FindOperation(name, nullptr)) return operation.Item->Argument;
    if (!name.starts_with("Set")) return nullptr;
    auto field = type.FindField(name.substr(3), nullptr);
    return field ? field.Item->Type : nullptr;
}
const ValueType* ArgumentOf(const SceneObject& object, std::string_view name) {
    // The object's own class is asked first, then its components in their order; the first that
    // knows the name decides.
    const ValueType* found = ArgumentOf(SceneObject::Class(), name);
    for (const Component* component : object.Components())
        if (!found) found = ArgumentOf(component->Class(), name);
    return found;
}

}  // namespace

// ---- objects ---------------------------------------------------------------------------------------

SceneObject* TreeBuilder::Make(const NodeText& text, SceneObject* parent) {
    SceneObject* object = SceneObjectAccess::Make(text.Name, true);
    // Adopted before anything is read, since messages give the path through the parents and
    // MakeComponents looks at the parent for a canvas or rectangle.
    if (parent) SceneObjectAccess::Adopt(*object, *parent);
    _node = object;
    for (const NodeText::Layer& layer : text.Layers) SetNodeValues(*object, layer);
    // Entered after the object's values are set, so under the name it has by then, and before its
    // children, which keeps each list in the order of making. The binary search in Nearest depends
    // on that order.
    _byName[object->Name()].push_back(object);
    MakeComponents(*object, text);
    for (const NodeText& child : text.Children) {
        // Making the child before this one has moved _node and _file to that child, so both are
        // set anew for each.
        _node = object;
        _file = text.Layers.back().File;
        if (!child.IsRemoved)
            Make(child, object);
        else
            Report("there is no " + child.Name + " to take away");
    }
    return object;
}

void TreeBuilder::SetNodeValues(SceneObject& object, const NodeText::Layer& layer) {
    _file = layer.File;
    for (const auto& [key, value] : layer.Values->items()) {
        // Components are left to MakeComponents, and children come from the node text and not from
        // here.
        if (IsComponentKey(key) || key == "from" || key == "children") continue;
        Within within(_place, key);
        auto property = SceneObject::Class().FindProperty(key, &object);
        if (property && !property.Item->Marks.Ignored)
            ReadProperty(value, *property.Item, &object);
        else
            Report("an object has no such property");
    }
}

void TreeBuilder::MakeComponents(SceneObject& object, const NodeText& text) {
    std::vector<Part> parts;
    // Everything below a canvas has a rectangle.
    const SceneObject* parent = object.Parent();
    // Put first with no values of its own. A "Rectangle" in a layer joins this part instead of
    // adding a second, and a null there takes it away.
    if (parent && (parent->Rectangle() || parent->Get<Canvas>())) parts.push_back({nullptr, "Rectangle", {}});
    for (const NodeText::Layer& layer : text.Layers)
        for (const auto& [key, value] : layer.Values->items()) {
            if (!IsComponentKey(key)) continue;
            auto same =
                std::find_if(parts.begin(), parts.end(), [&, k = key](const Part& part) { return part.Key == k; });
            if (value.is_null()) {
                // A null removes what earlier layers gave, values included. If a later layer names
                // the component again, it starts afresh at the end of the list.
                if (same != parts.end()) parts.erase(same);
                continue;
            }
            if (same == parts.end()) same = parts.insert(same, {nullptr, key, {}});
            // Layers pile up in their order, so a later one overwrites what an earlier one sets.
            // Only the address of the value is kept: the JSON trees must live until Fill is
            // through.
            same->Values.push_back({&value, layer.File});
        }
    for (Part& part : parts) {
        // "AudioSource#Engine" looks up the class "AudioSource". Without a mark, find gives npos
        // and the whole key is the name.
        const ClassInfo* type = Registry::FindClass(std::string_view(part.Key).substr(0, part.Key.find('#')));
        if (type && type->IsComponent) part.Target = SceneObjectAccess::Attach(object, *type);
        // Only parts with a component enter the list; Fill, FillPart and FindObject use Target
        // without a check.
        if (part.Target)
            _parts.push_back(std::move(part));
        else
            _file = part.Values.front().File, Report("no component " + part.Key);
    }
}

Steps<float> TreeBuilder::Fill() {
    for (size_t i = 0; i < _parts.size(); ++i) {
        FillPart(_parts[i]);
        // Hands back control after each part. Four parts give 0, 0.25, 0.5 and 0.75, so the end
        // shows in the sequence running out and not in a share of 1. The builder must outlive the
        // sequence, which works on its members.
        co_yield float(i) / float(_parts.size());
    }
    // Waits for the last part, so that no component is told it is loaded while others still lack
    // their values.
    for (const Part& part : _parts) SceneObjectAccess::TellLoaded(*part.Target);
}

void TreeBuilder::FillPart(const Part& part) {
    _node = &part.Target->Node();
    // Cleared for each part but not for each layer: a reference set in any layer must not be bound
    // by name afterwards.
    _mentioned.clear();
    Within within(_place, part.Key);
    const ClassInfo& type = part.Target->Class();
    void* owner = type.FromObject(part.Target);
    for (const NodeText::Layer& layer : part.Values) {
        _file = layer.File;
        ReadMembers(*layer.Values, type, owner);
    }
    BindLeftOut(type, owner);
}

// ---- members ---------------------------------------------------------------------------------------

void TreeBuilder::ReadMembers(const JsonTree& values, const ClassInfo& type, void* owner) {
    if (!values.is_object()) return Report("expected an object");
    for (const auto& [key, value] : values.items()) {
        Within within(_place, key);
        ReadMember(key, value, type, owner);
    }
}

void TreeBuilder::ReadMember(std::string_view key, const JsonTree& value, const ClassInfo& type, void* owner) {
    // Goes from the class itself to its bases, so a derived member hides one of the same key
    // further up. The address moves along through ToBase, because the tables of a base expect the
    // address of that base.
    for (const ClassInfo* declaring = &type; declaring; declaring = declaring->Base) {
        for (const Field& field : declaring->Fields)
            if (field.JsonKey() == key && !field.Marks.Ignored) return ReadField(value, field, field.Address(owner));
        for (const Property& property : declaring->Properties) {
            std::string_view name = property.Name;
            // A property "IsOpen" answers to "IsOpen" and to "Open".
            if (name.starts_with("Is") && name != key) name.remove_prefix(2);
            if (name == key && property.Set && !property.Marks.Ignored) return ReadProperty(value, property, owner);
        }
        if (declaring->Base) owner = declaring->ToBase(owner);
    }
    Report("no such value");
}

void TreeBuilder::ReadField(const JsonTree& value, const Field& field, void* target) {
    // Noted before reading and whatever the value is, so that an explicit null stays empty and
    // BindLeftOut passes it by.
    if (field.Type->Kind == ValueKind::Reference) _mentioned.push_back(target);
    // An object names single entries of such a list and leaves the others alone; any other value
    // is read as the field's type.
    if (value.is_object() && field.Marks.IndexedBy != typeid(void))
        ReadEntries(value, field, target);
    else
        Read(value, *field.Type, target);
    CheckNames(field.Marks, *field.Type, target);
}

void TreeBuilder::ReadProperty(const JsonTree& value, const Property& property, void* owner) {
    // The value passes through a temporary, so the property's own address serves as the mark that
    // BindLeftOut looks for.
    if (property.Type->Kind == ValueKind::Reference) _mentioned.push_back(&property);
    std::shared_ptr<void> read = property.Type->Make();
    // Starts from the present value: a record that gives one member keeps the rest, and the setter
    // gets something sensible even if reading fails.
    property.Get(owner, read.get());
    Read(value, *property.Type, read.get());
    CheckNames(property.Marks, *property.Type, read.get());
    try {
        property.Set(owner, read.get());
    } catch (const std::exception& error) {
        Report(error.what());
    }
}

// A list with one entry for each value of an enumeration, by their names.
void TreeBuilder::ReadEntries(const JsonTree& values, const Field& field, void* target) {
    for (const auto& [key, value] : values.items()) {
        Within within(_place, key);
        if (void* entry = NamedEntry(field, target, key))
            Read(value, *field.Type->Element, entry);
        else
            Report("no such entry");
    }
}

// ---- values ----------------------------------------------------------------------------------------

void TreeBuilder::Read(const JsonTree& value, const ValueType& type, void* target) {
    try {
        // The reader gets its turn before the usual reading. True from ReadSpecially means that
        // the value is dealt with, errors included; false leaves it to Json.
        Json::FromTree(value, type, target, nullptr, &_reader);
    } catch (const std::exception& error) {
        Report(error.what());
    }
}

bool TreeBuilder::ReadSpecially(const JsonTree& value, const ValueType& type, void* target) {
    switch (type.Kind) {
        case ValueKind::Reference: ReadReference(value, type, target); return true;
        case ValueKind::Asset: ReadAsset(value, type, target); return true;
        case ValueKind::Binding: ReadBinding(value, *static_cast<Binding*>(target)); return true;
        case ValueKind::Color: *static_cast<Color*>(target) = ContentFiles::ReadColor(value); return true;
        case ValueKind::Vector2:
        case ValueKind::Vector3:
        case ValueKind::Vector4:
            if (!value.is_number()) return false;  // one number stands for all
            // For a Vector3 the number 2 gives (2, 2, 2).
            std::fill_n(static_cast<float*>(target), type.Size / sizeof(float), value.get<float>());
            return true;
        case ValueKind::Enumeration: ReadEnumeration(value, type, target); return true;
        case ValueKind::Record: ReadRecord(value, type, target); return true;
        case ValueKind::SharedRecord:
        case ValueKind::Optional:
        case ValueKind::List:
        case ValueKind::Map: return false;  // their elements come back here
        default: ReadPlain(value, type, target); return true;
    }
}

// Reported here and not by the caller, so that what follows in the same list is read too.
void TreeBuilder::ReadPlain(const JsonTree& value, const ValueType& type, void* target) {
    try {
        // Called without the reader; with it, ReadSpecially would be asked about the same value
        // again without end.
        Json::FromTree(value, type, target);
    } catch (const std::exception& error) {
        Report(error.what());
    }
}

// A list sets several flags.
void TreeBuilder::ReadEnumeration(const JsonTree& value, const ValueType& type, void* target) {
    if (!value.is_array()) return ReadPlain(value, type, target);
    int64_t all = 0;
    for (const JsonTree& flag : value) {
        // Reset for each flag, so that one that cannot be read does not repeat the one before.
        // Flags of 1 and 4 add up to 5, and an empty list gives 0.
        type.SetNumber(target, 0);
        ReadPlain(flag, type, target);
        all |= type.GetNumber(target);
    }
    type.SetNumber(target, all);
}

void TreeBuilder::ReadRecord(const JsonTree& value, const ValueType& type, void* target) {
    if (type.Cpp == typeid(Rect)) {
        Vector4 numbers(0, 0, 0, 0);  // x, y, width, height
        // Read as a vector, so the list [10, 20, 100, 50] puts a rectangle of 100 by 50 at (10,
        // 20), and a single number fills all four. The zeros remain if nothing can be read.
        Read(value, TypeOf<Vector4>(), &numbers);
        *static_cast<Rect*>(target) = {{numbers.x, numbers.y}, {numbers.z, numbers.w}};
    } else if (const ClassInfo* record = type.Class()) {
        ReadMembers(value, *record, target);
    } else {
        Report("the game has no table for " + type.Name());
    }
}

void TreeBuilder::ReadAsset(const JsonTree& value, const ValueType& type, void* target) {
    if (value.is_null()) {
        type.SetAsset(target, nullptr);
    } else if (!value.is_string()) {
        // Anything but a path or null describes the asset in place: a new one is made in the
        // target and its content read from the value. Types without MakeAsset accept only paths.
        if (void* made = type.MakeAsset ? type.MakeAsset(target) : nullptr)
            Read(value, *type.Element, made);
        else
            Report("expected the path of a " + type.Name());
    } else {
        const std::string& path = value.get_ref<const std::string&>();
        std::shared_ptr<Asset> asset = Resources::Load(type.AssetClass, path);
        // An asset that loads but is refused by SetAsset gets the same message as one that is not
        // there.
        if (!asset || !type.SetAsset(target, asset)) Report(fmt::format("no {} {}", type.Name(), path));
    }
}

// ---- references ------------------------------------------------------------------------------------

void TreeBuilder::ReadReference(const JsonTree& value, const ValueType& type, void* target) {
    // Emptied first, so that a failed search does not leave the object of an earlier layer behind.
    type.SetObject(target, nullptr);
    if (value.is_null()) return;
    if (!value.is_string()) return Report("expected the name of an object");
    std::string_view name = value.get_ref<const std::string&>();
    // SetReference is test and assignment in one: the first object it accepts is already stored
    // when the search ends.
    if (FindObject(name, [&](Object& found) { return SetReference(type, target, &found); })) return;
    std::string text = fmt::format("no {} {}", type.Name(), name);
    // A template does not belong to the tree, so its absence is reported for a mere part as well.
    name.starts_with(TemplateMark) ? Report(text) : ReportMissing(text);
}

template <class F>
Object* TreeBuilder::FindObject(std::string_view name, F fits) const {
    if (name.starts_with(TemplateMark)) {
        SceneObject* found = SceneFile::Template(name.substr(TemplateMark.size()));
        return found && fits(*found) ? found : nullptr;
    }
    size_t mark = name.find('#');
    if (mark == name.npos) return Nearest(name, fits);
    Component* labelled = nullptr;
    // "Radio#Engine" looks for an object "Radio" that has a part whose key ends with "#Engine". An
    // object without one is turned down and the search goes on. An empty name before the mark
    // means the current object. If several parts of one object fit, the last is taken.
    Nearest(name.substr(0, mark), [&](SceneObject& object) {
        for (const Part& part : _parts)
            if (&part.Target->Node() == &object && part.Key.ends_with(name.substr(mark)) && fits(*part.Target))
                labelled = part.Target;
        return labelled != nullptr;
    });
    return labelled;
}

template <class F>
SceneObject* TreeBuilder::Nearest(std::string_view path, F fits) const {
    // `fits` may store the object it accepts, so it is called only on real candidates, and the
    // search stops at the first success.
    if (path.empty() || path == ".") return fits(*_node) ? _node : nullptr;
    if (path == "..") return _node->Parent() && fits(*_node->Parent()) ? _node->Parent() : nullptr;
    size_t slash = std::min(path.find('/'), path.size());
    auto named = _byName.find(std::string(path.substr(0, slash)));
    if (named == _byName.end()) return nullptr;

    // Parents are made before their children, so all that lies below an object is one piece of the list.
    const std::vector<SceneObject*>& all = named->second;
    auto place = [&](uint64_t id) {
        return std::lower_bound(all.begin(), all.end(), id,
                                [](const SceneObject* o, uint64_t i) { return o->Id() < i; });
    };
    // An empty range at the end of the list: in the first round nothing counts as tried.
    auto triedFrom = all.end(), triedTo = all.end();
    for (const SceneObject* above = _node;; above = above->Parent()) {
        // Say objects of this name have the Ids 3, 9 and 14. Below an object 8 whose last
        // descendant is 10, the range holds only 9. One level up, with Ids 2 to 12, it holds 3 and
        // 9, and 9 is skipped as tried. The round without an object above takes in the whole list,
        // and so the other roots.
        auto from = above ? place(above->Id()) : all.begin();
        auto to = above ? place(LastBelow(*above).Id() + 1) : all.end();
        std::vector<std::pair<int, SceneObject*>> candidates;  // with the steps down to them
        for (auto object = from; object != to; ++object)
            if (object < triedFrom || object >= triedTo) candidates.push_back({StepsDown(above, *object), *object});
        // Fewer steps down come first; at equal depth the stable sort keeps the order of making.
        std::stable_sort(candidates.begin(), candidates.end(),
                         [](const auto& a, const auto& b) { return a.first < b.first; });
        for (auto& [steps, object] : candidates) {
            // Only the first name of a path is searched for. In "Panel/Title" a nearer "Panel"
            // without a "Title" is passed over for the next one.
            SceneObject* found = slash == path.size() ? object : object->Find(path.substr(slash + 1));
            if (found && fits(*found)) return found;
        }
        if (!above) return nullptr;
        triedFrom = from, triedTo = to;
    }
}

void TreeBuilder::BindLeftOut(const ClassInfo& type, void* owner) {
    if (type.Base) BindLeftOut(*type.Base, type.ToBase(owner));
    auto isMentioned = [this](const void* member) {
        return std::find(_mentioned.begin(), _mentioned.end(), member) != _mentioned.end();
    };
    for (const Field& field : type.Fields) {
        if (field.Marks.Ignored) continue;
        Within within(_place, field.JsonKey());
        void* value = field.Address(owner);
        // References inside a record held by value are bound like those of the component itself,
        // by their own names.
        if (field.Type->Kind == ValueKind::Record && field.Type->HoldsReferences())
            if (const ClassInfo* record = field.Type->Class()) BindLeftOut(*record, value);
        // A reference that already points somewhere, for instance from the constructor, is kept.
        if (field.Type->Kind == ValueKind::Reference && !isMentioned(value) && !field.Type->GetObject(value))
            BindToNamesake(field.Name, field.Marks, *field.Type, value);
    }
    for (const Property& property : type.Properties) {
        if (property.Type->Kind != ValueKind::Reference || !property.Set || property.Marks.Ignored) continue;
        Within within(_place, property.Name);
        std::shared_ptr<void> value = property.Type->Make();
        property.Get(owner, value.get());
        if (isMentioned(&property) || property.Type->GetObject(value.get())) continue;
        // The setter runs only when something was found; otherwise the property is left untouched.
        if (BindToNamesake(property.Name, property.Marks, *property.Type, value.get()))
            property.Set(owner, value.get());
    }
}

bool TreeBuilder::BindToNamesake(std::string_view name, const FieldMarks& marks, const ValueType& type, void* value) {
    bool found = Nearest(name, [&](SceneObject& object) {
        // Nearest also climbs to the parents, but IsBelow turns down whatever it meets there, the
        // object itself included.
        return &object != _node && object.IsBelow(_node) && SetReference(type, value, &object);
    });
    // Optional and private members may stay empty without a word.
    if (!found && !marks.Optional && !marks.Private && ContentProblem::IsCollecting())
        ReportMissing("names nothing, and no object below has its name");
    return found;
}

// ---- bindings --------------------------------------------------------------------------------------

void TreeBuilder::ReadBinding(const JsonTree& value, Binding& binding) {
    // A later layer replaces the calls of an earlier one and does not add to them.
    binding.Calls.clear();
    if (!value.is_array()) return ReadCall(value, binding);
    for (const JsonTree& call : value) ReadCall(call, binding);
}

void TreeBuilder::ReadCall(const JsonTree& value, Binding& binding) {
    const JsonTree* text = value.is_object() ? Json::Member(value, "call") : &value;
    if (!text || !text->is_string()) return Report("expected a call such as \"Window.Open\"");
    std::string_view name = text->get_ref<const std::string&>();
    // The last dot divides: "Menu/Window.Open" calls "Open" on "Menu/Window".
    size_t dot = name.rfind('.');
    Binding::Call call;
    call.Operation = name.substr(dot + 1);  // all of it when there is no dot

    const ValueType* wanted = nullptr;
    // Sets `wanted` as it tests. The search ends at the first fit, so `wanted` belongs to the
    // chosen target afterwards.
    auto hasOperation = [&](SceneObject& object) { return (wanted = ArgumentOf(object, call.Operation)) != nullptr; };
    if (dot != name.npos)
        call.Target = Nearest(name.substr(0, dot), hasOperation);
    else  // whoever has it, from here upwards
        for (SceneObject* object = _node; object && !call.Target; object = object->Parent())
            if (hasOperation(*object)) call.Target = object;
    if (!call.Target) return ReportMissing(fmt::format("nothing to call for {}", name));

    const JsonTree* with = value.is_object() ? Json::Member(value, "with") : nullptr;
    // The text "event" always stands for the value of the event and cannot be passed as a fixed
    // text.
    if (with && *with == "event")
        call.PassEvent = true;
    else if (with)
        call.With = ReadArgument(*with, *wanted);
    else if (wanted->Kind != ValueKind::None)
        return Report(fmt::format("{} needs a value: \"with\"", name));
    binding.Calls.push_back(std::move(call));
}

Binding::Argument TreeBuilder::ReadArgument(const JsonTree& value, const ValueType& wanted) {
    std::shared_ptr<void> read = wanted.Kind == ValueKind::None ? nullptr : wanted.Make();
    if (read) Read(value, wanted, read.get());  // tells now what would fail at the click
    if (wanted.Kind == ValueKind::Reference) return Ref<Object>(wanted.GetObject(read.get()));
    // The form in the file decides what is stored, not the wanted type. Integers are asked for
    // before numbers, since is_number is true for both: 3 stays an int and 3.5 becomes a float.
    if (value.is_boolean()) return value.get<bool>();
    if (value.is_number_integer()) return value.get<int>();
    if (value.is_number()) return value.get<float>();
    if (!value.is_string()) Report("a call takes a flag, a number, a text or an object");
    return Json::AsText(value).value_or("");
}

// ---- faults ----------------------------------------------------------------------------------------

void TreeBuilder::CheckNames(const FieldMarks& marks, const ValueType& type, void* value) const {
    ContentCheck::CheckNames(marks, type, value, [this](std::string text) { Report(std::move(text)); });
}

void TreeBuilder::ReportMissing(std::string text) const {
    if (_extent == Extent::Whole) Report(std::move(text));
}

void TreeBuilder::Report(std::string text) const {
    // Follows _node for the path, so an object must be current. A message reads like
    // "Image.Sprite: no such value".
    ContentProblem::Report({std::string(_file), PathOf(_node), _place.empty() ? text : _place + ": " + text});
}

}  // namespace engine
