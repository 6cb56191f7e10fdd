#include "Speaker.h"

#include <array>
#include <cctype>

struct Speaker::Syllable {
    char Onset = 0;         // the consonant before it, if any
    char Vowel, LastVowel;  // it glides from one to the other
    float Stretch = 1;      // "Wheee" takes longer than "We"
    unsigned Seed = 0;      // the same word has the same tune
    bool IsStressed = false;
    char Mark = 0;  // the punctuation after it
};

namespace {

using Formants = std::array<float, 3>;  // hertz at which the mouth resounds

bool IsOneOf(char letter, std::string_view letters) { return letters.find(letter) != letters.npos; }
bool IsVowel(char letter) { return IsOneOf(letter, "aeiouy"); }

// The mouth as it stands for a letter. Consonants are told apart only by lips and tongue, so no word comes through.
Formants MouthFor(char letter) {
    switch (letter) {
        case 'a': return {780, 1250, 2550};
        case 'e': return {480, 1950, 2600};
        case 'i':
        case 'y': return {330, 2250, 2950};
        case 'o': return {520, 900, 2500};
        case 'u': return {360, 800, 2350};
        default: return IsOneOf(letter, "bfmpvw") ? Formants{260, 750, 2200} : Formants{280, 1650, 2650};
    }
}

// Semitones by which the voice moves on a syllable, up to its middle and up to its end.
std::pair<float, float> BendBefore(char mark) {
    switch (mark) {
        case '!': return {7, 3};
        case '?': return {1, 7};
        case ',': return {1, 2.5f};
        case '.': return {-1, -5};
        default: return {0.6f, -0.6f};
    }
}

}  // namespace

Speaker::Speaker(const Json& recipe)
    : _pitch(recipe.at("pitch")),
      _mouth(recipe.at("mouth")),
      _pace(recipe.at("pace")),
      _steps(recipe.at("steps").get<std::vector<float>>()),
      _layers(recipe.at("layers")) {
    if (_steps.empty()) throw std::runtime_error("a voice needs a step");
}

// ---- reading ---------------------------------------------------------------------------------------

void Speaker::ReadWord(std::string word, std::vector<Syllable>& syllables) {
    bool hasSilentE = word.ends_with('e') && word.find_first_of("aeiouy") + 2 < word.size() && !IsVowel(word.end()[-2]);
    if (hasSilentE) word.pop_back();
    unsigned seed = 0;
    for (char letter : word) seed = seed * 31 + unsigned(letter);

    const size_t first = syllables.size();
    for (size_t i = 0; i < word.size(); ++i) {
        char before = i > 0 ? word[i - 1] : 0;
        if (IsVowel(before) && (IsVowel(word[i]) || word[i] == 'w')) {
            syllables.back().LastVowel = word[i] == 'w' ? 'u' : word[i];
            syllables.back().Stretch += word[i] == before ? 0.3f : 0.1f;
        } else if (IsVowel(word[i]))
            syllables.push_back({before, word[i], word[i], 1, seed + unsigned(i) * 3});
    }
    constexpr size_t smallWord = 3;
    if (syllables.size() > first && word.size() > smallWord) syllables[first].IsStressed = true;
}

std::vector<Speaker::Syllable> Speaker::ReadSyllables(std::string_view text) {
    std::vector<Syllable> syllables;
    std::string word;
    for (char sign : std::string(text) + " ") {
        if (std::isalpha(uint8_t(sign)))
            word += char(std::tolower(sign));
        else if (sign != '\'')
            ReadWord(std::exchange(word, {}), syllables);
        if (IsOneOf(sign, ".,!?:") && !syllables.empty()) syllables.back().Mark = sign == ':' ? ',' : sign;
    }
    return syllables;
}

// ---- speaking --------------------------------------------------------------------------------------

Json Speaker::LayersOf(const Syllable& syllable, float step, float length) const {
    constexpr float opening = 0.04f;  // seconds from the consonant to the vowel
    auto [middle, end] = BendBefore(syllable.Mark);
    Formants from = MouthFor(syllable.Onset ? syllable.Onset : syllable.Vowel);
    Formants open = MouthFor(syllable.Vowel), to = MouthFor(syllable.LastVowel);

    Json layers = _layers;
    for (Json& layer : layers) {
        float base = step + layer.value("shift", 0.f);
        layer["shift"] = {{0, base - 1}, {length * 0.4f, base + middle}, {length, base + end}};
        if (!layer.contains("formant")) continue;
        size_t n = layer["formant"].get<size_t>() - 1;
        layer["band"] = {{0, from.at(n) * _mouth}, {opening, open[n] * _mouth}, {length, to[n] * _mouth}};
        layer.erase("formant");
    }
    if (IsOneOf(syllable.Onset, "cdkpstz"))
        layers.push_back({{"wave", "noise"}, {"band", 3400 * _mouth}, {"decay", 0.05}, {"level", 0.22}});
    return layers;
}

Samples Speaker::Say(std::string_view text) const {
    constexpr float sounding = 0.8f;  // share of a syllable's time; in the rest the mouth is closed
    Samples speech;
    float time = 0, sinking = 0;  // the voice sinks from one breath to the next
    for (const Syllable& syllable : ReadSyllables(text)) {
        float share = syllable.Mark ? 1.7f : syllable.IsStressed ? 1.15f : 0.8f;
        float length = _pace * share * syllable.Stretch;
        float step = _steps[syllable.Seed % _steps.size()] + (syllable.IsStressed ? 2.f : 0.f) - sinking;
        Instrument mouth(LayersOf(syllable, step, length));
        Samples sound = mouth.Play(_pitch, length * sounding, syllable.Seed % 1000);
        Mix(sound, syllable.IsStressed || syllable.Mark ? 1 : 0.75f, size_t(time * Rate), speech);

        float pause = !syllable.Mark ? 0 : syllable.Mark == ',' ? _pace * 0.5f : _pace * 1.3f;
        time += length + pause;
        sinking = syllable.Mark ? 0 : sinking + 0.2f;
    }
    if (speech.empty()) throw std::runtime_error("nothing to say in \"" + std::string(text) + "\"");
    return speech;
}
