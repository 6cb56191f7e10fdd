/*
 * Turns JSON text into a tree and back, and reads single values leniently. Parse mends broken
 * surrogate escapes, lets the library's event parser drive TreeBuilder, and has Explain word the
 * error when that fails. The As functions convert one value or give none; the getters by key find
 * it through Member and fall back to the caller's default. Numbers held in strings go through
 * ParseNumber, and fractional ones become text through NumberText.
 */
#include "engine/data/Json.h"

#include <charconv>
#include <unordered_set>

namespace engine {

namespace {

constexpr size_t DeepestNesting = 64;

// Builds the tree. The library's own builder searches all earlier members for each new one, which makes
// large objects slow, and reads any depth.
class TreeBuilder : public nlohmann::json_sax<JsonTree> {
public:
    explicit TreeBuilder(JsonTree& root) : _root(root) {}

    size_t ErrorPosition = 0;
    std::string Error;

    bool null() override { return Put(nullptr); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(int64_t value) override { return Put(value); }
    bool number_unsigned(uint64_t value) override { return Put(value); }
    bool number_float(double value, const std::string&) override { return Put(value); }
    bool string(std::string& value) override { return Put(std::move(value)); }
    bool binary(JsonTree::binary_t&) override { return false; }  // not in texts
    bool start_object(size_t) override { return Open(JsonTree::value_t::object); }
    bool start_array(size_t) override { return Open(JsonTree::value_t::array); }
    bool end_array() override { return _open.pop_back(), true; }
    bool key(std::string& name) override {
        _key = std::move(name);
        return true;
    }
    bool end_object() override {
        // Members are appended unsearched while the object is open, so repeated keys are settled
        // once, at its end.
        KeepLastOfEachKey(Members(*_open.back()));
        _open.pop_back();
        return true;
    }
    bool parse_error(size_t position, const std::string&, const JsonTree::exception& error) override {
        ErrorPosition = position, Error = error.what();
        return false;
    }

private:
    using MemberList = JsonTree::object_t::Container;
    // Reaches the plain list beneath the ordered map, whose own insertion would search for the
    // key.
    static MemberList& Members(JsonTree& object) { return object.get_ref<JsonTree::object_t&>(); }

    template <class T>
    bool Put(T&& value) {
        return Add(std::forward<T>(value)), true;
    }
    template <class T>
    JsonTree* Add(T&& value) {
        // With nothing open, the value is the root itself.
        if (_open.empty()) return &(_root = std::forward<T>(value));
        JsonTree& parent = *_open.back();
        if (parent.is_array()) return &parent.get_ref<JsonTree::array_t&>().emplace_back(std::forward<T>(value));
        // The key event comes just before its value, so the stored name belongs to this member and
        // can be moved out.
        return &Members(parent).emplace_back(std::move(_key), std::forward<T>(value)).second;
    }
    bool Open(JsonTree::value_t kind) {
        // Counts the containers still open: the 64th is accepted and the 65th stops the parser.
        if (_open.size() == DeepestNesting) {
            Error = "more than 64 levels of nesting";
            return false;
        }
        // The kind alone makes an empty object or array, and its address is kept for the values
        // that follow.
        _open.push_back(Add(kind));
        return true;
    }
    // The first place and the last value, as in every other reader.
    static void KeepLastOfEachKey(MemberList& members) {
        std::unordered_map<std::string_view, size_t> places;
        bool repeated = false;
        // Small objects are compared pair by pair, at most 120 comparisons for 16 members, which
        // spares them the hash map when no key repeats.
        if (members.size() <= 16) {
            for (size_t i = 1; i < members.size() && !repeated; ++i)
                for (size_t j = 0; j < i && !repeated; ++j) repeated = members[i].first == members[j].first;
            if (!repeated) return;
        }
        places.reserve(members.size());
        for (size_t i = 0; i < members.size(); ++i) {
            // Maps each key to its first place. In {"a":1,"b":2,"a":3} the third member finds
            // place 0 and moves its 3 there, leaving a:3, b:2. The views point into the member
            // names, so the list must not change before the swap.
            auto [place, added] = places.try_emplace(members[i].first, i);
            if (added) continue;
            members[place->second].second = std::move(members[i].second);
            repeated = true;
        }
        if (!repeated) return;
        // The names in the list are constant, so members cannot be shifted within it; a new list
        // is built and swapped in.
        MemberList kept;
        for (size_t i = 0; i < members.size(); ++i)
            if (places[members[i].first] == i) kept.emplace_back(members[i].first, std::move(members[i].second));
        members.swap(kept);
    }

    JsonTree& _root;
    // The path from the root to the innermost open container. The pointers stay valid because only
    // the last one receives values; an outer list cannot grow and move before the inner one is
    // closed.
    std::vector<JsonTree*> _open;
    std::string _key;
};

// Gives -1 unless there are exactly four characters and the number uses them all, so "12g4" and a
// cut-off escape fail.
int HexValue(std::string_view digits) {
    int value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    return digits.size() == 4 && error == std::errc() && end == digits.data() + 4 ? value : -1;
}

// "\ud83d" without its other half is well-formed text but no character; the parser refuses it.
std::string ReplaceLoneSurrogates(std::string_view text) {
    std::string result(text);
    for (size_t i = 0; i + 1 < result.size(); ++i) {
        if (result[i] != '\\') continue;
        // Steps over the escaped character as well, so in an escaped backslash followed by "ud83d"
        // the letters are not taken for an escape.
        if (result[++i] != 'u') continue;
        int unit = HexValue(std::string_view(result).substr(i + 1, 4));
        if (unit < 0xD800 || unit > 0xDFFF) continue;
        std::string_view next = std::string_view(result).substr(std::min(i + 5, result.size()), 6);
        int second = next.starts_with("\\u") ? HexValue(next.substr(2)) : -1;
        // A high half followed by a low half is a whole character: i stands on the first u, and 10
        // further is the last digit of the second escape. A half without its partner becomes
        // U+FFFD, in the same number of characters, so error positions still fit the original
        // text.
        if (unit < 0xDC00 && second >= 0xDC00 && second <= 0xDFFF)
            i += 10;
        else
            result.replace(i + 1, 4, "fffd");
    }
    return result;
}

std::string Explain(const TreeBuilder& builder, std::string_view text, std::string_view source) {
    size_t position = std::min(builder.ErrorPosition, text.size());
    std::string reason = builder.Error;
    // The library puts its own prefix and the place before " - "; the part after it is the reason.
    if (size_t start = reason.find(" - "); start != std::string::npos) reason = reason.substr(start + 3);
    // The position counts the characters read, so the one before it is where the parser stopped.
    // For "[1,]" it is 4: the bracket is at 3 and the last non-blank before it is the comma at 2,
    // which earns a clearer message.
    if (position >= 2 && (text[position - 1] == ']' || text[position - 1] == '}')) {
        size_t before = text.find_last_not_of(" \t\r\n", position - 2);
        if (before != text.npos && text[before] == ',')
            reason = fmt::format("a comma may not stand before '{}'", text[position - 1]);
    }
    long line = 1 + std::count(text.begin(), text.begin() + long(position), '\n');
    return fmt::format("{}:{}: {}", source.empty() ? "text" : source, line, reason);
}

}  // namespace

JsonTree Json::Parse(std::string_view text, std::string_view source) {
    std::string repaired;
    // The search spares most texts a copy. The view then points into repaired, which therefore has
    // to live until the error has been explained.
    if (text.find("\\ud") != text.npos || text.find("\\uD") != text.npos) text = repaired = ReplaceLoneSurrogates(text);
    JsonTree tree;
    TreeBuilder builder(tree);
    // The last two flags demand that nothing follows the value and let comments be skipped.
    if (!JsonTree::sax_parse(text, &builder, JsonTree::input_format_t::json, true, true))
        throw JsonError(Explain(builder, text, source));
    return tree;
}

std::string Json::Write(const JsonTree& tree, bool indented) {
    // Bytes that are not valid UTF-8 are written as the replacement character instead of raising
    // an exception.
    return tree.dump(indented ? 2 : -1, ' ', false, JsonTree::error_handler_t::replace);
}

// ---- single values ----

std::optional<double> Json::AsNumber(const JsonTree& value) {
    if (value.is_number()) return value.get<double>();
    if (value.is_string()) return ParseNumber(value.get_ref<const std::string&>());
    return {};
}

std::optional<int64_t> Json::AsInteger(const JsonTree& value) {
    // A larger unsigned number would turn negative in the conversion below.
    if (value.is_number_unsigned() && value.get<uint64_t>() > uint64_t(INT64_MAX)) return {};
    if (value.is_number_integer()) return value.get<int64_t>();
    if (value.is_string()) {  // not by way of a double, which would round large ones
        const std::string& text = value.get_ref<const std::string&>();
        int64_t number = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error == std::errc() && end == text.data() + text.size()) return number;
    }
    // Left over are forms such as 3.0, "3.0" and "1e3"; the last gives 1000, while 2.5 gives none.
    std::optional<double> number = AsNumber(value);
    // The limit lies just under 2^63, about 9.22e18, so the cast cannot overflow. Infinity fails
    // it, and NaN fails the comparison with its own whole part.
    if (!number || std::trunc(*number) != *number || std::abs(*number) >= 9.2e18) return {};
    return int64_t(*number);
}

std::optional<bool> Json::AsFlag(const JsonTree& value) {
    if (value.is_boolean()) return value.get<bool>();
    if (value == "true" || value == "True") return true;
    if (value == "false" || value == "False") return false;
    // Any other number counts as true unless it is zero, also when written as a string: "0" is
    // false, "2" is true.
    if (std::optional<double> number = AsNumber(value)) return *number != 0;
    return {};
}

std::optional<std::string> Json::AsText(const JsonTree& value) {
    if (value.is_string()) return value.get<std::string>();
    // The library would write 3.0 as "3.0"; this gives "3", the same text as for the integer.
    if (value.is_number_float()) return NumberText(value.get<double>());
    if (value.is_primitive() && !value.is_null()) return value.dump();
    return {};
}

const JsonTree* Json::Member(const JsonTree& object, std::string_view key) {
    if (!object.is_object()) return nullptr;
    auto found = object.find(key);
    // The pointer leads into the object itself, so it must not be used after the object changes or
    // goes away.
    return found == object.end() || found->is_null() ? nullptr : &*found;
}

int64_t Json::Integer(const JsonTree& object, std::string_view key, int64_t otherwise) {
    const JsonTree* value = Member(object, key);
    // The default serves twice: when the member is absent and when its value cannot be converted.
    return value ? AsInteger(*value).value_or(otherwise) : otherwise;
}
double Json::Number(const JsonTree& object, std::string_view key, double otherwise) {
    const JsonTree* value = Member(object, key);
    return value ? AsNumber(*value).value_or(otherwise) : otherwise;
}
bool Json::Flag(const JsonTree& object, std::string_view key, bool otherwise) {
    const JsonTree* value = Member(object, key);
    return value ? AsFlag(*value).value_or(otherwise) : otherwise;
}
std::string Json::Text(const JsonTree& object, std::string_view key, std::string_view otherwise) {
    const JsonTree* value = Member(object, key);
    return value ? AsText(*value).value_or(std::string(otherwise)) : std::string(otherwise);
}

// ---- numbers ----

namespace {
template <class T>
std::string ShortestText(T value) {
    // The longest shortest form of a double, such as -2.2250738585072014e-308, has 24 characters,
    // so the buffer suffices and the error needs no check.
    char text[32];
    auto [end, error] = std::to_chars(text, text + sizeof text, value);
    return {text, end};
}
}  // namespace

std::string NumberText(double value) { return ShortestText(value); }
// Needs its own overload: 0.1f gives "0.1" here, but widened to double it would give
// "0.10000000149011612".
std::string NumberText(float value) { return ShortestText(value); }

std::optional<double> ParseNumber(std::string_view text) {
    // from_chars accepts a minus but no plus.
    if (text.starts_with('+')) text.remove_prefix(1);
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be the number: "12px", an empty text and a value beyond the range of a
    // double give none.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

}  // namespace engine
