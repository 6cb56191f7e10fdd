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

// Of ASCII, whatever the locale.
inline bool IsLetterOrDigit(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// For a part of a link; these characters of it may stand as they are, besides the usual ones.
inline std::string PercentEncoded(std::string_view text, std::string_view allowed = {}) {
    constexpr std::string_view Unreserved = "-_.~";
    std::string encoded;
    for (char c : text) {
        bool isPlain = IsLetterOrDigit(c) || Unreserved.find(c) != text.npos || allowed.find(c) != text.npos;
        encoded += isPlain ? std::string(1, c) : fmt::format("%{:02X}", uint8_t(c));
    }
    return encoded;
}

namespace TextHelper {
// The text keeps its own mark-up. What other people typed goes through TextBlock::Escape before.
inline std::string ColorizeText(Color color, std::string_view text) {
    return fmt::format("<color={}>{}</color>", ToHexString(color), text);
}
}  // namespace TextHelper
