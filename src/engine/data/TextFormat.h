#pragma once
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/Time.h"

// Texts for people: number patterns, filled-in sentences, letter case, dates. Always a decimal point.
namespace engine {

// Patterns "0", "0.0", "00.000", "F0", "X2"; "%" multiplies by 100; other characters stand as they
// are. An empty pattern gives the shortest form.
std::string FormatNumber(double value, std::string_view pattern = {});

using FormatArgument = std::variant<int64_t, double, std::string>;
// {n[,width][:pattern]}, {{ and }}. Arguments that the text does not name are skipped; a number
// beyond them throws std::out_of_range.
std::string FormatText(std::string_view text, std::span<const FormatArgument> arguments);
std::string FormatText(std::string_view text, std::initializer_list<FormatArgument> arguments);

std::string UpperCase(std::string_view text, std::string_view language = {});
std::string LowerCase(std::string_view text, std::string_view language = {});
int CompareTexts(std::string_view a, std::string_view b, std::string_view language = {});

std::string ShortDate(DateTime date);        // in the form of the system's language
std::string DateAndTime(DateTime date);

std::u16string ToUtf16(std::string_view utf8);  // single halves of pairs are kept
std::string ToUtf8(std::u16string_view utf16);
size_t Utf16Length(std::string_view utf8);

}  // namespace engine
