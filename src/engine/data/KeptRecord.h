#pragma once
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace engine {

// A record from a JSON file of the player's data; a fresh one when there is none. A file that cannot be read
// is set aside, and the copy before it counts.
template <class T>
T ReadKept(const std::string& name) {
    auto read = [&](const std::optional<std::string>& text) -> std::optional<T> {
        try {
            return text ? Json::Deserialize<T>(*text) : T();
        } catch (const JsonError& error) {
            Log::Error("{}: {}", name, error.what());
            return {};
        }
    };
    if (std::optional<T> record = read(Files::Read(name))) return *record;
    Files::SetAside(name);
    std::optional<std::string> previous = Files::ReadPrevious(name);
    std::optional<T> record = read(previous);
    if (record && previous) Files::Write(name, *previous);  // or the next start would find nothing
    return record.value_or(T());
}

template <class T>
bool Keep(const std::string& name, const T& record) {
    return Files::Write(name, Json::Serialize(record, true));
}

}  // namespace engine
