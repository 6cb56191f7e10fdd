/*
 * Turns the layers in the physics settings into a table of names and bit rows, and answers lookups
 * from it. The table is loaded on first use through TheTable, and the JSON forms go through it to
 * write layers by name and read them back.
 */
#include "engine/physics/Layers.h"

#include <array>

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/physics/PhysicsSettings.h"

namespace engine {

namespace {

struct Table {
    std::array<std::string, 32> Names;
    std::array<uint32_t, 32> Meets{};
    bool IsRead = false;

    // Writes both rows so that the relation holds either way round: for layers 1 and 3, row 1
    // gains bit 8 and row 3 gains bit 2.
    void Set(int a, int b, bool meet) {
        uint32_t bitA = 1u << a, bitB = 1u << b;
        Meets[size_t(a)] = meet ? Meets[size_t(a)] | bitB : Meets[size_t(a)] & ~bitB;
        Meets[size_t(b)] = meet ? Meets[size_t(b)] | bitA : Meets[size_t(b)] & ~bitA;
    }
    int Find(std::string_view name) const {
        auto found = std::find(Names.begin(), Names.end(), name);
        // Unused slots have empty names, so an empty name would otherwise match the first of them.
        return found == Names.end() || name.empty() ? -1 : int(found - Names.begin());
    }
};

Table Load() {
    Table table;
    const auto& layers = PhysicsSettings::Get().Layers;
    table.IsRead = PhysicsSettings::Get().AreRead;
    for (const auto& [name, layer] : layers)
        if (layer.Number >= 0 && layer.Number < 32)
            table.Names[size_t(layer.Number)] = name;
        else
            Log::Error("physics.json: layer {} has the number {}", name, layer.Number);
    // A second pass, because a layer may name one that comes later in the list. It is enough that
    // one of the two names the other; pairs that nobody names do not meet.
    for (const auto& [name, layer] : layers)
        for (const std::string& other : layer.Meets)
            if (int a = table.Find(name), b = table.Find(other); a >= 0 && b >= 0)
                table.Set(a, b, true);
            else
                Log::Error("physics.json: {} meets {}, which is no layer", name, other);
    return table;
}

Table& TheTable() {
    static Table table;
    // As long as the settings report that they are not read, each call loads the table again.
    if (!table.IsRead) table = Load();
    return table;
}

}  // namespace

int Layers::Find(std::string_view name) {
    int layer = TheTable().Find(name);
    if (layer < 0) Log::ErrorOnce("there is no layer called {}", name);
    return layer;
}

const std::string& Layers::Name(int layer) { return TheTable().Names.at(size_t(layer)); }
bool Layers::Meet(int a, int b) { return TheTable().Meets[size_t(a)] & (1u << b); }

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
    // Starts from no bits, since a default mask holds all layers. Unknown names are logged by Find
    // and left out.
    LayerMask mask{0};
    for (std::string_view name : names)
        if (int layer = Layers::Find(name); layer >= 0) mask.Bits |= 1u << layer;
    return mask;
}

namespace {
// Takes a number from 0 to 31 or a known name and throws on anything else.
int Read(const JsonTree& tree) {
    if (tree.is_number_integer() && tree >= 0 && tree < 32) return tree.get<int>();
    int layer = tree.is_string() ? TheTable().Find(tree.get<std::string>()) : -1;
    if (layer < 0) throw std::runtime_error("there is no layer " + tree.dump());
    return layer;
}
JsonTree Written(int layer) {
    const std::string& name = Layers::Name(layer);
    // A layer without a name is written as its number, which Read accepts.
    return name.empty() ? JsonTree(layer) : JsonTree(name);
}
}  // namespace

void JsonForm<LayerNumber>::Write(const LayerNumber& layer, JsonTree& tree) { tree = Written(layer.Value); }
void JsonForm<LayerNumber>::Read(const JsonTree& tree, LayerNumber& layer) { layer.Value = engine::Read(tree); }

void JsonForm<LayerMask>::Write(const LayerMask& mask, JsonTree& tree) {
    tree = JsonTree::array();
    for (int layer = 0; layer < 32; ++layer)
        if (mask.Contains(layer)) tree.push_back(Written(layer));
}
void JsonForm<LayerMask>::Read(const JsonTree& tree, LayerMask& mask) {
    // Clears the default of all layers first; [1, 3] then gives 2 | 8 = 10.
    mask.Bits = 0;
    for (const JsonTree& layer : tree) mask.Bits |= 1u << engine::Read(layer);
}

}  // namespace engine
