#pragma once
#include "simulation/ghosts/BinaryStreamHelper.h"
#include "simulation/ghosts/PlaybackData.h"

// The text of a recording: its version, and its moments in as few bytes as will do.
class VaziPlaybackDataConverter {
public:
    using SnapshotList = std::vector<PlaybackData::Snapshot>;

    static constexpr size_t LongestText = 1 << 20;

    static std::string WriteJson(const PlaybackData::VaziPlaybackData& data);
    // Recordings come from other players: throws a JsonError on anything that is none.
    static PlaybackData::VaziPlaybackData ReadJson(std::string_view text);

    // 18 bytes for a normal moment, 20 for one of the ragdoll, one after the other.
    static std::string SnapshotsToByteArray(const SnapshotList& snapshots);
    // Ends before a moment that is cut off or not later than the one before it.
    static SnapshotList ByteArrayToSnapshots(std::string_view bytes);

    static void WriteSnapshot(BinaryStreamHelper::Output& stream, const PlaybackData::Snapshot& snapshot);
    static PlaybackData::Snapshot ReadSnapshot(BinaryStreamHelper::Input& stream);
};
