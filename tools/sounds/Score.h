// A piece of music in writing; how it is written stands in content/music/README.md.
#pragma once
#include <functional>
#include <map>
#include <memory>

#include "Mastering.h"

class Score {
public:
    using FindInstrument = std::function<const Instrument&(const std::string& name)>;
    Score(const Json& text, FindInstrument find);

    Stereo Intro() const { return Play(_intro, false); }  // empty when there is none
    Stereo Loop() const { return Play(_loop, true); }

private:
    struct Track {
        explicit Track(const Json& text, const FindInstrument& find);
        const Instrument* Sound = nullptr;
        float Level = 1, Pan = 0;
        float Room = 0, Echo = 0;  // shares
        float Strum = 0;           // seconds from one tone of a chord to the next
        int Transpose = 0;         // semitones
        int Lowest = 48;           // where the tones of chords begin
    };
    struct Chord {
        double At;  // beats
        int Root;
        std::vector<int> Tones;  // above the root
    };
    struct Note {
        const Track* Player;
        int Pitch;
        double At, Length;  // beats
        float Level;
    };
    struct Part {
        double Length = 0;  // beats
        std::vector<Note> Notes;
    };

    static Json Complete(const Json& part, const Json& earlier);
    Part ReadPart(const Json& text) const;
    void ReadTrack(const std::string& text, const Track& track, const std::vector<Chord>& chords, Part& part) const;
    std::vector<int> PitchesOf(const std::string& word, const Track& track, const Chord& chord) const;
    size_t SampleAt(double beat) const;
    Stereo Play(const std::vector<std::string>& parts, bool isLoop) const;

    float _tempo, _swing;
    int _beats;
    std::map<std::string, Track> _tracks;
    std::map<std::string, Part> _parts;
    std::vector<std::string> _intro, _loop;
};
