/*
 * Checks the tree format of the cache from three sides: the exact bytes, the lookup of values by
 * id and type, and the refusal of blocks that are damaged or contradict themselves. Writer builds
 * regular trees for Reader, while EncryptedStreamWriter puts together contents by hand. The seeds
 * are shared static state, so the fixture sets them anew before each test and a test may change
 * them freely.
 */
#include "backend/cache/BinaryFileFormat.h"

#include <gtest/gtest.h>

#include "engine/data/Digest.h"
#include "engine/data/TextFormat.h"

namespace {

using Writer = BinaryFileFormatWriter<uint8_t>;
using Reader = BinaryFileFormatReader<uint8_t>;

// With seeds of zero the values stand in a block as they are.
struct TreeFile : testing::Test {
    TreeFile() { EncryptedStreams::SetSeeds(0, 0, "0123456789abcdef"); }
    // Leaves out the 18 bytes that stand before the first written value, so the expected texts
    // begin with the content.
    static std::string Payload(const std::string& block) { return UpperCase(Hex(block.substr(18))); }
};

}  // namespace

TEST_F(TreeFile, HasTheseBytes) {
    Writer tree;
    tree.BeginList(10);
    tree.Write(10, std::string("ab"));
    tree.EndList();
    // After ten bytes for the root comes 50, which is 80 for a list, then its id 0A and its count
    // 1. The text follows as 19, which is 25, with the id 0A, the length 2 and two bytes for each
    // character. The last test writes the same type numbers by hand.
    EXPECT_EQ(Payload(tree.SaveToByteArray()), "0101000000010000000150"
                                               "0A00000001"
                                               "190A0000000200610062");

    // Longer numbers don't stand in plain byte order: 01020304 becomes 01030204, with the middle
    // bytes exchanged. Small counts like those above don't show it, as only their last byte is
    // set.
    EncryptedStreamWriter numbers;
    numbers.WriteInt16(0x0102);
    numbers.WriteInt32(0x01020304);
    numbers.WriteInt32(-2);
    numbers.WriteInt64(0x0102030405060708);
    EXPECT_EQ(Payload(numbers.SaveToByteArray()), "0102"
                                                  "01030204"
                                                  "FFFFFFFE"
                                                  "0205040703060108");
    // A byte below 16 gets a single digit, so this is "aff" and not "0aff".
    EXPECT_EQ(EncryptedStreams::BytesToString("\x0a\xff"), "aff");
}

TEST_F(TreeFile, FindsValuesByIdAndType) {
    Writer tree;
    tree.Write(1, int16_t(-5));
    // The same id as the line before but another type, so both values are kept and can be found.
    tree.Write(1, std::string("text"));
    tree.Write(2, std::vector<int32_t>{7, 8, 9});
    tree.WriteDateTime(3, DateTime::Of(2018, 3, 1));
    tree.WriteFloatString(4, 0.1f);
    tree.BeginDictionaryKeyTypeByte(5);
    tree.Write(9, true);                // values belong into pairs
    for (uint8_t key : {30, 40, 30}) {  // the second 30 is refused
        tree.BeginDictionaryKeyValuePair(key);
        // For the refused pair this call is still made, and the dictionary must come out with two
        // pairs all the same.
        tree.Write(key, int32_t(key));
        tree.EndDictionaryKeyValuePair();
    }
    tree.EndDictionary();
    tree.EndList();  // not in one
    tree.Write(6, true);

    Reader read;
    ASSERT_TRUE(read.Read(tree.SaveToByteArray()));
    // Two values with id 1 and one each for 2 to 6. The stray 9 is not among them.
    EXPECT_EQ(read.Count(), 7);
    int32_t missing = 3;
    // A stored int16 is not widened to the int32 asked for, and a failed read leaves the target as
    // it was.
    EXPECT_FALSE(read.Read(1, missing));  // there is only a shorter one
    EXPECT_EQ(missing, 3);
    std::string text;
    EXPECT_TRUE(read.Read(1, text));
    EXPECT_EQ(text, "text");
    // Longer than the stored list on purpose: reading overwrites the first three elements and
    // neither shrinks the target nor clears the rest.
    std::vector<int32_t> list(5, 1);
    EXPECT_TRUE(read.Read(2, list));
    EXPECT_EQ(list, (std::vector<int32_t>{7, 8, 9, 1, 1}));
    DateTime date;
    EXPECT_TRUE(read.ReadDateTime(3, date));
    EXPECT_EQ(date, DateTime::Of(2018, 3, 1));
    float number = 5;
    EXPECT_TRUE(read.ReadFloatString(4, number));
    EXPECT_EQ(number, 0.1f);
    // The text is found but can't be converted, and then the target becomes 0, unlike the missing
    // value above that left its target alone.
    EXPECT_FALSE(read.ReadFloatString(1, number));  // no number
    EXPECT_EQ(number, 0);

    ASSERT_TRUE(read.BeginDictionaryKeyTypeByte(5));
    EXPECT_EQ(read.Count(), 2);
    uint8_t key;
    // Pairs are addressed by position, and position 1 is the second one written, with the key 40.
    ASSERT_TRUE(read.BeginDictionaryKeyValuePair(1, key));
    int32_t value = 0;
    EXPECT_TRUE(key == 40 && read.Read(40, value) && value == 40);
    // What was opened last has to be closed first: with a pair still open the dictionary refuses
    // to end.
    EXPECT_FALSE(read.EndDictionary());
    EXPECT_TRUE(read.EndDictionaryKeyValuePair() && read.EndDictionary());
    EXPECT_FALSE(read.EndList());
}

TEST_F(TreeFile, IsRefusedWithAnyByteChangedOrCutOff) {
    EncryptedStreams::SetSeeds(7, 11, "0123456789abcdef");
    Writer tree;
    tree.Write(10, std::string("a text"));
    std::string whole = tree.SaveToByteArray();
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string damaged = whole;
        // Flipping a bit changes the byte whatever its value was, so no round tests an undamaged
        // block by accident.
        damaged[i] ^= 4;
        EXPECT_FALSE(Reader().Read(damaged)) << "byte " << i;
        EXPECT_FALSE(Reader().Read(whole.substr(0, i))) << "length " << i;
    }
    EXPECT_TRUE(Reader().Read(whole));
    // Only the second seed differs, and that alone makes an intact block unreadable.
    EncryptedStreams::SetSeeds(7, 13, "0123456789abcdef");
    EXPECT_FALSE(Reader().Read(whole));
}

// Blocks whose digest is right and whose content is not.
TEST_F(TreeFile, RefusesCountsAndDepthsThatCannotBe) {
    // SaveToByteArray finishes the block as usual, so a refusal can only come from the content
    // that write has added.
    auto reads = [](auto write) {
        EncryptedStreamWriter out;
        out.WriteByte(1);
        write(out);
        return Reader().Read(out.SaveToByteArray());
    };
    // Writes the head of the root. Its count must not exceed the number before it, must not be
    // negative and must fit what the block really holds, as the four cases below show.
    auto root = [](EncryptedStreamWriter& out, int most, int count) {
        out.WriteByte(1);
        out.WriteInt32(most);
        out.WriteInt32(count);
    };
    EXPECT_TRUE(reads([&](auto& out) { root(out, 1, 1), out.WriteByte(0); }));
    EXPECT_FALSE(reads([&](auto& out) { root(out, 0, 1), out.WriteByte(0); }));
    EXPECT_FALSE(reads([&](auto& out) { root(out, -1, -1); }));
    EXPECT_FALSE(reads([&](auto& out) { root(out, INT32_MAX, INT32_MAX); }));
    for (uint8_t type : {25, 41, 44})  // a text and lists, too long for the block
        for (int count : {-1, 100, INT32_MAX})
            EXPECT_FALSE(reads([&](auto& out) {
                // Only eight bytes follow the count, too few for 100 elements. With INT32_MAX, a
                // size in bytes computed in 32 bits would overflow for elements of two bytes or
                // more.
                root(out, 1, 1), out.WriteByte(type), out.WriteByte(10), out.WriteInt32(count), out.WriteInt64(0);
            }));
    // The root is the first level, so nested(64) writes 63 lists inside it. That is the deepest
    // tree accepted.
    auto nested = [&](int depth) {
        return reads([&](auto& out) {
            root(out, 1, 1);
            for (int i = 1; i < depth; ++i) out.WriteByte(80), out.WriteByte(1), out.WriteInt32(1);
            out.WriteByte(0);
        });
    };
    EXPECT_TRUE(nested(64));
    EXPECT_FALSE(nested(65));
}
