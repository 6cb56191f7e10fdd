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

// The good copy waits under this name while the damaged file is set aside, so that at no moment there is
// neither.
std::string Replacement(const std::string& name) { return name + ".restored"; }

void FinishRestoring(const std::string& name) {
    if (Files::Exists(name)) return;
    std::filesystem::path folder = Files::DataFolder();
    std::error_code noneWaits;
    std::filesystem::rename(folder / Replacement(name), folder / name, noneWaits);
}

void Restore(const std::string& name, const std::string& copy) {
    if (!Files::Write(Replacement(name), copy)) return;
    Files::SetAside(name);
    FinishRestoring(name);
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
    FinishRestoring(name);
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
