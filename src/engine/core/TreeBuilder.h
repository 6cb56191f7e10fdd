#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Binding.h"
#include "engine/core/NodeText.h"
#include "engine/core/Registry.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Steps.h"
#include "engine/data/Json.h"

namespace engine {

// Makes the objects that node texts describe. Nothing wakes. First come all objects, then their
// values, so that references find their targets wherever they stand.
class TreeBuilder {
public:
    // A part, such as a style, may name objects that only whoever takes it over has.
    enum class Extent { Whole, Part };
    explicit TreeBuilder(Extent extent = Extent::Whole) : _extent(extent) {}

    SceneObject* Make(const NodeText& text, SceneObject* parent = nullptr);
    Steps<float> Fill();  // once all roots are made; gives the share that is done

private:
    struct Part {
        Component* Target;
        std::string Key;  // as the file writes it: "Image", "AudioSource#Engine"
        std::vector<NodeText::Layer> Values;
    };

    void SetNodeValues(SceneObject& object, const NodeText::Layer& layer);
    void MakeComponents(SceneObject& object, const NodeText& text);
    void FillPart(const Part& part);

    // Values. Whatever cannot be read is reported, and the rest goes on.
    void ReadMembers(const JsonTree& values, const ClassInfo& type, void* owner);
    void ReadMember(std::string_view key, const JsonTree& value, const ClassInfo& type, void* owner);
    void ReadField(const JsonTree& value, const Field& field, void* target);
    void ReadProperty(const JsonTree& value, const Property& property, void* owner);
    void ReadEntries(const JsonTree& values, const Field& field, void* target);
    void Read(const JsonTree& value, const ValueType& type, void* target);
    bool ReadSpecially(const JsonTree& value, const ValueType& type, void* target);
    void ReadPlain(const JsonTree& value, const ValueType& type, void* target);
    void ReadEnumeration(const JsonTree& value, const ValueType& type, void* target);
    void ReadRecord(const JsonTree& value, const ValueType& type, void* target);
    void ReadAsset(const JsonTree& value, const ValueType& type, void* target);

    // References. `fits` tells whether an object is of the kind that is looked for.
    void ReadReference(const JsonTree& value, const ValueType& type, void* target);
    template <class F>
    Object* FindObject(std::string_view name, F fits) const;
    // The one nearest to the component's own object: the fewest steps up, then down.
    template <class F>
    SceneObject* Nearest(std::string_view path, F fits) const;
    // What no file mentions takes the object below that has the member's name.
    void BindLeftOut(const ClassInfo& type, void* owner);
    bool BindToNamesake(std::string_view name, const FieldMarks& marks, const ValueType& type, void* value);

    void ReadBinding(const JsonTree& value, Binding& binding);
    void ReadCall(const JsonTree& value, Binding& binding);
    Binding::Argument ReadArgument(const JsonTree& value, const ValueType& wanted);

    void CheckNames(const FieldMarks& marks, const ValueType& type, void* value) const;
    void Report(std::string text) const;
    void ReportMissing(std::string text) const;  // of an object that the tree lacks

    Extent _extent;
    std::vector<Part> _parts;
    std::unordered_map<std::string, std::vector<SceneObject*>> _byName;
    ValueReader _reader = [this](const JsonTree& value, const ValueType& type, void* target) {
        return ReadSpecially(value, type, target);
    };

    // What is being read, for references and messages.
    SceneObject* _node = nullptr;
    std::string_view _file;
    std::string _place;                   // "Image.Sprite"
    std::vector<const void*> _mentioned;  // references that a file sets, perhaps to nothing
};

}  // namespace engine
