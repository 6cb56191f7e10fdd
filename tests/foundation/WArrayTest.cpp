/*
 * Checks how the array grows, shrinks, copies from itself and refuses bad arguments. Count and
 * capacity are separate, and Buffer() shows spare slots too, so the tests watch both numbers.
 */
#include "foundation/WArray.h"

#include <gtest/gtest.h>

namespace {
using Array = WArray<int>;
using Rules = Array::ResizeRules;
}  // namespace

TEST(WArrayTest, GrowsByItsRule) {
    struct Case {
        Array Start;
        std::vector<int> Capacities;
    };
    // The capacities are those after successive calls of Add. In the third case doubling would
    // turn 3 into 6, but the last argument, 1, limits growth to one slot: 4, then 5.
    Case cases[] = {{Array(), {1, 2, 4, 4, 8}},
                    {Array(0, Rules::Multiply, 3, 100), {1, 3, 3, 9, 9}},
                    {Array(3, Rules::Multiply, 2, 1), {3, 3, 3, 4, 5}},
                    {Array(0, Rules::Add, 3, 0), {3, 3, 3, 6, 6}}};
    for (Case& c : cases)
        for (int capacity : c.Capacities) {
            c.Start.Add(1);
            EXPECT_EQ(c.Start.Capacity(), capacity);
        }

    Array array;
    array.Set(7, 5);
    EXPECT_EQ(array.Capacity(), 12);
    EXPECT_EQ(array.Count(), 6);
    // Items beyond the new capacity are dropped, so the count falls from 6 to 3.
    array.SetCapacity(3);
    EXPECT_EQ(array.Count(), 3);
    array.SetCapacity(-1);
    array.SetCapacity(5);
    EXPECT_EQ(array.Capacity(), 6);
}

TEST(WArrayTest, RemovesAndClears) {
    Array array;
    array.AddRange(std::vector{5, 6, 7});
    // Three items leave a fourth slot holding 0, which must not be found.
    EXPECT_FALSE(array.Remove(0) || array.Contains(0));
    array.RemoveAt(0);
    EXPECT_EQ(array.Buffer(), (std::vector{6, 7, 0, 0}));
    array.RemoveLast();
    array.Add(array[0]);  // one of its own
    array.AddRange(array);
    // Four sixes fill all four slots here, so the whole buffer adds no zeros.
    array.AddRange(array.Buffer());
    EXPECT_EQ(std::vector(array.begin(), array.end()), std::vector(8, 6));
    array.Clear(false, false);
    EXPECT_EQ(array[0], 6);
    array.RemoveLast();
    array.Clear(true);
    EXPECT_EQ(array.Capacity(), 0);
}

TEST(WArrayTest, RefusesMisuse) {
    // Room for two but no items: RemoveAt(0) already fails.
    Array array(2), full;
    full.Resize(3);
    EXPECT_THROW(array[2], std::out_of_range);
    EXPECT_THROW(array[-1], std::out_of_range);
    EXPECT_THROW(array.RemoveAt(0), std::out_of_range);
    EXPECT_THROW(array.Resize(-1), std::out_of_range);
    EXPECT_THROW(array.Set(1, -1), std::out_of_range);
    EXPECT_THROW(full.CopyTo(array, 0), std::out_of_range);
    // A step of 0 or a factor of 1 would never grow the array.
    EXPECT_THROW(Array(0, Rules::Add, 0, 5), std::out_of_range);
    EXPECT_THROW(Array(0, Rules::Multiply, 1, 5), std::out_of_range);
    EXPECT_THROW(Array(0, Rules::Multiply, 2, 0), std::out_of_range);
    EXPECT_THROW(Array(-1), std::out_of_range);
}
