/*
 * Finds listed words in a text and masks them with asterisks. Both work on a case-folded copy that
 * has one code point for each code point of the original, so a place found in the copy holds for
 * the original too. FindAll searches for the words of the chosen lists, which WordsOf loads on
 * first use and keeps in _lists. Replace hides the words its caller hands over and looks at no
 * list.
 */
#include "services/LocalWordFilter.h"

#include <sstream>

#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/unistr.h>

#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "foundation/Engine.h"

namespace {

// Searched when the caller names no list; each is a file name below "words/".
const char* const ListNames[] = {"_global",  "arabic",  "chinese",   "czech",  "danish",     "dutch",
                                 "english",  "finnish", "french",    "german", "hungarian",  "italian",
                                 "japanese", "korean",  "norwegian", "polish", "portuguese", "russian",
                                 "spanish",  "swedish", "thai",      "turkish"};

// Characters one by one, all in the same case; places in both forms of a text agree.
std::u32string Folded(const std::string& text) {
    std::u32string characters;
    icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
    // Steps by whole code points, as some take two UTF-16 units. u_foldCase maps one character to
    // one, so "Straße" stays six long; a full folding to "strasse" would shift the places.
    for (int i = 0; i < units.length(); i = units.moveIndex32(i, 1))
        characters += char32_t(u_foldCase(units.char32At(i), U_FOLD_CASE_DEFAULT));
    return characters;
}

bool IsWrittenWithoutSpaces(char32_t character) {
    UErrorCode error = U_ZERO_ERROR;
    UScriptCode script = uscript_getScript(UChar32(character), &error);
    return script == USCRIPT_HAN || script == USCRIPT_HIRAGANA || script == USCRIPT_KATAKANA || script == USCRIPT_THAI;
}

// Where the word stands in the text, from some place on.
size_t Find(const std::u32string& text, const std::u32string& word, size_t from) {
    // An empty word would match everywhere, and at place 0 the check of its end would read before
    // the text.
    if (word.empty()) return text.npos;
    auto goesOn = [](char32_t a, char32_t b) {
        return u_isalnum(UChar32(a)) && u_isalnum(UChar32(b)) && !IsWrittenWithoutSpaces(a) &&
               !IsWrittenWithoutSpaces(b);
    };
    // A match inside a longer word is passed over and the search resumes one character on: "cat"
    // in "concat cat" is refused at 3 and found at 7.
    for (size_t at = text.find(word, from); at != text.npos; at = text.find(word, at + 1)) {
        size_t end = at + word.size();
        bool isWhole =
            (at == 0 || !goesOn(text[at - 1], text[at])) && (end == text.size() || !goesOn(text[end - 1], text[end]));
        if (isWhole) return at;
    }
    return text.npos;
}

}  // namespace

const std::vector<std::string>& LocalWordFilter::WordsOf(const std::string& list) const {
    // The entry is made before loading, so a missing list is reported once and then counts as
    // empty. References handed out stay valid, because a map does not move its elements when
    // others are added.
    auto [place, isNew] = _lists.try_emplace(list);
    if (!isNew) return place->second;
    auto file = Resources::Load<TextAsset>("words/" + list);
    if (!file) Log::Error("there is no word list {}", list);
    std::istringstream lines(file ? file->Text : "");
    for (std::string word; std::getline(lines, word);)
        if (!word.empty()) place->second.push_back(word);
    return place->second;
}

std::vector<std::string> LocalWordFilter::FindAll(const std::string& text, Lists lists) const {
    std::vector<std::string> names(lists.begin(), lists.end()), found;
    if (names.empty()) names.assign(std::begin(ListNames), std::end(ListNames));
    std::u32string folded = Folded(text);
    for (const std::string& list : names)
        for (const std::string& word : WordsOf(list))
            if (Find(folded, Folded(word), 0) != folded.npos &&
                std::find(found.begin(), found.end(), word) == found.end())
                found.push_back(word);
    return found;
}

std::string LocalWordFilter::Replace(const std::string& text, std::span<const std::string> words) const {
    std::u32string folded = Folded(text);
    // Marking comes first and replacing after, so words that overlap are hidden in full.
    std::vector<bool> isHidden(folded.size());
    for (const std::string& word : words) {
        std::u32string sought = Folded(word);
        for (size_t at = Find(folded, sought, 0); at != folded.npos; at = Find(folded, sought, at + 1))
            std::fill_n(isHidden.begin() + long(at), sought.size(), true);
    }
    icu::UnicodeString units = icu::UnicodeString::fromUTF8(text), result;
    size_t character = 0;
    // Here i counts UTF-16 units and character counts code points, as isHidden does.
    for (int i = 0; i < units.length(); i = units.moveIndex32(i, 1))
        result.append(isHidden[character++] ? UChar32('*') : units.char32At(i));
    std::string replaced;
    return result.toUTF8String(replaced);
}
