/*
 * Lets scripts with English words recognise labels in another language. The constructor pairs each
 * English text with the shown one; IsSaid matches a label against the shown texts, takes out the
 * parameters and rebuilds the English sentence to compare.
 */
#include "app/script/Phrasebook.h"

#include <ranges>

#include "engine/data/Resources.h"
#include "presentation/localization/TranslationSystem.h"

namespace {

// One for each digit, as a place holds a single one.
constexpr size_t MostParameters = 10;

// One choice found anywhere in the text is enough; empty choices accept any text.
bool HasOneOf(const std::string& text, const std::string& choices) {
    for (const auto choice : std::views::split(choices, '|'))
        if (text.find(std::string(choice.begin(), choice.end())) != std::string::npos) return true;
    return choices.empty();
}

// What stands in a text in the places of {0}, {1} ... of the phrase; nothing when it does not have the phrase.
std::optional<std::vector<std::string>> ParametersIn(std::string_view text, std::string_view phrase) {
    // With "Wave {0} of {1}" and "Wave 3 of 9", "Wave " is skipped, " of " ends the first
    // parameter at "3", and the last place takes the rest, "9".
    std::vector<std::string> parameters(MostParameters);
    size_t brace = phrase.find('{');
    size_t at = text.find(phrase.substr(0, brace));
    if (at == text.npos) return {};
    text.remove_prefix(at + std::min(brace, phrase.size()));
    while (brace != phrase.npos) {
        std::string& parameter = parameters.at(phrase[brace + 1] - '0');
        phrase.remove_prefix(brace + 3);
        brace = phrase.find('{');
        const std::string_view next = phrase.substr(0, brace);
        at = next.empty() ? text.size() : text.find(next);
        if (at == text.npos) return {};
        parameter = text.substr(0, at);
        text.remove_prefix(at + next.size());
    }
    return parameters;
}

}  // namespace

Phrasebook::Phrasebook() {
    const TranslationSystem& translations = TranslationSystem::Instance();
    // The list stays empty, so IsSaid compares labels directly.
    if (translations.Language() == LanguageCode::eng) return;
    const auto english = Resources::Load<TextAsset>(std::string(TranslationSystem::TranslationsFolderName) + "eng");
    for (const auto& [key, text] : TranslationSystem::Parse(english->Text))
        _phrases.push_back({text, translations.GetString(key)});
}

bool Phrasebook::IsSaid(const std::string& choices, const std::string& label) const {
    if (HasOneOf(label, choices)) return true;
    return std::ranges::any_of(_phrases, [&](const Phrase& phrase) {
        const auto parameters = ParametersIn(label, phrase.Shown);
        if (!parameters) return false;
        std::vector<FormatArgument> inEnglish;
        for (const std::string& parameter : *parameters) inEnglish.emplace_back(InEnglish(parameter));
        return HasOneOf(FormatText(phrase.English, inEnglish), choices);
    });
}

std::string Phrasebook::InEnglish(const std::string& parameter) const {
    // Only a whole text is translated back; numbers and names return unchanged.
    const auto found = std::ranges::find(_phrases, parameter, &Phrase::Shown);
    return found == _phrases.end() ? parameter : found->English;
}
