/*
 * Compares digests with known values, sends text through Base64 and back, and looks at the form of
 * new identifiers.
 */
#include "engine/data/Digest.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Digest, AgreesWithThePublishedValues) {
    auto digest = [](std::string text) {
        auto bytes = Md5(text);
        return Hex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    };
    EXPECT_EQ(digest(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(digest("abcdefghijklmnopqrstuvwxyz"), "c3fcd3d76192e4007dfb496cca67e13b");
    // 80 bytes, more than one block of 64.
    EXPECT_EQ(digest("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");
    // The padding byte and the eight bytes of length no longer fit: 56 + 1 + 8 = 65, so a second
    // block is needed.
    EXPECT_EQ(digest(std::string(56, 'a')), "3b0c8ac703f828b04c6c197006d17218");
}

TEST(Digest, Base64RefusesWhatIsNone) {
    std::string bytes;
    for (std::string text : {"", "f", "fo", "foo"}) {
        EXPECT_TRUE(FromBase64(ToBase64(text), bytes));
        EXPECT_EQ(bytes, text);
    }
    // Too little or too much padding, text after it, a space, a line break, a foreign character
    // and padding alone.
    for (std::string text : {"Zg=", "Z===", "Zg==Zg==", "Zm 9", "Zm9v\n", "Zm9*", "===="}) {
        EXPECT_FALSE(FromBase64(text, bytes)) << text;
    }
}

TEST(Digest, IdentifiersAreRandomVersionFour) {
    std::string one = NewIdentifier();
    EXPECT_EQ(one.size(), 36u);
    // The first digit of the third group, behind 8 + 1 + 4 + 1 characters, holds the version.
    EXPECT_EQ(one[14], '4');
    EXPECT_NE(one, NewIdentifier());
}
