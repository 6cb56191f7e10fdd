#pragma once
#include <concepts>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/Registry.h"
#include "engine/core/Time.h"

// Texts for people: number patterns, filled-in sentences, letter case, dates. Always a decimal point.
namespace engine {

// Patterns "0", "0.0", "00.000", "F0", "X2": a "%" multiplies by 100; all other characters stand as
// they are, tags included; a minus comes before the whole. No pattern gives the shortest form.
// Halves are rounded away from zero, as people do.
std::string FormatNumber(double value, std::string_view pattern = {});
std::string FormatNumber(float value, std::string_view pattern = {});
std::string FormatNumber(int64_t value, std::string_view pattern = {});
template <std::integral T>
std::string FormatNumber(T value, std::string_view pattern = {}) {
    return FormatNumber(int64_t(value), pattern);
}

struct FormatArgument : std::variant<int64_t, double, float, std::string> {
    using variant::variant;
    template <class E>
        requires std::is_enum_v<E>
    FormatArgument(E value) : variant(NameOf(value)) {}
};
// {n[,width][:pattern]}, {{ and }}. Arguments that the text does not name are skipped; a number
// beyond them throws std::out_of_range, a lonely brace std::invalid_argument.
std::string FormatText(std::string_view text, std::span<const FormatArgument> arguments);
std::string FormatText(std::string_view text, std::initializer_list<FormatArgument> arguments);

// The language that the game is shown in, such as "tr" or "zh-Hant". It decides letter case, order
// and the regional form of letters.
void SetTextLanguage(std::string_view language);
const std::string& TextLanguage();

// For texts that people read; identifiers are compared by bytes. No language: the one shown.
std::string UpperCase(std::string_view text, std::string_view language = {});
std::string LowerCase(std::string_view text, std::string_view language = {});
int CompareTexts(std::string_view a, std::string_view b, std::string_view language = {});

// In the form of the system's language.
std::string ShortDate(DateTime date);
std::string DateAndTime(DateTime date);

std::u16string ToUtf16(std::string_view utf8);  // single halves of pairs are kept
std::string ToUtf8(std::u16string_view utf16);
size_t Utf16Length(std::string_view utf8);

}  // namespace engine
