/*
 * Hashes bytes, makes random ones, and turns raw bytes into hexadecimal or Base64 text and Base64
 * back into bytes. Md5 is computed here, while random numbers and Base64 come from OpenSSL.
 * NewIdentifier draws its bytes through SecureRandomBytes and spells them with Hex. Nothing is
 * kept between calls except the table inside Md5.
 */
#include "engine/data/Digest.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace engine {

// Our own, since hardened builds of the library refuse it.
std::array<uint8_t, 16> Md5(std::string_view bytes) {
    // Entry i is the whole part of |sin(i + 1)| times 2^32. The table is filled on the first call
    // and then shared.
    static const std::array<uint32_t, 64> constants = [] {
        std::array<uint32_t, 64> k;
        for (int i = 0; i < 64; ++i)
            k[size_t(i)] = uint32_t(std::floor(std::abs(std::sin(double(i + 1))) * 4294967296.0));
        return k;
    }();
    static const int shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

    // Padded to whole blocks of 64 bytes, with the length in bits at the end.
    std::string text(bytes);
    text += '\x80';
    // Zeros fill up to 56 bytes past a block boundary, leaving 8 for the length. Three bytes of
    // input are 4 with the marker, get 52 zeros and end as one block; 56 bytes are 57 with it, get
    // 63 and end as two.
    text.append((120 - text.size() % 64) % 64, '\0');
    for (uint64_t length = bytes.size() * 8, i = 0; i < 8; ++i) text += char(length >> (8 * i));

    uint32_t state[4] = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (size_t block = 0; block < text.size(); block += 64) {
        // Joined byte by byte, low byte first, so the result does not depend on the byte order of
        // the machine.
        auto word = [&](uint32_t i) {
            auto* p = reinterpret_cast<const uint8_t*>(text.data()) + block + i * 4;
            return uint32_t(p[0]) | uint32_t(p[1]) << 8 | uint32_t(p[2]) << 16 | uint32_t(p[3]) << 24;
        };
        auto [a, b, c, d] = state;
        for (uint32_t i = 0; i < 64; ++i) {
            uint32_t mixed, from;
            switch (i / 16) {
                case 0: mixed = (b & c) | (~b & d), from = i; break;
                case 1: mixed = (d & b) | (~d & c), from = (5 * i + 1) % 16; break;
                case 2: mixed = b ^ c ^ d, from = (3 * i + 5) % 16; break;
                default: mixed = c ^ (b | ~d), from = 7 * i % 16;
            }
            // Taken before the registers move on, since it needs the old a and the mix of the old
            // b, c and d.
            uint32_t sum = a + mixed + constants[i] + word(from);
            a = d, d = c, c = b;
            b += std::rotl(sum, shifts[i / 16][i % 4]);
        }
        state[0] += a, state[1] += b, state[2] += c, state[3] += d;
    }
    std::array<uint8_t, 16> digest;
    for (size_t i = 0; i < 16; ++i) digest[i] = uint8_t(state[i / 4] >> (8 * (i % 4)));
    return digest;
}

std::string Hex(std::string_view bytes) {
    const char* digits = "0123456789abcdef";
    std::string text;
    for (unsigned char byte : bytes) text += digits[byte >> 4], text += digits[byte & 15];
    return text;
}

std::vector<uint8_t> SecureRandomBytes(size_t count) {
    std::vector<uint8_t> bytes(count);
    if (RAND_bytes(bytes.data(), int(count)) != 1) throw std::runtime_error("no secure random numbers");
    return bytes;
}

std::string NewIdentifier() {
    std::vector<uint8_t> bytes = SecureRandomBytes(16);
    bytes[6] = (bytes[6] & 0x0f) | 0x40;  // version 4, random
    // The top two bits become 10, so the fourth group starts with 8, 9, a or b.
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string text = Hex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    // The places count the dashes already inserted, so they must go in ascending order.
    for (size_t place : {8, 13, 18, 23}) text.insert(place, 1, '-');
    return text;
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
    int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                 reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size_t(length));
    return text;
}

bool FromBase64(std::string_view text, std::string& bytes) {
    bytes.clear();
    size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    // Padding may stand at the end only. Blanks are refused here because the library would skip
    // some of them, and the sizes below would no longer fit.
    if (text.find_first_of("= \t\r\n") < text.size() - padding) return false;
    std::string decoded(text.size() / 4 * 3, '\0');
    int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(decoded.data()),
                                 reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (length < 0) return false;
    // The library counts padding as zero bytes: "QQ==" decodes to three bytes, and taking off two
    // leaves "A".
    decoded.resize(size_t(length) - padding);
    bytes = std::move(decoded);
    return true;
}

}  // namespace engine
