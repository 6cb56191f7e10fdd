/*
 * Writes a time span as text from its sign, days, clock time and fraction; days and fraction
 * appear only when not zero.
 */
#include "foundation/TimeSpan.h"

#include <fmt/format.h>

std::string ToText(TimeSpan span) {
    // Unsigned, because the longest negative span has no positive counterpart.
    bool isNegative = span.count() < 0;
    uint64_t ticks = isNegative ? 0 - uint64_t(span.count()) : uint64_t(span.count());
    uint64_t fraction = ticks % TimeSpan::period::den, seconds = ticks / TimeSpan::period::den;

    std::string text = isNegative ? "-" : "";
    if (uint64_t days = seconds / 86'400) text += fmt::format("{}.", days);
    text += fmt::format("{:02}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
    // Seven digits, one for each decimal of a tick: 500ms leave 5000000 ticks, ".5000000".
    if (fraction) text += fmt::format(".{:07}", fraction);
    return text;
}
