/*
 * Turns numbers, dates and sentences with holes into text for people, and converts between UTF-8
 * and UTF-16. Except in hexadecimal, a finite number becomes a Decimal, a string of digits with an
 * exponent, which is rounded as text and then written by its pattern. FormatText cuts out the
 * holes and sends the numbers among its arguments through the same path. Letter case and order
 * come from ICU, in the shown language unless the caller names another, while dates follow the
 * system's locale.
 */
#include "engine/data/TextFormat.h"

#include <unicode/coll.h>
#include <unicode/dtptngen.h>
#include <unicode/smpdtfmt.h>
#include <unicode/unistr.h>

#include <charconv>
#include <cstdlib>

namespace engine {

namespace {

// ---- numbers ----

// 0.D1D2D3... x 10^Exponent
struct Decimal {
    // 12.5 is "125" with Exponent 2. Zero has no digits and Exponent 0.
    std::string Digits;
    int Exponent = 0;
    bool IsNegative = false;

    void RoundTo(int fractionDigits) {
        // The number of leading digits that stay. 12.345 to two places keeps 4 of "12345", and the
        // 5 behind them rounds up to 12.35. With 0 kept, the first digit still decides: 0.05 to
        // one place becomes 0.1. At -1 the value is too small to round up.
        int keep = std::max(Exponent + fractionDigits, -1);
        if (keep >= int(Digits.size())) return;
        bool up = keep >= 0 && Digits[size_t(keep)] >= '5';
        // Nines at the end are then dropped, not turned into zeros, since DigitAt gives '0' beyond
        // the digits. 9.99 to one place loses both kept nines and becomes "1" with Exponent 2,
        // which is 10.0.
        Digits.resize(size_t(std::max(keep, 0)));
        if (!up) return;
        while (!Digits.empty() && Digits.back() == '9') Digits.pop_back();
        if (!Digits.empty())
            ++Digits.back();
        else
            Digits = "1", ++Exponent;
    }
    char DigitAt(int place) const {  // place 0 is the first one after the point, -1 the units
        int index = Exponent + place;
        return index >= 0 && index < int(Digits.size()) ? Digits[size_t(index)] : '0';
    }
};

template <class T>
Decimal ToDecimal(T value) {
    char text[64];
    // Without a precision, to_chars gives the fewest digits that read back as the same value.
    // Rounding works on these, so 2.675 to two places gives 2.68, although the binary value lies
    // slightly below.
    auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific).ptr;
    Decimal decimal;
    const char* c = text;
    if (*c == '-') decimal.IsNegative = true, ++c;
    for (; c != end && *c != 'e'; ++c)
        if (*c != '.') decimal.Digits += *c;
    // from_chars takes no plus sign, so it is stepped over.
    if (c != end) std::from_chars(c[1] == '+' ? c + 2 : c + 1, end, decimal.Exponent);
    // Scientific form has one digit before the point and Decimal has none: 1.25e+01 becomes "125"
    // with Exponent 2.
    ++decimal.Exponent;
    // Drops the digit '0' and also the sign of a negative zero.
    if (value == 0) decimal = {};
    return decimal;
}

Decimal ToDecimal(int64_t value) {
    Decimal decimal;
    decimal.Digits = std::to_string(value);
    // The sign is cut from the text, since negating the smallest int64_t would overflow.
    if (value < 0) decimal.IsNegative = true, decimal.Digits.erase(0, 1);
    decimal.Exponent = int(decimal.Digits.size());
    if (value == 0) decimal = {};
    return decimal;
}

std::string Write(Decimal decimal, int wholeDigits, int fractionDigits) {
    // Must come before the whole digits are counted, as a carry can add one: 9.99 becomes 10.0.
    // The sign is left to the caller.
    decimal.RoundTo(fractionDigits);
    std::string text;
    for (int i = std::max(wholeDigits, decimal.Exponent); i > 0; --i) text += decimal.DigitAt(-i);
    if (fractionDigits) text += '.';
    for (int i = 0; i < fractionDigits; ++i) text += decimal.DigitAt(i);
    return text;
}

// Where the digits go in a pattern: the first zeros outside of tags.
struct DigitPlace {
    size_t Start = std::string_view::npos, End = 0;
    int Whole = 0, Fraction = 0, Percents = 0;

    // In "<b>00.0</b>%" the digits run from 3 to 7, with Whole 2, Fraction 1 and Percents 1. A '<'
    // that is never closed counts as an ordinary character.
    explicit DigitPlace(std::string_view pattern) {
        for (size_t i = 0; i < pattern.size(); ++i) {
            if (pattern[i] == '<') {
                size_t tagEnd = pattern.find('>', i);
                if (tagEnd != std::string_view::npos) i = tagEnd;
            } else if (pattern[i] == '%') {
                ++Percents;
            } else if (pattern[i] == '0' && Start == std::string_view::npos) {
                Start = End = i;
                while (End < pattern.size() && pattern[End] == '0') ++End, ++Whole;
                if (pattern.substr(End).starts_with(".0"))
                    for (++End; End < pattern.size() && pattern[End] == '0'; ++End) ++Fraction;
                // The loop steps on to End. Zeros further on stay as plain text, because Start is
                // already set.
                i = End - 1;
            }
        }
    }
};

// "F2" and "X2": a letter and perhaps a number of digits.
std::optional<int> DigitsBehind(std::string_view pattern, char letter, int otherwise) {
    if (pattern.empty() || pattern[0] != letter) return {};
    if (pattern.size() == 1) return otherwise;
    int digits = 0;
    const char* end = pattern.data() + pattern.size();
    auto [stop, error] = std::from_chars(pattern.data() + 1, end, digits);
    // With anything left over, as in "F2x", this is no letter pattern, and FormatAny looks for
    // zeros in it instead.
    if (error != std::errc() || stop != end || digits < 0 || digits > 99) return {};
    return digits;
}

// As long as needed, and without an exponent as far as people read numbers.
template <class T>
std::string Shortest(T value) {
    Decimal decimal = ToDecimal(value);
    // 0.000001 has Exponent -5 and is still written out; 0.0000001 goes to fmt and gets an
    // exponent. Long integers go there too, but come out as plain digits.
    if (decimal.Exponent < -5 || decimal.Exponent > 15) return fmt::format("{}", value);
    return (decimal.IsNegative ? "-" : "") +
           Write(decimal, 1, std::max(0, int(decimal.Digits.size()) - decimal.Exponent));
}

template <class T>
std::string FormatAny(T value, std::string_view pattern) {
    // Must come before ToDecimal, which would take the letters of "inf" for digits.
    if constexpr (std::is_floating_point_v<T>)
        if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value > 0 ? "∞" : "-∞";
    if (pattern.empty()) return Shortest(value);
    // Cuts off a fraction instead of rounding it. 255 with "X4" gives "00FF".
    if (std::optional<int> digits = DigitsBehind(pattern, 'X', 1))
        return fmt::format("{:0{}X}", int64_t(value), *digits);

    Decimal decimal = ToDecimal(value);
    std::string_view before, after;
    std::string digits;
    if (std::optional<int> fraction = DigitsBehind(pattern, 'F', 2)) {
        digits = Write(decimal, 1, *fraction);
    } else {
        DigitPlace place(pattern);
        if (place.Start == std::string_view::npos) return std::string(pattern);
        // Moves the point two places for each percent sign, before rounding: 0.256 with "0%" gives
        // "26%". Zero is left alone, because a larger Exponent would write it as "00".
        if (value != 0) decimal.Exponent += 2 * place.Percents;
        digits = Write(decimal, place.Whole, place.Fraction);
        before = pattern.substr(0, place.Start), after = pattern.substr(place.End);
    }
    // Looks at the rounded digits, so that -0.4 with "0" gives "0" and not "-0".
    bool isZero = digits.find_first_not_of("0.") == std::string::npos;
    return fmt::format("{}{}{}{}", decimal.IsNegative && !isZero ? "-" : "", before, digits, after);
}

// ---- languages ----

std::string ShownLanguage = "en";

icu::Locale LocaleOf(std::string_view language) {
    if (language.empty()) language = ShownLanguage;
    UErrorCode error = U_ZERO_ERROR;
    return icu::Locale::forLanguageTag({language.data(), int32_t(language.size())}, error);
}

icu::UnicodeString ToIcu(std::string_view text) {
    std::u16string wide = ToUtf16(text);
    return {wide.data(), int32_t(wide.size())};
}
std::string FromIcu(const icu::UnicodeString& text) { return ToUtf8({text.getBuffer(), size_t(text.length())}); }

// A desktop may write its dates as in another country than its texts.
icu::Locale LocaleOfDates() {
    const char *all = std::getenv("LC_ALL"), *dates = std::getenv("LC_TIME");
    // LC_ALL overrides LC_TIME, and an empty variable counts as not set, as is usual for these.
    const bool isOfItsOwn = dates && *dates && !(all && *all);
    return isOfItsOwn ? icu::Locale::createCanonical(dates) : icu::Locale::getDefault();
}

std::string FormatDate(DateTime date, const char16_t* fields) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::Locale locale = LocaleOfDates();
    std::unique_ptr<icu::DateTimePatternGenerator> patterns(
        icu::DateTimePatternGenerator::createInstance(locale, error));
    if (U_FAILURE(error)) throw std::runtime_error("no date patterns for this language");
    // The fields only say what to show; the locale decides their order and separators.
    icu::SimpleDateFormat format(patterns->getBestPattern(fields, error), locale, error);
    format.setTimeZone(*icu::TimeZone::getGMT());  // the date says what to show
    icu::UnicodeString text;
    // ICU counts milliseconds from 1970, hence the ticks are taken from the epoch first.
    format.format(double(date.Ticks - DateTime::EpochTicks) / DateTime::TicksPerMillisecond, text);
    return FromIcu(text);
}

}  // namespace

std::string FormatNumber(double value, std::string_view pattern) { return FormatAny(value, pattern); }
// Not passed on as a double, which would show the float 0.1 as 0.10000000149011612.
std::string FormatNumber(float value, std::string_view pattern) { return FormatAny(value, pattern); }
std::string FormatNumber(int64_t value, std::string_view pattern) { return FormatAny(value, pattern); }

std::string FormatText(std::string_view text, std::initializer_list<FormatArgument> arguments) {
    return FormatText(text, std::span(arguments.begin(), arguments.size()));
}

std::string FormatText(std::string_view text, std::span<const FormatArgument> arguments) {
    auto wrong = [&] { return std::invalid_argument(fmt::format("\"{}\" has a brace that fits nowhere", text)); };
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        if (c != '{' && c != '}') {
            result += c;
            continue;
        }
        // Comes before the search for a hole. In "{0}}}" the hole takes the first closing brace,
        // and the other two give one "}".
        if (i + 1 < text.size() && text[i + 1] == c) {
            result += c, ++i;
            continue;
        }
        size_t end = text.find('}', i);
        if (c == '}' || end == std::string_view::npos) throw wrong();

        // n[,width][:pattern]
        std::string_view hole = text.substr(i + 1, end - i - 1), pattern;
        // The pattern is cut off first, so that a comma in it is not taken for a width.
        // "{1,-8:0.0}" gives index 1, width -8 and pattern "0.0".
        if (size_t colon = hole.find(':'); colon != std::string_view::npos)
            pattern = hole.substr(colon + 1), hole = hole.substr(0, colon);
        size_t index = 0;
        int width = 0;
        const char* holeEnd = hole.data() + hole.size();
        auto [stop, error] = std::from_chars(hole.data(), holeEnd, index);
        if (error != std::errc()) throw wrong();
        if (stop != holeEnd) {
            if (*stop != ',') throw wrong();
            while (++stop != holeEnd && *stop == ' ') {
            }
            // The second test catches "{0,}", where from_chars stops at the end without having
            // read a number.
            if (std::from_chars(stop, holeEnd, width).ptr != holeEnd || stop == holeEnd) throw wrong();
        }
        if (index >= arguments.size())
            throw std::out_of_range(fmt::format("\"{}\" asks for parameter {} of {}", text, index, arguments.size()));

        // A string ignores its pattern, but not its width.
        std::string part = std::visit(
            [&](const auto& value) -> std::string {
                if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::string>)
                    return value;
                else
                    return FormatNumber(value, pattern);
            },
            arguments[index]);
        // Counts in UTF-16 units and never cuts a longer text. 42 gets three blanks in front with
        // width 5, and behind with -5. The limit of 1000 bounds what a text can ask for.
        size_t missing = size_t(std::max(0, std::min(std::abs(width), 1000) - int(Utf16Length(part))));
        if (width > 0)
            part.insert(0, missing, ' ');
        else
            part.append(missing, ' ');
        result += part;
        i = end;
    }
    return result;
}

// The collators need no reset, as they are kept by language.
void SetTextLanguage(std::string_view language) { ShownLanguage = language; }
const std::string& TextLanguage() { return ShownLanguage; }

std::string UpperCase(std::string_view text, std::string_view language) {
    // The locale matters: in Turkish "i" becomes "İ".
    return FromIcu(ToIcu(text).toUpper(LocaleOf(language)));
}
std::string LowerCase(std::string_view text, std::string_view language) {
    return FromIcu(ToIcu(text).toLower(LocaleOf(language)));
}

int CompareTexts(std::string_view a, std::string_view b, std::string_view language) {
    // Kept between calls, since a collator is costly to create. The map is filled without a lock.
    static std::map<std::string, std::unique_ptr<icu::Collator>, std::less<>> collators;
    // Resolved before the search, so that an entry is never stored under the empty name.
    if (language.empty()) language = ShownLanguage;
    auto found = collators.find(language);
    if (found == collators.end()) {
        UErrorCode error = U_ZERO_ERROR;
        std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(LocaleOf(language), error));
        if (U_FAILURE(error)) throw std::runtime_error("no order of letters for this language");
        found = collators.emplace(language, std::move(collator)).first;
    }
    UErrorCode error = U_ZERO_ERROR;
    return found->second->compare(ToIcu(a), ToIcu(b), error);
}

std::string ShortDate(DateTime date) { return FormatDate(date, u"yMd"); }
// "j" is ICU's sign for the hour as the locale prefers it, by 12 or by 24.
std::string DateAndTime(DateTime date) { return FormatDate(date, u"yMdjm"); }

// ---- code units ----
// ICU's own conversions refuse single halves of pairs, which stored texts may hold.

std::u16string ToUtf16(std::string_view utf8) {
    std::u16string result;
    result.reserve(utf8.size());
    for (size_t i = 0; i < utf8.size();) {
        auto first = uint8_t(utf8[i++]);
        // The number of bytes to follow. 0xC0 and 0xC1 could only begin a form that is too long,
        // and 0xF5 and above lie beyond Unicode. These and stray following bytes give -1.
        int more = first < 0x80                    ? 0
                   : first >= 0xC2 && first < 0xE0 ? 1
                   : (first & 0xF0) == 0xE0        ? 2
                   : first >= 0xF0 && first < 0xF5 ? 3
                                                   : -1;
        // Keeps the payload of the first byte: 5, 4 or 3 bits for 1, 2 or 3 more bytes. C3 A9
        // gives 3, then 3 << 6 | 0x29 = 0xE9.
        uint32_t code = more <= 0 ? first : uint32_t(first & (0x3F >> more));
        size_t next = i;
        // Setting `more` to -1 also ends this loop.
        for (int k = 0; k < more; ++k, ++next) {
            if (next >= utf8.size() || (uint8_t(utf8[next]) & 0xC0) != 0x80)
                more = -1;
            else
                code = code << 6 | (uint8_t(utf8[next]) & 0x3F);
        }
        // Halves of pairs, 0xD800 to 0xDFFF, are let through on purpose.
        bool isTooLong = (more == 2 && code < 0x800) || (more == 3 && (code < 0x10000 || code > 0x10FFFF));
        if (more < 0 || isTooLong) {
            // `i` stands just behind the first byte, so the next bytes are read afresh and a
            // letter after a broken sequence is not lost.
            result += u'\uFFFD';
            continue;
        }
        i = next;
        if (code >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves a subtraction. U+1F600 gives D83D
            // and DE00.
            result += char16_t(0xD7C0 + (code >> 10));
            result += char16_t(0xDC00 + (code & 0x3FF));
        } else {
            result += char16_t(code);
        }
    }
    return result;
}

std::string ToUtf8(std::u16string_view utf16) {
    std::string result;
    result.reserve(utf16.size());
    for (size_t i = 0; i < utf16.size(); ++i) {
        uint32_t code = utf16[i];
        // A half without its partner keeps its own code and is written as three bytes, which
        // ToUtf16 reads back as the same half.
        if ((code & 0xFC00) == 0xD800 && i + 1 < utf16.size() && (utf16[i + 1] & 0xFC00) == 0xDC00)
            code = 0x10000 + ((code & 0x3FF) << 10) + (utf16[++i] & 0x3FF);
        if (code < 0x80) {
            result += char(code);
            continue;
        }
        int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        // The shifted mask gives C0, E0 or F0 for 1, 2 or 3 following bytes. 0xE9 becomes C3, then
        // A9.
        result += char((0xF00 >> (more + 1) & 0xFF) | code >> (6 * more));
        while (more--) result += char(0x80 | (code >> (6 * more) & 0x3F));
    }
    return result;
}

size_t Utf16Length(std::string_view utf8) {
    size_t length = 0;
    // Following bytes count nothing, and a first byte of a four-byte form counts two, for its
    // pair. For well-formed text this equals the size of ToUtf16's result.
    for (char c : utf8) length += (uint8_t(c) & 0xC0) != 0x80 ? uint8_t(c) >= 0xF0 ? 2 : 1 : 0;
    return length;
}

}  // namespace engine
