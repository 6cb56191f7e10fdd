/*
 * Turns recorded moments into packed bytes and a JSON text, and back. Each number goes through a
 * Form that fixes its bytes, its range and its smallest step; Writer appends them and Reader takes
 * them off the front. Write and Read must name the same fields with the same forms in the same
 * order, since nothing in the bytes marks where a field begins. Only the first byte of a moment
 * tells its kind, and with it its length.
 */
#include "simulation/ghosts/PlaybackData.h"

#include "engine/data/Digest.h"
#include "engine/data/Json.h"

using namespace engine;
using namespace PlaybackData;

namespace {
// A number in a few bytes, lowest first: its magnitude in steps of 1 / Scale, cut towards zero, with the
// sign in the bit above. Without room for that bit there is no sign. What is too large loses its high bits.
struct Form {
    int Bytes;
    int MagnitudeBits;
    float Scale;
};
// The largest magnitudes are 16777.215 for a time, 838860.7 for a place, 83886.07 for a speed,
// 1638.3 for an angle, 3276.7 for a turn and 32767 for a count. A time uses all 24 bits and so has
// no sign. An angle has one bit less than a turn, to leave the top one free.
constexpr Form TimeForm{3, 24, 1000}, PlaceForm{3, 23, 10}, SpeedForm{3, 23, 100}, AngleForm{2, 14, 10},
    TurnForm{2, 15, 10}, CountForm{2, 15, 1};
// The top bit of the two bytes: the magnitude takes bits 0 to 13 and the sign bit 14.
constexpr uint32_t FlagBeside = 1 << 15;  // of an angle

// An angle of -12.34 becomes 123 steps, 0x7B, and with the sign in bit 14 0x407B. It is read back
// as -12.3.
uint32_t Packed(float value, const Form& form) {
    float magnitude = std::abs(value) * form.Scale;
    // Converting a float that doesn't fit the integer is undefined, so such a value becomes 0. The
    // comparison is also false for a NaN.
    uint64_t steps = magnitude < 0x1p63f ? uint64_t(magnitude) : 0;  // nor is what is no number
    // An angle of 2000 gives 20000 steps, of which 3616 are left: it comes back as 361.6.
    uint32_t kept = uint32_t(steps) & ((1u << form.MagnitudeBits) - 1);
    // For a time this is bit 24, which the three written bytes leave out.
    return value < 0 ? kept | 1u << form.MagnitudeBits : kept;
}
float Unpacked(uint32_t bits, const Form& form) {
    float magnitude = float(bits & ((1u << form.MagnitudeBits) - 1)) / form.Scale;
    // A small negative value that was cut to zero still has its sign bit; it is read as plain 0,
    // not as -0. Bits above the sign, such as the flag beside an angle, are ignored.
    return magnitude != 0 && bits >> form.MagnitudeBits & 1 ? -magnitude : magnitude;
}

struct Writer {
    std::string Bytes;

    void Bits(uint32_t bits, int bytes) {
        // 0x407B is written as 7B, then 40.
        for (int i = 0; i < bytes; ++i) Bytes += char(bits >> 8 * i);
    }
    void Number(float value, const Form& form) { Bits(Packed(value, form), form.Bytes); }
    void Vector(Vector2 value, const Form& form) {
        Number(value.x, form);
        Number(value.y, form);
    }
};

struct Reader {
    std::string_view Bytes;  // what is left

    // Doesn't check the length: the caller makes sure that a whole moment is left.
    uint32_t Bits(int bytes) {
        uint32_t bits = 0;
        // Through uint8_t, as a char may be signed and would fill the higher bits with ones.
        for (int i = 0; i < bytes; ++i) bits |= uint32_t(uint8_t(Bytes[size_t(i)])) << 8 * i;
        Bytes.remove_prefix(size_t(bytes));
        return bits;
    }
    float Number(const Form& form) { return Unpacked(Bits(form.Bytes), form); }
    Vector2 Vector(const Form& form) {
        float x = Number(form);
        return {x, Number(form)};
    }
};

// A normal moment takes 1 + 3 + 6 + 2 + 6 = 18 bytes, a ragdoll 1 + 3 + 6 + 6 + 2 + 2 = 20.
// ByteArrayToSnapshots relies on these sums.
void Write(Writer& to, const Snapshot& snapshot) {
    to.Bits(uint32_t(snapshot.SnapshotType), 1);
    to.Number(snapshot.Time, TimeForm);
    if (snapshot.SnapshotType == Snapshot::SnapshotTypes::Normal) {
        to.Vector(snapshot.Position, PlaceForm);
        to.Bits(Packed(snapshot.LunsaAngle, AngleForm) | (snapshot.ThrusterState ? FlagBeside : 0), AngleForm.Bytes);
        to.Vector(snapshot.Velocity, SpeedForm);
    } else {
        to.Vector(snapshot.RagdollPosition, PlaceForm);
        to.Vector(snapshot.RagdollVelocity, SpeedForm);
        to.Number(snapshot.RagdollAngle, TurnForm);
        to.Number(float(snapshot.KickCountLeft), CountForm);
    }
}

Snapshot Read(Reader& from) {
    Snapshot snapshot;
    // Any byte but 0 means a ragdoll, just as in the length check of ByteArrayToSnapshots.
    snapshot.SnapshotType = from.Bits(1) == 0 ? Snapshot::SnapshotTypes::Normal : Snapshot::SnapshotTypes::Ragdoll;
    snapshot.Time = from.Number(TimeForm);
    if (snapshot.SnapshotType == Snapshot::SnapshotTypes::Normal) {
        snapshot.Position = from.Vector(PlaceForm);
        uint32_t angle = from.Bits(AngleForm.Bytes);
        snapshot.LunsaAngle = Unpacked(angle, AngleForm);
        snapshot.ThrusterState = angle & FlagBeside;
        snapshot.Velocity = from.Vector(SpeedForm);
    } else {
        snapshot.RagdollPosition = from.Vector(PlaceForm);
        snapshot.RagdollVelocity = from.Vector(SpeedForm);
        snapshot.RagdollAngle = from.Number(TurnForm);
        snapshot.KickCountLeft = int(from.Number(CountForm));
    }
    return snapshot;
}
}  // namespace

std::string PlaybackData::SnapshotsToByteArray(const std::vector<Snapshot>& snapshots) {
    Writer to;
    for (const Snapshot& snapshot : snapshots) Write(to, snapshot);
    // A member is not moved by a plain return, so it is asked for.
    return std::move(to.Bytes);
}

std::vector<Snapshot> PlaybackData::ByteArrayToSnapshots(std::string_view bytes) {
    std::vector<Snapshot> snapshots;
    Reader from{bytes};
    // With 37 bytes and a normal moment first, 19 are left: enough for another normal one, too few
    // for a ragdoll, which would be dropped.
    while (!from.Bytes.empty() && from.Bytes.size() >= (from.Bytes[0] == 0 ? 18 : 20)) {
        Snapshot next = Read(from);
        // Times must rise, since playback divides by the difference between two of them. They are
        // compared after the cut to thousandths, so two moments within the same one count as
        // equal.
        if (!snapshots.empty() && next.Time <= snapshots.back().Time) break;
        snapshots.push_back(next);
    }
    return snapshots;
}

std::string VaziPlaybackData::Write() const {
    return Json::Write({{"version", PlaybackVersion}, {"snapshots", ToBase64(SnapshotsToByteArray(Snapshots))}});
}

VaziPlaybackData VaziPlaybackData::Read(std::string_view text) {
    // Before parsing, so that an overlong text costs nothing more.
    if (text.size() > LongestText) throw JsonError("a recording is too long");
    JsonTree tree = Json::Parse(text, "a recording");
    // By their places: the names have never counted.
    if (!tree.is_object() || tree.size() < 2) throw JsonError("a recording has no moments");
    auto member = tree.begin();
    VaziPlaybackData data;
    // A version that is no integer becomes 0 and is no error.
    data.PlaybackVersion = int(Json::AsInteger(*member).value_or(0));
    std::string bytes;
    // The size check above makes sure of a second member. Further ones are ignored.
    if (!(++member)->is_string() || !FromBase64(member->get_ref<const std::string&>(), bytes))
        throw JsonError("the moments of a recording are no base64");
    data.Snapshots = ByteArrayToSnapshots(bytes);
    return data;
}
