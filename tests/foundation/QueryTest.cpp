/*
 * Checks the operators that are chained with | over lists and ranges. Where, Select and Every only
 * describe a walk, which happens when something like ToList or Any asks for items, and happens
 * again for each such request. The counter in the first test makes these walks visible.
 */
#include "foundation/Query.h"

#include <gtest/gtest.h>

#include "foundation/DictionaryExtensions.h"

using namespace Query;

namespace {
struct Shape {
    // Makes the type polymorphic, which telling a Circle behind a Shape pointer needs.
    virtual ~Shape() = default;
};
struct Circle : Shape {};
using Numbers = std::vector<int>;
int ByTens(int a, int b) { return a / 10 - b / 10; }
}  // namespace

TEST(QueryTest, LazyOperatorsWalkAnewAndCallOncePerItem) {
    Numbers numbers{1, 2, 3, 4, 5, 6, 7};
    int calls = 0;
    auto squares = numbers | Where([&](int n) { return ++calls, n % 2 == 1; }) | Select([](int n) { return n * n; });
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(squares | ToList(), (Numbers{1, 9, 25, 49}));
    EXPECT_EQ(calls, 7);
    numbers.push_back(9);
    EXPECT_EQ(squares | LastOrDefault(), 81);
    // The second walk covers all eight numbers, 7 + 8 = 15. Any then stops at the third, whose
    // square is 9, which makes 18.
    EXPECT_EQ(calls, 15);
    EXPECT_TRUE(squares | Any([](int n) { return n == 9; }));
    EXPECT_EQ(calls, 18);

    EXPECT_EQ(numbers | Every(3) | ToList(), (Numbers{1, 4, 7}));
    EXPECT_EQ(numbers | Every(0) | Count(), 8);
    EXPECT_EQ(Range(5, 3) | ToList(), (Numbers{5, 6, 7}));
    EXPECT_FALSE(Range(5, -2) | Any());
    EXPECT_EQ(Query::Repeat(std::string("x"), 2) | Count(), 2);

    // Where passes on references into the list, so this changes the list itself.
    for (int& n : numbers | Where([](int n) { return n > 6; })) n = 0;
    EXPECT_EQ(numbers, (Numbers{1, 2, 3, 4, 5, 6, 0, 0}));
}

TEST(QueryTest, ListsGiveThemselves) {
    Numbers numbers{21, 12, 20, 11};
    auto& list = numbers | ToList();
    EXPECT_EQ(&list, &numbers);
    // A list is sorted in place and not copied. Equal items keep their order: 12 stays before 11
    // and 21 before 20. A Range is no list and yields a new one.
    EXPECT_EQ(&(numbers | OrderBy(ByTens)), &numbers);
    EXPECT_EQ(numbers, (Numbers{12, 11, 21, 20}));
    EXPECT_EQ(Range(0, 3) | OrderBy([](int a, int b) { return b - a; }), (Numbers{2, 1, 0}));
}

TEST(QueryTest, ChoosesSingleItems) {
    Numbers numbers{21, 12, 20, 11}, none;
    // Of the equals 21 and 20 the first wins, and Min does the same with 12 and 11.
    EXPECT_EQ(numbers | Max(ByTens), 21);
    EXPECT_EQ(numbers | Min(ByTens), 12);
    EXPECT_EQ(none | Max(ByTens), 0);
    EXPECT_EQ(none | FirstOrDefault(), 0);
    EXPECT_EQ(numbers | FirstOrDefault([](int n) { return n < 20; }), 12);
    for (auto [index, expected] : {std::pair(-1, 0), {0, 21}, {3, 11}, {4, 0}}) {
        EXPECT_EQ(numbers | ElementAtOrDefault(index), expected);
        // Every(1) passes all items but is no longer a list, so the same answers must come from
        // walking.
        EXPECT_EQ(numbers | Every(1) | ElementAtOrDefault(index), expected);
    }
    Circle circle;
    Shape shape;
    std::vector<Shape*> shapes{&shape, nullptr, &circle};
    EXPECT_EQ(shapes | OfType<Circle>() | ToList(), std::vector{&circle});
}

TEST(QueryTest, CollectsByKey) {
    std::vector<std::pair<std::string, int>> pairs{{"b", 1}, {"a", 2}, {"b", 3}};
    auto map = pairs | ToDictionary([](const auto& p) { return p; });
    // The later pair with key b replaces the earlier one.
    EXPECT_EQ(map, (OrderedMap<std::string, int>{{"b", 3}, {"a", 2}}));
    UpdateOrAdd(map, "a", 5);
    UpdateOrAdd(map, "c", 4);
    // UpdateOrAdd adds to a number that is there: a is 2 + 5 = 7, c is 4, and the missing d gives
    // 100, together 111. For the lists below it appends.
    EXPECT_EQ(GetOrDefault(map, "a", 0) + GetOrDefault(map, "c", 0) + GetOrDefault(map, "d", [] { return 100; }), 111);
    std::map<int, Numbers> lists;
    UpdateOrAdd(lists, 1, 7);
    UpdateOrAdd(lists, 1, 7);
    EXPECT_EQ(lists[1], (Numbers{7, 7}));
}

TEST(QueryTest, ComparesSequences) {
    Numbers two{1, 2}, three{1, 2, 3};
    const Numbers* none = nullptr;
    EXPECT_TRUE(SequenceEqual(two, Range(1, 2)));
    EXPECT_FALSE(SequenceEqual(two, three) || SequenceEqual(three, two));
    EXPECT_TRUE(SequenceEqual(none, none));
    Numbers empty;
    // Null equals null, but not an empty list.
    EXPECT_FALSE(SequenceEqual(none, &empty));
}
