#include "engine/ui/Rectangle.h"

namespace engine {
void Rectangle::PoseWritten() {}
void Rectangle::ParentResized() {}
void Rectangle::OnLoaded() {}
}  // namespace engine
