/*
 * Turns a written piece into stereo sound. The constructor reads the tracks, completes each part
 * with the lines it borrows and reads it into notes, whose pitches are then settled and whose
 * times are in beats. Play turns beats into samples, lets the instruments make the sounds and
 * mixes them dry and, by each track's shares, into what goes to room and echo; these two run once
 * over the whole piece. Notes point to tracks and tracks to the instruments that the finder
 * answered, so those must outlive the score.
 */
#include "Score.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include <nlohmann/json.hpp>

namespace {

// Bars, each with its words. A word of hits such as "x..x" is as many words as it has signs.
std::vector<std::vector<std::string>> ReadBars(const std::string& text) {
    std::vector<std::vector<std::string>> bars(1);
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "|")
            bars.emplace_back();
        else if (word.find_first_not_of("xXo.-") != word.npos)
            bars.back().push_back(word);
        else
            for (char sign : word) bars.back().emplace_back(1, sign);
    }
    return bars;
}

std::vector<int> TonesOf(const std::string& kind) {
    // Semitones above the root. PitchesOf takes them by their place in the list, so the order
    // matters.
    const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},   {"m7", {0, 3, 7, 10}},
        {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},      {"m6", {0, 3, 7, 9}},   {"sus4", {0, 5, 7}},
        {"add9", {0, 4, 7, 14}}, {"9", {0, 4, 10, 14}},    {"m9", {0, 3, 10, 14}}, {"maj9", {0, 4, 11, 14}},
        {"dim", {0, 3, 6}},      {"7sus4", {0, 5, 7, 10}}, {"5", {0, 7}}};
    auto found = kinds.find(kind);
    if (found == kinds.end()) throw std::runtime_error("no chord is called " + kind);
    return found->second;
}

// The tone of this name that is the lowest from `lowest` on.
int Raise(int tone, int lowest) { return lowest + ((tone - lowest) % 12 + 12) % 12; }

}  // namespace

Score::Track::Track(const Json& text, const FindInstrument& find) {
    for (auto& [key, value] : text.items()) {
        if (key == "sound")
            Sound = &find(value);
        else if (key == "level")
            Level = value;
        else if (key == "pan")
            Pan = value;
        else if (key == "room")
            Room = value;
        else if (key == "echo")
            Echo = value;
        else if (key == "strum")
            Strum = value;
        else if (key == "transpose")
            Transpose = value;
        else if (key == "lowest")
            Lowest = ReadNote(value.get<std::string>());
        else
            throw std::runtime_error("a track has no value " + key);
    }
    if (!Sound) throw std::runtime_error("a track needs a sound");
}

Score::Score(const Json& text, FindInstrument find)
    : _tempo(text.at("tempo")),
      _swing(text.value("swing", 0.f)),
      _beats(text.value("beats", 4)),
      _intro(text.value("intro", std::vector<std::string>())),
      _loop(text.at("loop")) {
    // Tracks come before parts, whose notes keep pointers to them. The entries of a map stay where
    // they are.
    for (auto& [name, track] : text.at("tracks").items()) _tracks.emplace(name, Track(track, find));
    Json complete;
    for (auto& [name, part] : text.at("parts").items()) {
        // A part can only be like one that this loop has already completed; otherwise `at` throws.
        complete[name] = Complete(part, complete);
        _parts.emplace(name, ReadPart(complete[name]));
    }
}

// ---- reading ---------------------------------------------------------------------------------------

// With the lines that it takes from the part that it is like.
Json Score::Complete(const Json& part, const Json& earlier) {
    const Json model = part.contains("like") ? earlier.at(part["like"].get<std::string>()) : part;
    Json lines = model;
    for (auto& [name, line] : part.items()) {
        // "@bass" stands for the line "bass" of the model, so a part can give the bass line of
        // another to its lead. Without "like" the part is its own model. The value of "transpose"
        // is a number, hence the question for a string.
        bool isBorrowed = line.is_string() && line.get<std::string>().starts_with('@');
        if (name != "like") lines[name] = isBorrowed ? model.at(line.get<std::string>().substr(1)) : line;
    }
    return lines;
}

Score::Part Score::ReadPart(const Json& text) const {
    Part part;
    std::vector<Chord> chords;
    for (const auto& bar : ReadBars(text.at("chords"))) {
        for (size_t i = 0; i < bar.size(); ++i) {
            // "F#m7" splits at 2 into "F#" and "m7"; "Bb" has no rest and is a major chord. The
            // octave 4 only makes the root a full note name, since Raise moves it anyway.
            size_t kind = bar[i].find_first_not_of("#b", 1);
            std::string root = bar[i].substr(0, kind);
            chords.push_back({part.Length + double(_beats) * double(i) / double(bar.size()), ReadNote(root + "4"),
                              TonesOf(kind == root.npos ? "" : bar[i].substr(kind))});
        }
        part.Length += _beats;
    }
    // The chords had to be read first: they set the length of the part, which ReadTrack fills.
    // Every other name must be a track, or `at` throws.
    for (auto& [name, track] : text.items())
        if (name != "chords" && name != "transpose") ReadTrack(track, _tracks.at(name), chords, part);
    const int transpose = text.value("transpose", 0);
    // Chords were laid out from `Lowest` before this, so a transposed one may reach below it.
    for (Note& note : part.Notes) note.Pitch += transpose + note.Player->Transpose;
    return part;
}

// A text shorter than the part begins again.
void Score::ReadTrack(const std::string& text, const Track& track, const std::vector<Chord>& chords, Part& part) const {
    auto bars = ReadBars(text);
    size_t newest = part.Notes.size();  // where the notes begin that "-" makes longer
    for (int bar = 0; bar * _beats < int(part.Length); ++bar) {
        const auto& words = bars[size_t(bar) % bars.size()];
        double length = double(_beats) / double(words.size());
        for (size_t i = 0; i < words.size(); ++i) {
            double at = bar * _beats + length * double(i);
            // A rest moves `newest` behind the last note, so that a "-" after it lengthens
            // nothing. Otherwise "-" lengthens all tones of the last chord, even across a bar
            // line.
            if (words[i] == ".")
                newest = part.Notes.size();
            else if (words[i] == "-")
                for (size_t n = newest; n < part.Notes.size(); ++n) part.Notes[n].Length += length;
            else {
                // The chord in force is the last that began by now; the small addition forgives
                // rounding. There must be a chord at beat 0, or nothing stands before the one
                // found.
                const Chord& chord = *std::prev(std::ranges::upper_bound(chords, at + 0.001, {}, &Chord::At));
                float level = words[i] == "X" ? 1.25f : words[i] == "o" ? 0.5f : std::fmod(at, 1) == 0 ? 1.f : 0.9f;
                newest = part.Notes.size();
                for (int pitch : PitchesOf(words[i], track, chord))
                    part.Notes.push_back({&track, pitch, at, length, level});
            }
        }
    }
}

// A hit plays the whole chord, a number one of its tones, a name that note.
std::vector<int> Score::PitchesOf(const std::string& word, const Track& track, const Chord& chord) const {
    std::vector<int> pitches;
    if (word == "x" || word == "X" || word == "o") {
        // Each tone is moved by itself into the octave from `Lowest`: from 48 on, 67 becomes 55
        // and 40 becomes 52. Sorted, so that Play strums from the lowest up.
        for (int tone : chord.Tones) pitches.push_back(Raise(chord.Root + tone, track.Lowest));
        std::ranges::sort(pitches);
    } else if (std::isdigit(word[0])) {
        // "5" gives 4 and so the tone at index 2, "8" gives 7 and so the octave. Each comma lowers
        // by an octave and each apostrophe raises by one. A "7" on a chord of three tones throws.
        size_t number = size_t(word[0] - '1');  // 1, 3, 5, 7, and 8 for the root above
        int root = Raise(chord.Root, track.Lowest), tone = number == 7 ? 12 : chord.Tones.at(number / 2);
        pitches.push_back(root + tone - 12 * int(std::ranges::count(word, ',')) +
                          12 * int(std::ranges::count(word, '\'')));
    } else
        pitches.push_back(ReadNote(word));
    return pitches;
}

// ---- playing ---------------------------------------------------------------------------------------

// Swing brings the second half of each beat later.
size_t Score::SampleAt(double beat) const {
    // Whole beats stay in place and the middle of a beat moves to 0.5 + swing: with 1/6 it lies at
    // 2/3, as in triplets. Swing must stay below 0.5, or the second half has no time left.
    double whole = std::floor(beat), rest = beat - whole;
    rest = rest < 0.5 ? rest * (1 + 2 * _swing) : 1 - (1 - rest) * (1 - 2 * _swing);
    return size_t(std::llround((whole + rest) * 60 / _tempo * Rate));
}

Stereo Score::Play(const std::vector<std::string>& parts, bool isLoop) const {
    double length = 0;
    for (const std::string& name : parts) length += _parts.at(name).Length;
    Stereo dry;
    // A loop needs its full length before the first sound, since Stereo::Add wraps around at it.
    // The two copies below take it over.
    dry.Resize(SampleAt(length));
    if (parts.empty()) return dry;
    Stereo toRoom = dry, toEcho = dry;

    // Most notes come many times, and are made once in each of a few takes.
    constexpr unsigned takes = 3;
    std::map<std::tuple<const Instrument*, int, long, unsigned>, Samples> made;
    auto play = [&](const Note& note, float seconds, unsigned take) -> const Samples& {
        // Lengths are rounded to 1/200 of a second, so notes that hardly differ share a sound. The
        // answered reference stays valid because a map does not move its entries.
        Samples& sound = made[{note.Player->Sound, note.Pitch, std::lround(seconds * 200), take % takes}];
        if (sound.empty()) sound = note.Player->Sound->Play(PitchOf(float(note.Pitch)), seconds, take % takes);
        return sound;
    };

    double start = 0;
    unsigned take = 0;
    for (const std::string& name : parts) {
        const Part& part = _parts.at(name);
        const Note* last = nullptr;
        int tone = 0;
        for (const Note& note : part.Notes) {
            // Counts the tones of a chord, which ReadTrack puts next to each other with the same
            // start. With a strum of 0.02 the third tone begins 0.04 seconds late.
            tone = last && last->Player == note.Player && last->At == note.At ? tone + 1 : 0;
            last = &note;
            const Track& track = *note.Player;
            size_t from = SampleAt(start + note.At), to = SampleAt(start + note.At + note.Length);
            const Samples& sound = play(note, float(to - from) / Rate, ++take);
            from += size_t(track.Strum * float(tone) * Rate);
            float left = track.Level * note.Level * std::min(1.f, 1 - track.Pan),
                  right = track.Level * note.Level * std::min(1.f, 1 + track.Pan);
            dry.Add(sound, from, left, right, isLoop);
            if (track.Room > 0) toRoom.Add(sound, from, left * track.Room, right * track.Room, isLoop);
            if (track.Echo > 0) toEcho.Add(sound, from, left * track.Echo, right * track.Echo, isLoop);
        }
        start += part.Length;
    }
    dry.Add(Room(toRoom, isLoop));
    dry.Add(Echo(toEcho, 45 / _tempo, isLoop));  // three quarters of a beat
    // Without a loop, room, echo and late sounds have made it longer. This cuts it back to its
    // written beats.
    dry.Resize(SampleAt(length));
    return dry;
}
