/*
 * Copies a tree of scene objects with its components, values and inner references. MakeObjects
 * builds the bare objects and notes each pair of original and copy, Index makes the pairs
 * searchable, CopyMembers fills in the values, and Redirect turns references to originals into
 * references to their copies. The steps depend on this order: a reference may point at any object
 * of the tree, so all copies must exist before the first value is set. Waking comes last, on a
 * complete tree.
 */
#include <bit>

#include "engine/core/Binding.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObjectAccess.h"

namespace engine {

namespace {

// One copy of a tree: first all objects, then their values, so that a reference finds its copy
// wherever it stands.
class TreeCopy {
public:
    SceneObject* Make(const SceneObject& original, SceneObject* parent) {
        // Built without the parent: if that lies inside the original, a copy hung there too early
        // would itself be met by the walk over the children.
        SceneObject* copy = MakeObjects(original, nullptr);
        if (parent) SceneObjectAccess::Adopt(*copy, *parent);  // perhaps a part of the original
        Index();
        for (const auto& [from, to] : _components)
            SceneObjectAccess::Guarded(
                *to, [&, from = from](Component& c) { CopyMembers(c.Class(), Declaring(c), Declaring(*from)); });
        // A round of its own, so that each component is told when its neighbours have their values
        // as well.
        for (const auto& [from, to] : _components) SceneObjectAccess::TellLoaded(*to);
        return copy;
    }
    // The copy of an object in the tree; none for all others.
    Object* CopyOf(const Object* original) const {
        if (!original) return nullptr;
        // Walks on from the number's place until the pair or an empty place is found. Since at
        // most half of the table is filled, the walk ends.
        for (size_t place = original->Id(); const Pair* pair = _index[place % _index.size()]; ++place)
            if (pair->Original == original) return pair->Copy;
        return nullptr;
    }

private:
    struct Pair {
        const Object* Original;
        Object* Copy;
    };

    SceneObject* MakeObjects(const SceneObject& original, SceneObject* parent) {
        SceneObject* copy = SceneObjectAccess::MakeLike(original);
        if (parent) SceneObjectAccess::Adopt(*copy, *parent);
        _pairs.push_back({&original, copy});
        for (const Component* from : original.Components()) {
            Component* to = SceneObjectAccess::Attach(*copy, from->Class());
            if (!to) throw std::logic_error(fmt::format("{} cannot be copied", from->Class().Name));
            _pairs.push_back({from, to});
            _components.push_back({from, to});
        }
        for (const SceneObject* child : original.Children()) MakeObjects(*child, copy);
        return copy;
    }

    // Objects of one tree mostly have successive numbers, so that hardly any two share a place.
    void Index() {
        // Five pairs give 10, rounded up to 16 places; number 37 then starts at place 5. The table
        // keeps pointers into _pairs, which therefore must not grow afterwards.
        _index.resize(std::bit_ceil(_pairs.size() * 2));
        for (const Pair& pair : _pairs) {
            size_t place = pair.Original->Id();
            while (_index[place % _index.size()]) ++place;
            _index[place % _index.size()] = &pair;
        }
    }

    static void* Declaring(const Component& component) {
        return component.Class().FromObject(const_cast<Component*>(&component));
    }

    void CopyMembers(const ClassInfo& type, void* to, void* from) {
        if (type.Base) CopyMembers(*type.Base, type.ToBase(to), type.ToBase(from));
        for (const Field& field : type.Fields) {
            if (field.Marks.Ignored || !field.Copy) continue;
            void* value = field.Address(to);
            field.Copy(value, field.Address(from));
            if (field.Type->HoldsReferences()) Redirect(*field.Type, value);
        }
        for (const Property& property : type.Properties) {
            if (property.Marks.Ignored || !property.Set) continue;
            if (!property.Type->HoldsReferences()) {
                property.Copy(property, to, from);
                continue;
            }
            // A setter may act on what it gets, so references are redirected in a temporary value
            // first, and it is handed the copies at once.
            std::shared_ptr<void> value = property.Type->Make();
            property.Get(from, value.get());
            Redirect(*property.Type, value.get());
            property.Set(to, value.get());
        }
    }

    // References into the original tree become references into the copy.
    void Redirect(const ValueType& type, void* value) const {
        switch (type.Kind) {
            case ValueKind::Reference:
                // A target outside the tree has no copy, and the reference stays shared with the
                // original.
                if (Object* copy = CopyOf(type.GetObject(value))) type.SetObject(value, copy);
                break;
            case ValueKind::Binding:
                for (Binding::Call& call : static_cast<Binding*>(value)->Calls) {
                    if (Object* copy = CopyOf(call.Target)) call.Target = copy;
                    auto* argument = std::get_if<Ref<Object>>(&call.With);
                    if (Object* copy = argument ? CopyOf(*argument) : nullptr) *argument = copy;
                }
                break;
            case ValueKind::List:
            case ValueKind::Map:
            case ValueKind::Optional:
                if (type.Element->HoldsReferences())
                    type.ForEach(value, [&](const void*, void* element) { Redirect(*type.Element, element); });
                break;
            case ValueKind::Record:
                for (const ClassInfo* info = type.Class(); info; info = info->Base) {
                    for (const Field& field : info->Fields)
                        if (field.Type->HoldsReferences()) Redirect(*field.Type, field.Address(value));
                    // The base's fields are addressed from the base part, so the pointer moves
                    // along with the class.
                    if (info->Base) value = info->ToBase(value);
                }
                break;
            default: break;
        }
    }

    std::vector<Pair> _pairs;
    std::vector<const Pair*> _index;  // by the original's number
    std::vector<std::pair<const Component*, Component*>> _components;
};

SceneObject* CloneTree(TreeCopy& copy, const SceneObject& original, SceneObject* parent) {
    SceneObject* made = copy.Make(original, parent);
    if (!parent) SceneObjectAccess::PlaceInScene(*made, Scenes::Active());
    // Comes after the object has its parent or scene, since waking runs component code.
    SceneObjectAccess::Wake(made);
    return made;
}

}  // namespace

SceneObject* Clone(const SceneObject* original, SceneObject* parent) {
    if (!original) throw NullReference();
    TreeCopy copy;
    return CloneTree(copy, *original, parent);
}

Component* CloneComponent(const Component* original, SceneObject* parent) {
    if (!original) throw NullReference();
    TreeCopy copy;
    CloneTree(copy, original->Node(), parent);
    // The whole object was copied with its children; the index still knows which of the new
    // components belongs to this one.
    return static_cast<Component*>(copy.CopyOf(original));
}

}  // namespace engine
