/*
 * Converts a recording to the JSON text that is uploaded, and such a text back to a recording.
 * WriteJson packs the moments one after the other through BinaryStreamHelper and wraps them in
 * base64; ReadJson undoes this step by step. WriteSnapshot and ReadSnapshot must agree on order,
 * width and decimals, because the bytes carry no field marks. Damage to the text throws, while
 * damage among the moments only ends the list early.
 */
#include "simulation/ghosts/VaziPlaybackDataConverter.h"

#include "engine/data/Digest.h"
#include "engine/data/Json.h"

using namespace engine;
using PlaybackData::Snapshot;
using PlaybackData::VaziPlaybackData;
using Stream = BinaryStreamHelper;

// ---- a moment ----

void VaziPlaybackDataConverter::WriteSnapshot(Stream::Output& stream, const Snapshot& snapshot) {
    // The kind comes first, because the reader needs it to know how many bytes follow.
    Stream::WriteByte(stream, int(snapshot.SnapshotType));
    // Thousandths of a second, without a sign: times count up from the start of the recording.
    Stream::WriteBytesUnsignedFloat24(stream, snapshot.Time, 3);
    if (snapshot.SnapshotType == Snapshot::SnapshotTypes::Normal) {
        // Places keep one decimal and speeds two, so a place of -12.34 comes back as -12.3. What
        // is read is therefore close to what was recorded, not equal to it.
        Stream::WriteBytesFloat24(stream, snapshot.Position.x, 1);
        Stream::WriteBytesFloat24(stream, snapshot.Position.y, 1);
        // The flag and the angle share two bytes, which keeps a normal moment at 1 + 3 + 6 + 2 + 6
        // = 18.
        Stream::WriteBytesBool1Float15(stream, snapshot.ThrusterState, snapshot.LunsaAngle, 1);
        Stream::WriteBytesFloat24(stream, snapshot.Velocity.x, 2);
        Stream::WriteBytesFloat24(stream, snapshot.Velocity.y, 2);
    } else {
        Stream::WriteBytesFloat24(stream, snapshot.RagdollPosition.x, 1);
        Stream::WriteBytesFloat24(stream, snapshot.RagdollPosition.y, 1);
        Stream::WriteBytesFloat24(stream, snapshot.RagdollVelocity.x, 2);
        Stream::WriteBytesFloat24(stream, snapshot.RagdollVelocity.y, 2);
        // The turning speed and the kick count take two bytes each, which makes 1 + 3 + 6 + 6 + 2
        // + 2 = 20.
        Stream::WriteBytesFloat16(stream, snapshot.RagdollAngle, 1);
        Stream::WriteBytesInt16(stream, snapshot.KickCountLeft);
    }
}

// Takes its bytes off the front of the stream and expects a whole moment there;
// ByteArrayToSnapshots checks that first. Fields of the other kind keep their defaults.
Snapshot VaziPlaybackDataConverter::ReadSnapshot(Stream::Input& stream) {
    Snapshot snapshot;
    // Any byte but 0 counts as a ragdoll, as in the length check of the loop below.
    snapshot.SnapshotType =
        Stream::ReadByte(stream) == 0 ? Snapshot::SnapshotTypes::Normal : Snapshot::SnapshotTypes::Ragdoll;
    snapshot.Time = Stream::ReadUnsignedFloat24(stream, 3);
    if (snapshot.SnapshotType == Snapshot::SnapshotTypes::Normal) {
        snapshot.Position = Stream::ReadVector2Float24(stream, 1);
        // Returns the angle and sets the thruster state through the reference.
        snapshot.LunsaAngle = Stream::ReadBool1Float15(stream, 1, snapshot.ThrusterState);
        snapshot.Velocity = Stream::ReadVector2Float24(stream, 2);
    } else {
        snapshot.RagdollPosition = Stream::ReadVector2Float24(stream, 1);
        snapshot.RagdollVelocity = Stream::ReadVector2Float24(stream, 2);
        snapshot.RagdollAngle = Stream::ReadFloat16(stream, 1);
        snapshot.KickCountLeft = Stream::ReadInt16(stream);
    }
    return snapshot;
}

// ---- all of them ----

std::string VaziPlaybackDataConverter::SnapshotsToByteArray(const SnapshotList& snapshots) {
    std::string bytes;
    for (const Snapshot& snapshot : snapshots) WriteSnapshot(bytes, snapshot);
    return bytes;
}

VaziPlaybackDataConverter::SnapshotList VaziPlaybackDataConverter::ByteArrayToSnapshots(std::string_view bytes) {
    SnapshotList snapshots;
    // ReadSnapshot shortens this view, which is what brings the loop to its end. If 19 bytes are
    // left and the first is not 0, the 20 of a ragdoll are not there and the rest is dropped.
    while (!bytes.empty() && bytes.size() >= (bytes[0] == 0 ? 18 : 20)) {
        Snapshot next = ReadSnapshot(bytes);
        // The player divides by the time between two moments, so equal times must not get through.
        // The moments before this one are kept.
        if (!snapshots.empty() && next.Time <= snapshots.back().Time) break;
        snapshots.push_back(next);
    }
    return snapshots;
}

// ---- the text ----

std::string VaziPlaybackDataConverter::WriteJson(const VaziPlaybackData& data) {
    // The version has to stay first and the moments second, as ReadJson goes by that order.
    return Json::Write(
        {{"version", data.PlaybackVersion}, {"snapshots", ToBase64(SnapshotsToByteArray(data.Snapshots))}});
}

VaziPlaybackData VaziPlaybackDataConverter::ReadJson(std::string_view text) {
    // Checked before the parser spends any work on the text.
    if (text.size() > LongestText) throw JsonError("a recording is too long");
    JsonTree tree = Json::Parse(text, "a recording");
    // By their places: the names have never counted.
    if (!tree.is_object() || tree.size() < 2) throw JsonError("a recording has no moments");
    auto member = tree.begin();
    VaziPlaybackData data;
    // Anything but an integer gives version 0 instead of an error.
    data.PlaybackVersion = int(Json::AsInteger(*member).value_or(0));
    std::string bytes;
    // Steps on to the second member, which the size check has made sure of; later ones are
    // ignored.
    if (!(++member)->is_string() || !FromBase64(member->get_ref<const std::string&>(), bytes))
        throw JsonError("the moments of a recording are no base64");
    // May give few moments or none at all without throwing, so the caller has to check how many
    // there are.
    data.Snapshots = ByteArrayToSnapshots(bytes);
    return data;
}
