/*
 * Wraps one text in a list under TextId, packs it as a block and queues the file write; loading
 * undoes this. Saving and loading both set the seeds before they touch a block. Has and LoadLocal
 * call Files::Finish first, since a save may still be queued.
 */
#include "backend/cache/LocalDataPersistor.h"

#include "backend/cache/BinaryFileFormat.h"
#include "engine/data/KeptRecord.h"

namespace {

constexpr uint8_t TextId = 10;  // of the text and of the list around it

// Changing any of these makes every player's files unreadable.
void UseSeeds() { EncryptedStreams::SetSeeds(0x5B, 0x2D, "rim, ball, rider"); }

// An empty optional means an unreadable block, which keeps it apart from a stored empty text.
std::optional<std::string> Unpack(const std::string& block) {
    BinaryFileFormatReader<uint8_t> reader;
    std::string text;
    if (reader.Read(block) && reader.BeginList(TextId) && reader.Read(TextId, text)) return text;
    return {};
}

}  // namespace

bool LocalDataPersistor::Has(const std::string& name) {
    Files::Finish();
    return Files::Exists(name);
}

void LocalDataPersistor::SaveLocal(std::string data, const std::string& name) {
    UseSeeds();
    BinaryFileFormatWriter<uint8_t> writer;
    writer.BeginList(TextId);
    writer.Write(TextId, std::move(data));
    writer.EndList();
    Files::WriteLater(name, writer.SaveToByteArray());
}

std::string LocalDataPersistor::LoadLocal(const std::string& name) {
    UseSeeds();
    Files::Finish();
    return ReadNewest(name, Unpack).value_or("");
}
