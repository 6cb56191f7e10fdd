// Headers that nearly every file includes and that never change.
#pragma once
#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

#include <fmt/format.h>
#include <glm/glm.hpp>

// The library's literal "..."_json, which nobody uses, has every file compile a whole parser: a tenth of the
// build. This makes its body that of a template, which rests until it is called.
#define JSON_USE_GLOBAL_UDLS 0
#define _json                        \
    _json(const char*, std::size_t); \
    template <class = void>          \
    nlohmann::json UnusedLiteral
#include <nlohmann/json.hpp>
#undef _json
