#pragma once
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace engine {

// What `read` makes of the file's bytes, or else of the copy kept of the file before it, which then takes its place.
// `read` answers with an optional that is empty for what is damaged; so does this when neither is of use.
template <class F>
auto ReadNewest(const std::string& name, F read) -> std::invoke_result_t<F, const std::string&> {
    if (std::optional<std::string> bytes = Files::Read(name))
        if (auto whole = read(*bytes)) return whole;
    std::optional<std::string> previous = Files::ReadPrevious(name);
    auto whole = previous ? read(*previous) : std::invoke_result_t<F, const std::string&>();
    Files::SetAside(name);
    if (!whole) return {};
    Log::Warning("{} is missing or damaged, the copy before it is used", name);
    Files::Write(name, *previous);
    return whole;
}

// A record from a JSON file of the player's data; a fresh one when there is none.
template <class T>
T ReadKept(const std::string& name) {
    auto read = [&](const std::string& text) -> std::optional<T> {
        try {
            return Json::FromTree<T>(Json::Parse(text));
        } catch (const JsonError& error) {
            Log::Error("{}: {}", name, error.what());
            return {};
        }
    };
    return ReadNewest(name, read).value_or(T());
}

template <class T>
bool Keep(const std::string& name, const T& record) {
    return Files::Write(name, Json::Serialize(record, true));
}

}  // namespace engine
