/*
 * Times three ways of taking in the same JSON text: the tree parser alone, the engine's Parse, and
 * Deserialize down to structs. Compared with each other, they show what each further step costs.
 * The text is itself serialized from the structs, so it fits the records it is read into.
 */
#include <benchmark/benchmark.h>

#include "engine/data/Json.h"

using namespace engine;

// A configuration as the game has it: some 6,000 members in records, lists and maps.
namespace {
struct Item {
    int Id = 0;
    std::string Name;
    float Weight = 0, Price = 0;
    bool Enabled = false;
    std::vector<float> Steps;
};
struct Group {
    int Level = 0;
    std::vector<Item> Items;
    OrderedMap<std::string, int> Counts;
};
struct Configuration {
    std::vector<Group> Groups;
};

std::string Text() {
    static const std::string text = [] {
        Configuration configuration;
        // 20 groups of 40 items with six members each make 4,800, to which come 800 counts, 60
        // members of groups and the list itself: 5,661.
        for (int g = 0; g < 20; ++g) {
            Group& group = configuration.Groups.emplace_back();
            group.Level = g;
            for (int i = 0; i < 40; ++i) {
                group.Items.push_back(
                    {i, "equipment_" + std::to_string(i), 0.1f * float(i), 99.5f, i % 2 == 0, {1, 2.5f, 3}});
                group.Counts["equipment_" + std::to_string(i)] = i;
            }
        }
        return Json::Serialize(configuration);
    }();
    return text;
}

void BareParse(benchmark::State& state) {
    // Fetched ahead of the loop, so that building the text is not timed.
    std::string text = Text();
    for (auto _ : state) benchmark::DoNotOptimize(JsonTree::parse(text));
}
void Parse(benchmark::State& state) {
    std::string text = Text();
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(text));
}
void IntoRecords(benchmark::State& state) {
    std::string text = Text();
    for (auto _ : state) benchmark::DoNotOptimize(Json::Deserialize<Configuration>(text));
}
BENCHMARK(BareParse)->Unit(benchmark::kMicrosecond);
BENCHMARK(Parse)->Unit(benchmark::kMicrosecond);
BENCHMARK(IntoRecords)->Unit(benchmark::kMicrosecond);
}  // namespace

RECORD(Item, void, Id, Name, Weight, Price, Enabled, Steps)
RECORD(Group, void, Level, Items, Counts)
RECORD(Configuration, void, Groups)
