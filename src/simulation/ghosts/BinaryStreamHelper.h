#pragma once
#include <string>
#include <string_view>

#include "engine/core/Math.h"

// Numbers in a few bytes, the lowest first: a magnitude with the sign in the bit above it. A fraction keeps some
// decimals and is cut towards zero. What is too large loses its high bits. Who reads makes sure that there is enough.
class BinaryStreamHelper {
public:
    using Output = std::string;
    using Input = std::string_view;  // what is left to read

    static void WriteByte(Output& stream, int value) { stream += char(value); }
    static void WriteBool(Output& stream, bool value) { WriteByte(stream, value); }
    static void WriteBytesInt16(Output& stream, int value);
    static void WriteBytesFloat16(Output& stream, float value, int decimals);
    static void WriteBytesFloat24(Output& stream, float value, int decimals);
    static void WriteBytesUnsignedFloat24(Output& stream, float value, int decimals);
    static void WriteBytesBool1Float15(Output& stream, bool flag, float value, int decimals);

    static int ReadByte(Input& stream);
    static bool ReadBool(Input& stream) { return ReadByte(stream) != 0; }
    static int ReadInt16(Input& stream);
    static float ReadFloat16(Input& stream, int decimals);
    static float ReadFloat24(Input& stream, int decimals);
    static float ReadUnsignedFloat24(Input& stream, int decimals);
    static float ReadBool1Float15(Input& stream, int decimals, bool& flag);
    static engine::Vector2 ReadVector2Float16(Input& stream, int decimals);
    static engine::Vector2 ReadVector2Float24(Input& stream, int decimals);
};
