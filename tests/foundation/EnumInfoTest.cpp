/*
 * Checks the value and name lists that ENUMERATION provides for an enum, and the bit helpers that
 * FLAGS enables for it. Both enums are declared out of order, to show that the lists are sorted.
 */
#include "foundation/EnumInfo.h"

#include <gtest/gtest.h>

#include "foundation/FlagExtensions.h"

namespace {
// Bits 0, 12, 4 and 40; the last one needs the 64-bit type.
enum class Section : int64_t { Jump = 1, Kick = 4096, Roll = 16, Late = int64_t(1) << 40 };
FLAGS(Section)
enum class Side { All = -1, None = 0, Left = 2, Right = 1 };
}  // namespace

ENUMERATION(Section, Jump, Kick, Roll, Late)
ENUMERATION(Side, All, None, Left, Right)

TEST(EnumInfoTest, ListsValuesInOrder) {
    using Sides = EnumInfo<Side>;
    // The order is that of unsigned numbers, so All with its -1 comes last, while MinValue and
    // MaxValue below compare with the sign.
    EXPECT_EQ(Sides::Values(), (std::vector{Side::None, Side::Right, Side::Left, Side::All}));
    EXPECT_EQ(Sides::Names(), (std::vector<std::string_view>{"None", "Right", "Left", "All"}));
    EXPECT_EQ(Sides::Count(), 4);
    EXPECT_EQ(Sides::MinValue(), Side::All);
    EXPECT_EQ(Sides::MaxValue(), Side::Left);
    EXPECT_EQ(int(Sides::GetValue(3)), 3);
    EXPECT_EQ(EnumInfo<Section>::MaxValue(), Section::Late);
}

TEST(FlagExtensionsTest, TestsAndEditsBits) {
    // Positions wrap at the width of the type: 32 means bit 0 of an int, and 4 + 64 means bit 4 of
    // a Section.
    EXPECT_TRUE(HasOneFlag(5, 2) && !HasOneFlag(5, 1) && HasOneFlag(1, 32) && HasOneFlag(-1, 31));
    EXPECT_TRUE(HasOneFlag(Section::Late, 40) && HasAllFlag(Section::Roll, 4 + 64));
    auto both = Section::Kick | Section::Roll;
    EXPECT_TRUE(HasOneFlag(both, Section::Kick | Section::Jump));
    EXPECT_FALSE(HasAllFlag(both, Section::Kick | Section::Jump));
    EXPECT_TRUE(HasAllFlag(both, Section(0)));
    EXPECT_EQ(Minus(both, Section::Kick), Section::Roll);
    EXPECT_EQ(Minus(both, Section::Jump), both);
    // Looks at the lowest five bits only: 6 has two of them, while -32 has them all clear.
    EXPECT_TRUE(HasOneBitSet(Section(6), 5));
    EXPECT_FALSE(HasOneBitSet(Section(0), 5) || HasOneBitSet(Section(-32), 5));
    EXPECT_EQ(LastFlaggedIndex(both), 12);
    EXPECT_EQ(LastFlaggedIndex(Section(0)), -1);
    EXPECT_EQ(LastFlaggedIndex(Section(-1)), -1);
}
