#include "engine/data/Json.h"

namespace engine {
void Json::Read(std::string_view, const ValueType&, void*, const TypeNames*) {}
}  // namespace engine
