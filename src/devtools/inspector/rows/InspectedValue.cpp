/*
 * Walks from a root object along a path of fields to the place where a member lives now. Each step
 * pairs an address with the class that describes it, and member access then climbs to the base
 * that declares the member. A missing step yields an empty place, which passes through the rest of
 * the walk.
 */
#include "devtools/inspector/rows/InspectedValue.h"

namespace {
using Place = InspectedValue::Place;

Place PlaceOfObject(Object* object) {
    if (!object) return {};
    const auto* component = dynamic_cast<Component*>(object);
    // A component is described by its own class, so members of derived types are found.
    const ClassInfo& type = component ? component->Class() : SceneObject::Class();
    return {&type, type.FromObject(object)};
}

Place PlaceOfValue(const ValueType& type, void* value) {
    if (!value) return {};
    if (type.Kind == ValueKind::Record) return {type.Class(), value};
    if (type.Kind == ValueKind::Reference) return PlaceOfObject(type.GetObject(value));
    if (type.Kind != ValueKind::SharedRecord) return {};
    std::type_index actual = typeid(void);
    // The class comes from the type reported for the record, not from the field's declaration.
    void* record = type.GetShared(value, actual);
    return {Registry::FindClass(actual), record};
}

// The part of a value that belongs to the class which declares the member.
template <class Member>
void* DeclaringPart(Place place, std::vector<Member> ClassInfo::* members, const Member& member) {
    while (place) {
        for (const Member& declared : place.Type->*members)
            if (&declared == &member) return place.Address;
        if (!place.Type->Base) break;
        // The address moves along with the type, as a base part need not start where the whole
        // object does.
        place = {place.Type->Base, place.Type->ToBase(place.Address)};
    }
    return nullptr;
}

void* FieldAddress(Place place, const Field& field) {
    void* owner = DeclaringPart(place, &ClassInfo::Fields, field);
    return owner ? field.Address(owner) : nullptr;
}
}  // namespace

// Extends a copy, so several fields can branch off the same path.
InspectedValue InspectedValue::Inside(const Field& field) const {
    InspectedValue inner = *this;
    inner._path.push_back(&field);
    return inner;
}

InspectedValue::Place InspectedValue::Find() const {
    Place place = PlaceOfObject(_root);
    for (const Field* field : _path) place = PlaceOfValue(*field->Type, FieldAddress(place, *field));
    return place;
}

void* InspectedValue::AddressOf(const Field& field) const { return FieldAddress(Find(), field); }

void* InspectedValue::OwnerOf(const Property& property) const {
    return DeclaringPart(Find(), &ClassInfo::Properties, property);
}
