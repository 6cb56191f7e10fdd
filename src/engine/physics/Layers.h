#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/core/Registry.h"

namespace engine {

// The 32 layers of scene objects and which of them meet. The table comes from `content/physics.json`.
class Layers {
public:
    static int Find(std::string_view name);  // -1, logged once, when there is none of this name
    static const std::string& Name(int layer);
    static bool Meet(int a, int b);
};

// One layer, which files write by its name.
struct LayerNumber {
    int Value = 0;
    bool operator==(const LayerNumber&) const = default;
};

// A set of layers. Files list their names.
struct LayerMask {
    uint32_t Bits = 0xffffffff;

    static LayerMask Of(std::initializer_list<std::string_view> names);
    bool Contains(int layer) const { return Bits & (1u << layer); }
    bool operator==(const LayerMask&) const = default;
};

template <>
struct JsonForm<LayerNumber> {
    static constexpr bool Exists = true;
    static void Write(const LayerNumber& layer, nlohmann::ordered_json& tree);
    static void Read(const nlohmann::ordered_json& tree, LayerNumber& layer);
};
template <>
struct JsonForm<LayerMask> {
    static constexpr bool Exists = true;
    static void Write(const LayerMask& mask, nlohmann::ordered_json& tree);
    static void Read(const nlohmann::ordered_json& tree, LayerMask& mask);
};

}  // namespace engine
