#include "engine/core/Ref.h"

#include <vector>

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
}  // namespace

uint32_t* ObjectSlots::Generations = NoSlots;

Object::Object() : _id(++LastId) {
    if (FreeSlots().empty()) {
        Table().push_back(1);
        ObjectSlots::Generations = Table().data();
        _slot = uint32_t(Table().size() - 1);
    } else {
        _slot = FreeSlots().back();
        FreeSlots().pop_back();
    }
    _generation = ObjectSlots::Generations[_slot];
}

void Object::Forget() {
    if (!IsDestroyed()) ++ObjectSlots::Generations[_slot];
}

Object::~Object() {
    Forget();
    FreeSlots().push_back(_slot);
}

}  // namespace engine
