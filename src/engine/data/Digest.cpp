#include "engine/data/Digest.h"

#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace engine {

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
    int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                 reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size_t(length));
    return text;
}

bool FromBase64(std::string_view text, std::string& bytes) {
    bytes.clear();
    if (text.size() % 4 != 0 || text.find_first_of(" \t\r\n") != text.npos) return false;
    size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    std::string decoded(text.size() / 4 * 3, '\0');
    int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(decoded.data()),
                                 reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (length < 0 || text.substr(0, text.size() - padding).find('=') != text.npos) return false;
    decoded.resize(size_t(length) - padding);
    bytes = std::move(decoded);
    return true;
}

}  // namespace engine
