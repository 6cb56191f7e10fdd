#pragma once
#include <algorithm>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/core/Math.h"
#include "foundation/Engine.h"

// "#FF7F00"; the alpha is left out.
inline std::string ToHexString(Color color) {
    auto byte = [](float channel) { return channel > 0 ? int(std::min(channel, 1.f) * 255) : 0; };
    return fmt::format("#{:02X}{:02X}{:02X}", byte(color.R), byte(color.G), byte(color.B));
}

namespace TextHelper {
// The text keeps its own mark-up. What other people typed goes through TextBlock::Escape before.
inline std::string ColorizeText(Color color, std::string_view text) {
    return fmt::format("<color={}>{}</color>", ToHexString(color), text);
}
}  // namespace TextHelper
