/*
 * Evaluates curves and color gradients from their keys, and reads and writes both as JSON.
 * KeyBefore finds the key by binary search, which needs keys in ascending order; Curve then runs a
 * cubic between two keys, Gradient a straight line for color and alpha separately. Both types are
 * registered as assets at start-up, so that a file in their folder goes through the same Read
 * functions.
 */
#include "engine/core/Curve.h"

#include "engine/core/NodeText.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace engine {

namespace {

// The last key at or before this place; none before the first.
template <class Keys>
auto KeyBefore(const Keys& keys, float time) {
    // With keys at 0, 1 and 2 and time 1, the search stops at 2 and the key at 1 is returned. Of
    // keys with equal times the last one counts.
    auto after =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const auto& key) { return t < key.Time; });
    return after == keys.begin() ? keys.end() : after - 1;
}

float Mix(float a, float b, float share) { return a + (b - a) * share; }
Color Mix(const Color& a, const Color& b, float share) {
    return {Mix(a.R, b.R, share), Mix(a.G, b.G, share), Mix(a.B, b.B, share), Mix(a.A, b.A, share)};
}

// Straight lines between keys, the end values beyond them.
template <class Key, class Value>
Value Blend(const std::vector<Key>& keys, float share, Value otherwise) {
    if (keys.empty()) return otherwise;
    auto key = KeyBefore(keys, share);
    if (key == keys.end()) return keys.front().Value;
    auto next = key + 1;
    if (next == keys.end()) return key->Value;
    // Between keys at 0.2 and 0.6, place 0.3 gives a share of 0.25. The next key lies strictly
    // after the place, so the divisor is not zero.
    return Mix(key->Value, next->Value, (share - key->Time) / (next->Time - key->Time));
}

}  // namespace

float Curve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    auto key = KeyBefore(Keys, time);
    if (key == Keys.end()) return Keys.front().Value;
    auto next = key + 1;
    if (next == Keys.end()) return key->Value;
    if (!std::isfinite(key->OutTangent) || !std::isfinite(next->InTangent)) return key->Value;  // a step

    float length = next->Time - key->Time;
    float t = (time - key->Time) / length, t2 = t * t, t3 = t2 * t;
    // A cubic Hermite curve. Tangents are slopes per unit of time, while t runs from 0 to 1, hence
    // the factor length. From (0, 0) to (2, 2) with both slopes 1, time 1 gives 0.25 + 1 - 0.25 =
    // 1, on the straight line.
    return (2 * t3 - 3 * t2 + 1) * key->Value + (t3 - 2 * t2 + t) * key->OutTangent * length +
           (3 * t2 - 2 * t3) * next->Value + (t3 - t2) * next->InTangent * length;
}

Color Gradient::Evaluate(float share) const { return Blend(Colors, share, White).WithAlpha(Blend(Alphas, share, 1.f)); }

// ---- in files ----------------------------------------------------------------------------------------

void JsonForm<Curve>::Write(const Curve& curve, JsonTree& tree) {
    tree = JsonTree::array();
    for (const Curve::KeyPoint& key : curve.Keys) tree.push_back({key.Time, key.Value, key.InTangent, key.OutTangent});
}

void JsonForm<Curve>::Read(const JsonTree& tree, Curve& curve) {
    auto numbers = Json::FromTree<std::vector<std::vector<float>>>(tree);
    curve.Keys.clear();
    for (const std::vector<float>& key : numbers) {
        if (key.size() != 2 && key.size() != 4)
            throw std::runtime_error("a key is [time, value] or [time, value, in, out]");
        // Equal times are refused too, since slope below divides by the difference.
        if (!curve.Keys.empty() && key[0] <= curve.Keys.back().Time)
            throw std::runtime_error("the times of a curve ascend");
        curve.Keys.push_back({key[0], key[1]});
    }
    // Without tangents, keys are joined by straight lines.
    for (size_t i = 0; i < numbers.size(); ++i) {
        auto slope = [&](size_t from) {
            const Curve::KeyPoint &a = curve.Keys[from], &b = curve.Keys[from + 1];
            return (b.Value - a.Value) / (b.Time - a.Time);
        };
        bool isGiven = numbers[i].size() == 4;
        // For [0, 0], [1, 2], [3, 2] the middle key gets 2 going in and 0 going out. The outermost
        // tangents have no neighbour and get 0; Evaluate does not use them.
        curve.Keys[i].InTangent = isGiven ? numbers[i][2] : i > 0 ? slope(i - 1) : 0;
        curve.Keys[i].OutTangent = isGiven ? numbers[i][3] : i + 1 < numbers.size() ? slope(i) : 0;
    }
}

void JsonForm<Gradient>::Write(const Gradient& gradient, JsonTree& tree) {
    tree = JsonTree::array();
    // The file has one color per place, so alpha is evaluated at the places of the color keys.
    for (const Gradient::ColorKey& key : gradient.Colors)
        tree.push_back({key.Time, Json::ToTree(key.Value.WithAlpha(gradient.Evaluate(key.Time).A))});
}

void JsonForm<Gradient>::Read(const JsonTree& tree, Gradient& gradient) {
    gradient.Colors.clear();
    gradient.Alphas.clear();
    for (const JsonTree& key : tree) {
        if (!key.is_array() || key.size() != 2) throw std::runtime_error("a key is [place, color]");
        float place = Json::FromTree<float>(key[0]);
        Color color = ContentFiles::ReadColor(key[1]);
        gradient.Colors.push_back({place, color});
        gradient.Alphas.push_back({place, color.A});
    }
}

namespace {
template <class T>
bool RegisterFolder(std::string folder) {
    Resources::Register(typeid(T), {folder, {".json"}, [folder](const std::string&, std::string_view path) {
                                        auto asset = std::make_shared<T>();
                                        std::string file = fmt::format("{}/{}.json", folder, path);
                                        JsonForm<T>::Read(Json::Parse(Resources::ReadFile(file), file), *asset);
                                        return asset;
                                    }});
    return true;
}
// Set during static initialisation; RegisterFolder returns true, so the second call is made as
// well.
const bool areRegistered = RegisterFolder<Curve>("curves") && RegisterFolder<Gradient>("gradients");
}  // namespace

}  // namespace engine
