#include "engine/data/Resources.h"

namespace engine {
std::shared_ptr<Asset> Resources::Load(std::type_index, std::string_view) { return nullptr; }
}  // namespace engine
