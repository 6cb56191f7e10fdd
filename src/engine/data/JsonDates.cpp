// Dates in texts: 2018-03-01T12:30:05.25Z.
#include <charconv>
#include <chrono>

#include "engine/core/Time.h"
#include "engine/data/Json.h"

namespace engine {

std::string DateText(DateTime date) {
    DateTime::Parts d = date.Split();
    std::string text =
        fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", d.Year, d.Month, d.Day, d.Hour, d.Minute, d.Second);
    // Leading zeros are kept and trailing ones cut: 2500000 ticks give ".25", 500 give ".00005". A
    // whole second gets no fraction, so the cut stops at a digit.
    if (int64_t fraction = date.Ticks % DateTime::TicksPerSecond) {
        text += fmt::format(".{:07}", fraction);
        text.erase(text.find_last_not_of('0') + 1);
    }
    if (date.Kind == DateKind::Utc) return text + "Z";
    if (date.Kind == DateKind::Unspecified) return text;
    // The offset is local time minus UTC in whole minutes. At -210 it is written "-03:30"; the
    // sign is written separately because -30 / 60 is 0 and would lose it.
    int64_t minutes = (date.Ticks - date.ToUtc().Ticks) / (60 * DateTime::TicksPerSecond);
    return text + fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', std::abs(minutes) / 60, std::abs(minutes) % 60);
}

namespace {
// Takes a number of so many digits, then the character that ends it, off the text.
bool Take(std::string_view& text, size_t digits, char end, int& number) {
    // On failure the text may already be shortened, so callers must give up then.
    if (text.size() < digits) return false;
    auto [last, error] = std::from_chars(text.data(), text.data() + digits, number);
    // All the digits asked for must be used, so "3-" fails as a month. The last test is there
    // because from_chars would read "-5" as a number.
    if (error != std::errc() || last != text.data() + digits || number < 0) return false;
    text.remove_prefix(digits);
    // An end of 0 means that no closing character is expected.
    if (!end) return true;
    if (!text.starts_with(end)) return false;
    text.remove_prefix(1);
    return true;
}
}  // namespace

std::optional<DateTime> ParseDate(std::string_view text) {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    if (!Take(text, 4, '-', year) || !Take(text, 2, '-', month) || !Take(text, 2, 0, day)) return {};
    // A date alone is valid and means midnight.
    if (!text.empty()) {
        if (text[0] != 'T' && text[0] != ' ') return {};
        text.remove_prefix(1);
        if (!Take(text, 2, ':', hour) || !Take(text, 2, ':', minute) || !Take(text, 2, 0, second)) return {};
    }
    // Checks the day against the calendar, leap years included: 2018-02-30 is refused. The
    // calendar type accepts year 0, hence the separate test below.
    bool isReal = std::chrono::year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)),
                                              std::chrono::day(unsigned(day)))
                      .ok();
    if (!isReal || year < 1 || hour > 23 || minute > 59 || second > 59) return {};
    DateTime date = DateTime::Of(year, month, day, hour, minute, second, DateKind::Unspecified);
    if (text.starts_with('.')) {
        // Digits beyond the seventh are cut and missing ones filled with zeros: ".25" becomes
        // "2500000", the ticks to add. The end is taken from the full run of digits, so the cut
        // ones are skipped too.
        size_t end = std::min(text.find_first_not_of("0123456789", 1), text.size());
        std::string fraction(text.substr(1, std::min<size_t>(end - 1, 7)));
        fraction.resize(7, '0');
        date.Ticks += std::stoi(fraction);
        text.remove_prefix(end);
    }
    if (text.empty()) return date;
    if (text == "Z") return DateTime{date.Ticks, DateKind::Utc};

    int sign = text[0] == '+' ? 1 : text[0] == '-' ? -1 : 0, hours = 0, minutes = 0;
    text.remove_prefix(1);
    if (!sign || !Take(text, 2, ':', hours) || !Take(text, 2, 0, minutes) || !text.empty()) return {};
    // The offset is taken off to reach UTC: 12:00+02:00 is 10:00 UTC. The result is then turned
    // into this machine's local time, so the offset from the text is not kept.
    int64_t offset = sign * (hours * 60 + minutes) * 60 * DateTime::TicksPerSecond;
    return DateTime{date.Ticks, DateKind::Utc}.AddTicks(-offset).ToLocal();
}

void JsonForm<DateTime>::Write(const DateTime& date, JsonTree& tree) { tree = {{"$date", DateText(date)}}; }

// A date that cannot be read is the zero date, never an error.
void JsonForm<DateTime>::Read(const JsonTree& tree, DateTime& date) {
    // A missing member, or a tree that is no object, gives an empty text, which ParseDate refuses
    // like any other unreadable one.
    date = ParseDate(Json::Text(tree, "$date")).value_or(DateTime());
}

}  // namespace engine
