/*
 * Turns a row of plain values into a scrambled block with an MD5 digest, and back. SetSeeds fills
 * the table and placeholder that writers and readers share, so it has to run before either is
 * used. A writer scrambles each byte as it arrives and adds the digest on saving; a reader checks
 * the digest in its constructor, then hands values out from front to back. Readings must repeat
 * the order and types of the writes, because the block records neither.
 */
#include "backend/cache/EncryptedStream.h"

#include <array>
#include <span>

#include "engine/data/Digest.h"
#include "engine/data/TextFormat.h"
#include "foundation/Engine.h"

namespace {

// A block: version, start in the table, scrambled digest, scrambled values.
constexpr char Version = 1;
constexpr size_t DigestStart = 2, DigestSize = 16, ValuesStart = DigestStart + DigestSize;

// The bytes of an integer stand in an order of their own, given by how far each is shifted.
constexpr std::array Order16{8, 0};
constexpr std::array Order32{24, 8, 16, 0};
constexpr std::array Order64{48, 24, 32, 8, 40, 16, 56, 0};

struct Scramble {
    std::array<uint8_t, 256> Table{};
    std::string Placeholder;  // empty until there are seeds
};
Scramble scramble;

// The bytes go out in the listed order: 0x11223344 under Order32 gives 11, 33, 22, 44.
template <class T>
void Write(EncryptedStreamWriter& writer, T value, std::span<const int> order) {
    for (int shift : order) writer.WriteByte(uint8_t(uint64_t(value) >> shift));
}
template <class T>
bool Read(EncryptedStreamReader& reader, T& value, std::span<const int> order) {
    uint64_t bits = 0;
    uint8_t byte = 0;
    bool isWhole = true;
    for (int shift : order) {
        isWhole = isWhole && reader.ReadByte(byte);
        bits |= uint64_t(byte) << shift;
    }
    // A value cut short comes back as zero, though the bytes it did find stay consumed.
    value = isWhole ? T(bits) : T();
    return isWhole;
}

// With the placeholder in its own place.
std::array<uint8_t, DigestSize> DigestOf(std::string block) {
    // The block is a copy, and the replaced and the new part are both 16 bytes, so the values keep
    // their places. Writer and reader thus hash the same bytes, whatever the digest field held.
    return Md5(block.replace(DigestStart, DigestSize, scramble.Placeholder));
}

}  // namespace

void EncryptedStreams::SetSeeds(uint8_t seed1, uint8_t seed2, std::string_view placeholder) {
    // A short placeholder is refused and the earlier seeds stay in force.
    if (placeholder.size() < DigestSize) return;
    // Sums wrap at 256: seeds 250 and 10 give 250, 4, 14.
    for (size_t i = 0; i < scramble.Table.size(); ++i) scramble.Table[i] = uint8_t(seed1 + i * seed2);
    scramble.Placeholder = placeholder.substr(0, DigestSize);
}

std::string EncryptedStreams::BytesToString(std::string_view bytes) {
    std::string text;
    for (char byte : bytes) text += fmt::format("{:x}", uint8_t(byte));
    return text;
}

EncryptedStreamWriter::EncryptedStreamWriter() : _place(SecureRandomBytes(1)[0]) {
    // The random start is stored unscrambled, so that the reader can begin at the same table
    // entry.
    _block = {Version, char(_place)};
    _block.resize(ValuesStart);
}

void EncryptedStreamWriter::WriteByte(uint8_t value) { _block.push_back(char(value + scramble.Table[_place++])); }
void EncryptedStreamWriter::WriteInt16(int16_t value) { Write(*this, value, Order16); }
void EncryptedStreamWriter::WriteInt32(int32_t value) { Write(*this, value, Order32); }
void EncryptedStreamWriter::WriteInt64(int64_t value) { Write(*this, value, Order64); }
void EncryptedStreamWriter::WriteString(std::string_view text) {
    std::u16string units = ToUtf16(text);
    WriteInt32(int32_t(units.size()));
    for (char16_t unit : units) WriteInt16(int16_t(unit));
}

std::string EncryptedStreamWriter::SaveToByteArray() const {
    if (scramble.Placeholder.empty()) return {};
    std::string block = _block;
    auto digest = DigestOf(block);
    for (size_t i = 0; i < DigestSize; ++i) block[DigestStart + i] = char(digest[i] + scramble.Table[i]);
    return block;
}

EncryptedStreamReader::EncryptedStreamReader(std::string block) : _block(std::move(block)) {
    // An early return leaves _position at 0, which is what Opened tests.
    if (scramble.Placeholder.empty() || _block.size() <= ValuesStart || _block[0] != Version) return;
    auto digest = DigestOf(_block);
    for (size_t i = 0; i < DigestSize; ++i)
        if (_block[DigestStart + i] != char(digest[i] + scramble.Table[i])) return;
    _place = uint8_t(_block[1]);
    _position = ValuesStart;
}

bool EncryptedStreamReader::ReadByte(uint8_t& value) {
    value = 0;
    if (BytesLeft() == 0) return false;
    value = uint8_t(_block[_position++] - scramble.Table[_place++]);
    return true;
}
bool EncryptedStreamReader::ReadBool(bool& value) {
    uint8_t byte;
    bool isThere = ReadByte(byte);
    value = byte != 0;
    return isThere;
}
bool EncryptedStreamReader::ReadInt16(int16_t& value) { return Read(*this, value, Order16); }
bool EncryptedStreamReader::ReadInt32(int32_t& value) { return Read(*this, value, Order32); }
bool EncryptedStreamReader::ReadInt64(int64_t& value) { return Read(*this, value, Order64); }
bool EncryptedStreamReader::ReadString(std::string& text) {
    text.clear();
    int32_t count;
    // Each unit takes two bytes, so with 5 bytes left a count of 3 fails, as 5 / 2 is 2. Checking
    // before the allocation bounds its size and lets the loop ignore the result of ReadInt16.
    if (!ReadInt32(count) || count < 0 || size_t(count) > BytesLeft() / 2) return false;
    std::u16string units(size_t(count), u'\0');
    for (char16_t& unit : units) {
        int16_t bits;
        ReadInt16(bits);
        unit = char16_t(bits);
    }
    text = ToUtf8(units);
    return true;
}
