/*
 * Keeps the table of generations by which a Ref tells whether its object still lives. An object
 * takes a free slot or a new one and notes the slot's generation; forgetting it raises that
 * number, so older Refs no longer match. The slot is free again only after destruction.
 */
#include "engine/core/Ref.h"

#include <vector>

#include "engine/core/Scene.h"

namespace engine {

namespace {
uint32_t NoSlots[1] = {0};  // slot 0 is never alive
std::vector<uint32_t>& Table() {
    static std::vector<uint32_t> generations{0};
    return generations;
}
std::vector<uint32_t>& FreeSlots() {
    static std::vector<uint32_t> free;
    return free;
}
uint64_t LastId = 0;

std::string NameOfField(const void* address) {
    std::string name;
    for (Component* component : Scenes::FindAll<Component>(Inactive::Include)) {
        const ClassInfo& type = component->Class();
        type.ForEachField(type.FromObject(component), [&](const Field& field, void* owner) {
            if (field.Address(owner) == address)
                name = fmt::format(": {}.{} of {}", type.Name, field.Name, component->Node().Name());
        });
    }
    return name;
}
}  // namespace

NullReference::NullReference(const void* reference)
    : std::logic_error("use of a reference that names nothing" + NameOfField(reference)) {}

uint32_t* ObjectSlots::Generations = NoSlots;

Object::Object() : _id(++LastId) {
    if (FreeSlots().empty()) {
        Table().push_back(1);
        // Growing may move the vector's memory, so the pointer that IsAlive reads is renewed.
        ObjectSlots::Generations = Table().data();
        _slot = uint32_t(Table().size() - 1);
    } else {
        _slot = FreeSlots().back();
        FreeSlots().pop_back();
    }
    _generation = ObjectSlots::Generations[_slot];
}

void Object::Forget() {
    // The check keeps the destructor from counting again after an earlier Forget.
    if (!IsDestroyed()) ++ObjectSlots::Generations[_slot];
}

Object::~Object() {
    Forget();
    FreeSlots().push_back(_slot);
}

}  // namespace engine
