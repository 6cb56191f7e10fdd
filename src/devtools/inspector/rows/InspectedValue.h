#pragma once
#include "engine/core/Component.h"
#include "foundation/Engine.h"

// The way to something with members: a scene object, a component, or a record inside one. It is walked anew for each
// access, since the game may destroy or replace any step of it while rows show it.
class InspectedValue {
public:
    struct Place {
        const ClassInfo* Type = nullptr;
        void* Address = nullptr;
        explicit operator bool() const { return Type && Address; }
    };

    InspectedValue() = default;
    explicit InspectedValue(Object* root) : _root(root) {}
    InspectedValue Inside(const Field& field) const;

    // Each is none when the value is missing.
    Place Find() const;
    void* AddressOf(const Field& field) const;
    void* OwnerOf(const Property& property) const;

private:
    Ref<Object> _root;
    std::vector<const Field*> _path;
};
