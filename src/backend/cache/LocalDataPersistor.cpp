#include "backend/cache/LocalDataPersistor.h"

#include <filesystem>

#include "backend/cache/BinaryFileFormat.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"

namespace {

constexpr uint8_t TextId = 10;  // of the text and of the list around it

// Changing any of these makes every player's files unreadable.
void UseSeeds() { EncryptedStreams::SetSeeds(0x5B, 0x2D, "rim, ball, rider"); }

std::optional<std::string> Unpack(const std::optional<std::string>& block) {
    BinaryFileFormatReader<uint8_t> reader;
    std::string text;
    if (block && reader.Read(*block) && reader.BeginList(TextId) && reader.Read(TextId, text)) return text;
    return {};
}

// The good copy takes the file's name in one step, so that at no moment there is neither.
void Restore(const std::string& name, const std::string& copy) {
    std::string restored = name + ".restored";
    std::filesystem::path folder = Files::DataFolder();
    std::error_code ignored;
    if (Files::Write(restored, copy)) std::filesystem::rename(folder / restored, folder / name, ignored);
}

}  // namespace

void LocalDataPersistor::SaveLocal(std::string data, const std::string& name) {
    UseSeeds();
    BinaryFileFormatWriter<uint8_t> writer;
    writer.BeginList(TextId);
    writer.Write(TextId, std::move(data));
    writer.EndList();
    Files::Write(name, writer.SaveToByteArray());
}

std::string LocalDataPersistor::LoadLocal(const std::string& name) {
    UseSeeds();
    if (!Files::Exists(name)) return {};
    if (auto text = Unpack(Files::Read(name))) return *text;

    std::optional<std::string> copy = Files::ReadPrevious(name);
    if (auto text = Unpack(copy)) {
        Log::Warning("{} is damaged, the copy before it is used", name);
        Restore(name, *copy);
        return *text;
    }
    Files::SetAside(name);
    return {};
}
