#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include <nlohmann/json.hpp>

#include "engine/core/Registry.h"
#include "engine/data/OrderedMap.h"

namespace engine {

using JsonTree = nlohmann::ordered_json;

// The names that "$type" may choose in one kind of text, with the classes they stand for. Anything
// else voids that value only.
using TypeNames = std::map<std::string, std::string, std::less<>>;  // name in the text -> class name

// Asked first for each value that is read; true when it has read the value itself. Scene files resolve
// references, assets and bindings this way; without one, references and bindings stay as they are and
// assets are loaded by path.
using ValueReader = std::function<bool(const JsonTree&, const ValueType&, void* value)>;

// A text that is no JSON, or not of the wanted form.
struct JsonError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Reads and writes registered records. Rules: members as declared, maps as filled; keys are found by
// exact match, then without regard to case; what the text lacks or has as null keeps the constructor's
// value; what it has replaces lists, maps and records whole; enumerations are numbers, read also by
// name; absent references are null.
class Json {
public:
    // ---- trees ----
    // Text with comments. Malformed text throws a JsonError with `source`, line and reason.
    static JsonTree Parse(std::string_view text, std::string_view source = {});
    static std::string Write(const JsonTree& tree, bool indented = false);

    // ---- records ----
    template <class T>
    static std::string Serialize(const T& value, bool indented = false) {
        return Write(ToTree(TypeOf<T>(), &value), indented);
    }
    template <class T>
    static JsonTree ToTree(const T& value) {
        return ToTree(TypeOf<T>(), &value);
    }
    // Throws a JsonError on malformed text, and on a value of the wrong kind with its place. An
    // empty text gives an absent shared record, and throws for a value.
    template <class T>
    static T Deserialize(std::string_view text, const TypeNames* types = nullptr) {
        T value{};
        Read(text, TypeOf<T>(), &value, types);
        return value;
    }
    template <class T>
    static T FromTree(const JsonTree& tree, const TypeNames* types = nullptr) {
        T value{};
        FromTree(tree, TypeOf<T>(), &value, types);
        return value;
    }
    // Members that the text has replace those of the value; the others stay.
    template <class T>
    static void Populate(T& value, std::string_view text, const TypeNames* types = nullptr) {
        Read(text, TypeOf<T>(), &value, types);
    }
    // A copy that shares nothing with the original.
    template <class T>
    static T Copy(const T& value) {
        return FromTree<T>(ToTree(value));
    }

    static JsonTree ToTree(const ValueType& type, const void* value);
    static void FromTree(const JsonTree& tree, const ValueType& type, void* value, const TypeNames* types = nullptr,
                         const ValueReader* reader = nullptr);

    // ---- single members, forgiving: absent or unreadable gives the default ----
    static const JsonTree* Member(const JsonTree& object, std::string_view key);  // null counts as absent
    static int64_t Integer(const JsonTree& object, std::string_view key, int64_t otherwise = 0);
    static double Number(const JsonTree& object, std::string_view key, double otherwise = 0);
    static bool Flag(const JsonTree& object, std::string_view key, bool otherwise = false);
    static std::string Text(const JsonTree& object, std::string_view key, std::string_view otherwise = {});

    // One value whatever its kind: 3, 3.0 and "3" are the same integer, "true" and "True" the same flag.
    static std::optional<int64_t> AsInteger(const JsonTree& value);
    static std::optional<double> AsNumber(const JsonTree& value);
    static std::optional<bool> AsFlag(const JsonTree& value);
    static std::optional<std::string> AsText(const JsonTree& value);

private:
    static void Read(std::string_view text, const ValueType& type, void* value, const TypeNames* types);
};

// What is written beside a placed object: texts with values of any kind. Numbers and flags are
// answered through their text form; what cannot be read is absent and logged once.
class ValueMap {
public:
    OrderedMap<std::string, JsonTree> Values;

    bool Has(const std::string& key) const { return Values.contains(key); }
    std::optional<int> Integer(const std::string& key) const;
    std::optional<float> Number(const std::string& key) const;
    std::optional<bool> Flag(const std::string& key) const;
    std::optional<std::string> Text(const std::string& key) const;
    void Set(const std::string& key, JsonTree value) { Values[key] = std::move(value); }

private:
    const JsonTree* Find(const std::string& key) const;
};
template <>
struct JsonForm<ValueMap> {
    static constexpr bool Exists = true;
    static void Write(const ValueMap&, JsonTree&);
    static void Read(const JsonTree&, ValueMap&);
};

// The shortest text that gives the number back, with a point whatever the system's language.
std::string NumberText(double value);
std::string NumberText(float value);
std::optional<double> ParseNumber(std::string_view text);

// 2018-03-01T12:30:05.25Z; a local time ends with its offset, one of unspecified kind with nothing.
std::string DateText(DateTime date);
std::optional<DateTime> ParseDate(std::string_view text);

}  // namespace engine
