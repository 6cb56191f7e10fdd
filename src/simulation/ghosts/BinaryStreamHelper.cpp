/*
 * Stores numbers in two or three bytes as a count of decimal steps with a separate sign bit, and
 * reads them back. Writers pack a value and append its bytes; readers take bytes off the front of
 * the caller's view, so consecutive calls move through the stream. Nothing in the stream tells the
 * format, so a reader must use the same order, width and decimals as the writer.
 */
#include "simulation/ghosts/BinaryStreamHelper.h"

#include <cmath>

namespace {
constexpr uint32_t FlagBeside = 1 << 15;  // of a number in 15 bits

float Scale(int decimals) { return std::pow(10.f, float(decimals)); }

// Cuts off what is finer than one step: -2.5 with 1 decimal and 15 bits becomes 25 with bit 15
// set, and 2.59 becomes 25 as well.
uint32_t Packed(float value, int decimals, int magnitudeBits) {
    float magnitude = std::abs(value) * Scale(decimals);
    // Converting a float that doesn't fit the integer is undefined, so such values become 0; a NaN
    // fails the comparison, too.
    uint64_t steps = magnitude < 0x1p63f ? uint64_t(magnitude) : 0;  // nor is what is no number
    // Larger counts wrap instead of stopping at the limit: 40000 in 15 bits is kept as 7232.
    uint32_t kept = uint32_t(steps) & ((1u << magnitudeBits) - 1);
    return value < 0 ? kept | 1u << magnitudeBits : kept;
}
float Unpacked(uint32_t bits, int decimals, int magnitudeBits) {
    float magnitude = float(bits & ((1u << magnitudeBits) - 1)) / Scale(decimals);
    // A small negative value may have been cut to 0 with its sign set; it comes back as plain 0,
    // not as -0.
    return magnitude != 0 && bits >> magnitudeBits & 1 ? -magnitude : magnitude;
}

void WriteBits(std::string& stream, uint32_t bits, int bytes) {
    // Lowest byte first, whatever the machine's own byte order; bits above the last byte are
    // dropped.
    for (int i = 0; i < bytes; ++i) stream += char(bits >> 8 * i);
}
// At least as many characters as asked for must be left in the view, as no length is tested.
uint32_t ReadBits(std::string_view& stream, int bytes) {
    uint32_t bits = 0;
    // Without the cast to an unsigned byte a char of 0x80 or more could turn negative and set all
    // higher bits.
    for (int i = 0; i < bytes; ++i) bits |= uint32_t(uint8_t(stream[size_t(i)])) << 8 * i;
    stream.remove_prefix(size_t(bytes));
    return bits;
}
}  // namespace

// ---- writing ----

void BinaryStreamHelper::WriteBytesInt16(Output& stream, int value) { WriteBytesFloat16(stream, float(value), 0); }
void BinaryStreamHelper::WriteBytesFloat16(Output& stream, float value, int decimals) {
    // With 2 decimals this reaches from -327.67 to 327.67.
    WriteBits(stream, Packed(value, decimals, 15), 2);
}
void BinaryStreamHelper::WriteBytesFloat24(Output& stream, float value, int decimals) {
    WriteBits(stream, Packed(value, decimals, 23), 3);
}
void BinaryStreamHelper::WriteBytesUnsignedFloat24(Output& stream, float value, int decimals) {
    WriteBits(stream, Packed(value, decimals, 24), 3);  // the sign falls off
}
void BinaryStreamHelper::WriteBytesBool1Float15(Output& stream, bool flag, float value, int decimals) {
    // The magnitude takes bits 0 to 13, the sign bit 14 and the flag bit 15, so the value has one
    // bit less than in a plain 16-bit number.
    WriteBits(stream, Packed(value, decimals, 14) | (flag ? FlagBeside : 0), 2);
}

// ---- reading ----

int BinaryStreamHelper::ReadByte(Input& stream) { return int(ReadBits(stream, 1)); }
// The bits are sign and magnitude, not two's complement, so they can't be cast to a 16-bit
// integer.
int BinaryStreamHelper::ReadInt16(Input& stream) { return int(ReadFloat16(stream, 0)); }
float BinaryStreamHelper::ReadFloat16(Input& stream, int decimals) {
    return Unpacked(ReadBits(stream, 2), decimals, 15);
}
float BinaryStreamHelper::ReadFloat24(Input& stream, int decimals) {
    return Unpacked(ReadBits(stream, 3), decimals, 23);
}
float BinaryStreamHelper::ReadUnsignedFloat24(Input& stream, int decimals) {
    // Three bytes never fill bit 24, where the sign would be, so the result is not negative.
    return Unpacked(ReadBits(stream, 3), decimals, 24);
}
float BinaryStreamHelper::ReadBool1Float15(Input& stream, int decimals, bool& flag) {
    uint32_t bits = ReadBits(stream, 2);
    flag = bits & FlagBeside;
    // Looks no higher than bit 14, so the flag does not disturb the value.
    return Unpacked(bits, decimals, 14);
}
engine::Vector2 BinaryStreamHelper::ReadVector2Float16(Input& stream, int decimals) {
    // x lies before y in the stream and must be taken off first.
    float x = ReadFloat16(stream, decimals);
    return {x, ReadFloat16(stream, decimals)};
}
engine::Vector2 BinaryStreamHelper::ReadVector2Float24(Input& stream, int decimals) {
    float x = ReadFloat24(stream, decimals);
    return {x, ReadFloat24(stream, decimals)};
}
