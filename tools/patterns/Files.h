#pragma once
#include <filesystem>
#include <initializer_list>
#include <stdexcept>

#include <fmt/format.h>
#include <glm/glm.hpp>
#include <nlohmann/json.hpp>

using Json = nlohmann::ordered_json;
using Path = std::filesystem::path;
using Vector2 = glm::vec2;

// Stops the work on a file, with the reason for its author.
template <class... A>
[[noreturn]] void Refuse(fmt::format_string<A...> reason, A&&... arguments) {
    throw std::runtime_error(fmt::format(reason, std::forward<A>(arguments)...));
}

Json ReadJson(const Path& file);
void WriteIfChanged(const Path& file, const std::string& text);
void RemoveUnwritten(const Path& folder);  // what earlier runs made of sources that are gone
std::string Md5(std::string_view text);    // 32 hexadecimal digits

const Json& Need(const Json& object, const std::string& key);
void AllowOnly(const Json& object, std::initializer_list<std::string_view> keys);  // a misspelt one is refused
Vector2 ToVector(const Json& pair);
std::vector<Vector2> ToVectors(const Json& pairs);
