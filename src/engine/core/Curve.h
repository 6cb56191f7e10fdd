#pragma once
#include <vector>

#include "engine/core/Asset.h"
#include "engine/core/Registry.h"

namespace engine {

// A value over time from keys with tangents; linear from (0, 0) to (1, 1) unless told otherwise.
class Curve : public Asset {
public:
    struct KeyPoint {
        float Time = 0, Value = 0;
        float InTangent = 0, OutTangent = 0;  // value per time
    };
    std::vector<KeyPoint> Keys{{0, 0, 1, 1}, {1, 1, 1, 1}};  // ascending times

    float Evaluate(float time) const;  // before the first and after the last key: their values
};

// A colour over 0 to 1, with keys for colour and for alpha apart.
class Gradient : public Asset {
public:
    struct ColorKey {
        float Time = 0;
        Color Value;
    };
    struct AlphaKey {
        float Time = 0;
        float Value = 1;
    };
    std::vector<ColorKey> Colors{{0, White}};
    std::vector<AlphaKey> Alphas{{0, 1}};

    Color Evaluate(float share) const;
};

// In files: a list of [time, value], joined by straight lines, or of [time, value, in, out] with tangents.
template <>
struct JsonForm<Curve> {
    static constexpr bool Exists = true;
    static void Write(const Curve&, nlohmann::ordered_json&);
    static void Read(const nlohmann::ordered_json&, Curve&);
};
// In files: a list of [place, color].
template <>
struct JsonForm<Gradient> {
    static constexpr bool Exists = true;
    static void Write(const Gradient&, nlohmann::ordered_json&);
    static void Read(const nlohmann::ordered_json&, Gradient&);
};

}  // namespace engine
