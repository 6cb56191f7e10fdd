#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Plain values in a row as one block of bytes, scrambled so that nobody edits it by chance, with a digest
// that tells a damaged block. It protects nothing: whoever has the program can write such a block, so
// nothing that counts is taken from one.
class EncryptedStreams {
public:
    // Blocks open only under the seeds they were written with; before the first call none can be written
    // or opened. The placeholder stands in the digest's place while that is computed: 16 bytes.
    static void SetSeeds(uint8_t seed1, uint8_t seed2, std::string_view placeholder);
    static std::string BytesToString(std::string_view bytes);  // hexadecimal, without leading zeros
};

class EncryptedStreamWriter {
public:
    EncryptedStreamWriter();

    void WriteByte(uint8_t value);
    void WriteBool(bool value) { WriteByte(value); }
    void WriteInt16(int16_t value);
    void WriteInt32(int32_t value);
    void WriteInt64(int64_t value);
    void WriteString(std::string_view text);  // UTF-8; stored as UTF-16

    std::string SaveToByteArray() const;  // empty without seeds

private:
    std::string _block;
    uint8_t _place;  // in the scramble table
};

// Every reading answers whether there was such a value.
class EncryptedStreamReader {
public:
    explicit EncryptedStreamReader(std::string block);
    bool Opened() const { return _position != 0; }  // the block is whole
    size_t BytesLeft() const { return Opened() ? _block.size() - _position : 0; }

    bool ReadByte(uint8_t& value);
    bool ReadBool(bool& value);
    bool ReadInt16(int16_t& value);
    bool ReadInt32(int32_t& value);
    bool ReadInt64(int64_t& value);
    bool ReadString(std::string& text);

private:
    std::string _block;
    size_t _position = 0;
    uint8_t _place = 0;
};
