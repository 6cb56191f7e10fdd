/*
 * Reads JSON sources, checks their members and writes results, touching the disk only where a text
 * has changed. Each path handed to WriteIfChanged is remembered, and RemoveUnwritten deletes the
 * other files, so it must run after the last write. Problems end in exceptions, most of them
 * through Refuse.
 */
#include "Files.h"

#include <fstream>
#include <set>
#include <sstream>

#include <openssl/evp.h>

namespace {
std::set<Path> written;  // by this run, or found to be up to date
}

Json ReadJson(const Path& file) {
    std::ifstream text(file);
    if (!text) Refuse("cannot read {}", file.string());
    return Json::parse(text, nullptr, true, true);
}

void WriteIfChanged(const Path& file, const std::string& text) {
    // Noted before the comparison, as an unchanged file must also survive RemoveUnwritten.
    written.insert(file);
    std::stringstream present;
    present << std::ifstream(file).rdbuf();
    if (present.str() == text) return;
    std::filesystem::create_directories(file.parent_path());
    // The flush brings out a failed write while the stream can still be tested.
    if (!(std::ofstream(file) << text << std::flush)) Refuse("cannot write {}", file.string());
}

void RemoveUnwritten(const Path& folder) {
    // Files are gathered first, so that nothing is deleted under the running iterator. Paths are
    // compared as spelled: "out/a" and "./out/a" count as different.
    std::vector<Path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && !written.contains(entry.path())) files.push_back(entry.path());
    for (const Path& file : files) remove(file);
}

std::string Md5(std::string_view text) {
    unsigned char digest[16];
    if (!EVP_Digest(text.data(), text.size(), digest, nullptr, EVP_md5(), nullptr)) Refuse("this system has no MD5");
    std::string digits;
    // Two digits per byte, so 10 becomes "0a".
    for (unsigned char byte : digest) digits += fmt::format("{:02x}", byte);
    return digits;
}

// The reference points into the object, which has to outlive it.
const Json& Need(const Json& object, const std::string& key) {
    if (!object.contains(key)) Refuse("\"{}\" is missing", key);
    return object[key];
}

void AllowOnly(const Json& object, std::initializer_list<std::string_view> keys) {
    for (const auto& [key, value] : object.items())
        if (std::ranges::find(keys, key) == keys.end()) Refuse("\"{}\" means nothing here", key);
}

Vector2 ToVector(const Json& pair) {
    bool isPair = pair.is_array() && pair.size() == 2 && pair[0].is_number() && pair[1].is_number();
    if (!isPair) Refuse("{} is no pair of numbers", pair.dump());
    return {pair[0].get<float>(), pair[1].get<float>()};
}

std::vector<Vector2> ToVectors(const Json& pairs) {
    std::vector<Vector2> vectors;
    for (const Json& pair : pairs) vectors.push_back(ToVector(pair));
    return vectors;
}
