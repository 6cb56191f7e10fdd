// A language replaces the whole table, so the content check holds each one against English.
#include <set>

#include "engine/core/ContentCheck.h"
#include "engine/data/Resources.h"
#include "engine/data/TextFormat.h"
#include "engine/ui/text/Font.h"
#include "presentation/localization/TranslationSystem.h"

namespace {

// What the game fills in or draws in its place: {0}, <b>, [Rez].
std::multiset<std::string_view> PlaceholdersOf(std::string_view text) {
    // The two strings belong together by position: '<' is at 1 in Openers and finds its '>' at 1
    // in Closers.
    constexpr std::string_view Openers = "{<[", Closers = "}>]";
    // A multiset, because a translation may reorder placeholders but must have each as often as
    // English: "{0} [Rez]" equals "[Rez] {0}", but not "{0} {0} [Rez]". The views point into the
    // text, which must outlive them.
    std::multiset<std::string_view> found;
    for (size_t start = text.find_first_of(Openers); start != text.npos;) {
        size_t end = text.find(Closers[Openers.find(text[start])], start);
        if (end == text.npos) break;
        found.insert(text.substr(start, end + 1 - start));
        // Goes on from the closing sign, so brackets within brackets count as part of the outer
        // one.
        start = text.find_first_of(Openers, end);
    }
    return found;
}

bool CanBeDrawn(std::string_view text) {
    Font& font = *Font::Default();
    return std::ranges::all_of(ToUtf16(text), [&](char16_t letter) { return font.For(letter).GlyphOf(letter) != 0; });
}

// The file must exist, since the result of Load is used unchecked; the caller asks LanguageExists
// first. Parse leaves "[Rez]" as written, so the placeholders are compared before they turn into
// sprite tags.
void CheckLanguage(const std::string& path, const TranslationSystem::Table& english) {
    const auto texts = TranslationSystem::Parse(Resources::Load<TextAsset>(path)->Text);
    auto report = [&](const std::string& key, const char* fault) { ContentProblem::Report({path, key, fault}); };
    for (const auto& [key, original] : english)
        if (!texts.contains(key)) report(key, "is missing");
    // The second pass goes the other way and finds keys that English lacks. One text can be
    // reported twice, for its placeholders and for a letter.
    for (const auto& [key, text] : texts) {
        const std::string* original = english.Find(key);
        if (!original)
            report(key, "is not in English");
        else if (PlaceholdersOf(text) != PlaceholdersOf(*original))
            report(key, "has other placeholders than in English");
        if (!CanBeDrawn(text)) report(key, "has a letter that no font has");
    }
}

// The variable exists for its initializer, which hands the check over when the program starts.
const bool areLanguagesChecked = [] {
    ContentCheck::Add([] {
        const std::string folder(TranslationSystem::TranslationsFolderName);
        const auto english = Resources::Load<TextAsset>(folder + "eng");
        if (!english) return;  // every text that is named is reported then
        const auto table = TranslationSystem::Parse(english->Text);
        // Goes through all codes, also nul and nu2, and passes over those that have no file.
        for (const auto& language : EnumerationOf<LanguageCode>().Values)
            if (TranslationSystem::LanguageExists(LanguageCode(language.Number)))
                CheckLanguage(folder + std::string(language.Name), table);
    });
    return true;
}();

}  // namespace
