#include "presentation/localization/TextEditing.h"

#include "engine/ui/text/TextBlock.h"

namespace {
// With the no-break spaces that French sets before a colon, and the wide one of East Asia.
constexpr std::string_view WhiteSpaces[] = {" ", "\t", "\r", "\n", "\u00A0", "\u202F", "\u3000"};
}  // namespace

void ReplaceAll(std::string& text, std::string_view what, std::string_view with) {
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
}

std::string_view TrimEnd(std::string_view text) {
    for (std::string_view space : WhiteSpaces)
        if (text.ends_with(space)) return TrimEnd(text.substr(0, text.size() - space.size()));
    return text;
}

std::string_view Trim(std::string_view text) {
    for (std::string_view space : WhiteSpaces)
        if (text.starts_with(space)) return Trim(text.substr(space.size()));
    return TrimEnd(text);
}

std::string NeutralizeForeignText(std::string_view text) {
    std::string neutral = engine::TextBlock::Escape(text);
    ReplaceAll(neutral, "\\", "\\\u2060");  // an invisible joiner parts it from what follows
    return neutral;
}
