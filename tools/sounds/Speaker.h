// A voice without words; how one is written stands in content/voices/README.md.
#pragma once
#include <nlohmann/json.hpp>

#include "Synth.h"

class Speaker {
public:
    explicit Speaker(const Json& recipe);
    // Babbles in the rhythm and with the tune of this English text.
    Samples Say(std::string_view text) const;

private:
    struct Syllable;
    static std::vector<Syllable> ReadSyllables(std::string_view text);
    static void ReadWord(std::string word, std::vector<Syllable>& syllables);
    Json LayersOf(const Syllable& syllable, float step, float length) const;

    float _pitch;               // hertz
    float _mouth;               // factor on the colours of vowels: a small mouth sounds higher
    float _pace;                // seconds for a syllable
    std::vector<float> _steps;  // semitones among which the syllables wander
    Json _layers;
};
