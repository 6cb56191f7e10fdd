#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::array<uint8_t, 16> Md5(std::string_view bytes);  // a damage check, never a proof
std::string Hex(std::string_view bytes);
std::vector<uint8_t> SecureRandomBytes(size_t count);
std::string NewIdentifier();  // version 4, 36 lower-case characters
std::string ToBase64(std::string_view bytes);
bool FromBase64(std::string_view text, std::string& bytes);

}  // namespace engine
