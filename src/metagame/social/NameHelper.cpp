/*
 * Cleans and checks names in two ways: by a fixed set of ASCII characters, and by word lists
 * handed to WordFilter. FormatName joins both, trimming first, then replacing characters, then
 * words. The language of the device and that of the game choose the nearest lists, to which the
 * common check adds a few fixed ones. The helper keeps no state between calls apart from its
 * constant tables.
 */
#include "metagame/social/NameHelper.h"

#include <unicode/unistr.h>

#include "foundation/DictionaryExtensions.h"
#include "metagame/WordFilter.h"
#include "platform/Device.h"
#include "presentation/localization/TranslationSystem.h"

namespace {

// Plain ASCII only, without the space: "Ann 2" fails the strict check but passes with the extended
// characters.
constexpr std::u16string_view WhitelistedChars = u"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
constexpr std::u16string_view ExtendedChars = u" ,'()*!#$%&-+./:;<>?@[]{}";
constexpr char ReplacementChar = '#';

// Names can repeat: with device and game both in English, "english" is listed three times.
std::vector<std::string> NearestWordLists() {
    return {NameHelper::GetSystemLanguage(), NameHelper::GetGameLanguage(), "_global", "english"};
}

std::vector<std::string> CommonWordLists() {
    std::vector<std::string> lists = NearestWordLists();
    lists.insert(lists.end(), {"french", "spanish", "chinese"});
    return lists;
}

}  // namespace

// Works on a copy because the check replaces as it goes. Empty text passes, as nothing in it needs
// replacing.
bool NameHelper::IsAlphaNumeric(const std::string& text) {
    std::string copy = text;
    return !ReplaceSpecialCharacters(copy, false);
}

// Goes by UTF-16 units, not by visible characters: a precomposed "é" becomes one '#', but an emoji
// beyond the basic plane is two units and becomes "##".
bool NameHelper::ReplaceSpecialCharacters(std::string& text, bool allowExtended) {
    // Decoded before text is cleared, since the result is built up in the same string.
    icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
    bool hasReplaced = false;
    text.clear();
    for (int i = 0; i < units.length(); ++i) {
        auto isAmong = [unit = units[i]](std::u16string_view allowed) { return allowed.find(unit) != allowed.npos; };
        bool isAllowed = isAmong(WhitelistedChars) || (allowExtended && isAmong(ExtendedChars));
        // The cast loses nothing, because each allowed character is ASCII. Without the extended
        // set a '#' is itself replaced by '#', so the text stays the same yet counts as changed.
        text += isAllowed ? char(units[i]) : ReplacementChar;
        hasReplaced = hasReplaced || !isAllowed;
    }
    return hasReplaced;
}

bool NameHelper::ReplaceBadWords(std::string& text) {
    std::vector<std::string> found = WordFilter::Current().FindAll(text, CommonWordLists());
    if (found.empty()) return false;
    text = WordFilter::Current().Replace(text, found);
    return true;
}

// "  Zoé " with both checks on is trimmed to "Zoé", becomes "Zo#" and gives false. Trimming alone
// does not count: " Zoe " becomes "Zoe" and gives true if the word filter finds nothing.
bool NameHelper::FormatName(std::string& name, bool checkAlphaNumeric, bool checkLanguage) {
    std::string trimmed;
    name = icu::UnicodeString::fromUTF8(name).trim().toUTF8String(trimmed);
    // A name of blanks only ends here as an empty string and is refused, whichever checks were
    // asked for.
    if (name.empty()) return false;
    bool hadSpecialCharacters = checkAlphaNumeric && ReplaceSpecialCharacters(name, false);
    // A statement of its own, so words are replaced even when characters already were. The filter
    // sees the text with its '#' signs in place.
    bool hadBadWords = checkLanguage && ReplaceBadWords(name);
    return !hadSpecialCharacters && !hadBadWords;
}

bool NameHelper::ContainsBadWordsOptimized(const std::string& text) {
    return WordFilter::Current().Contains(text, NearestWordLists());
}

bool NameHelper::ContainsBadWordsCommonLanguages(const std::string& text) {
    return WordFilter::Current().Contains(text, CommonWordLists());
}

bool NameHelper::ContainsBadWordsAllLanguage(const std::string& text) {
    return WordFilter::Current().Contains(text, {});
}

std::string NameHelper::GetSystemLanguage() {
    using enum DeviceLanguage;
    static const std::map<DeviceLanguage, std::string> lists = {
        {Arabic, "arabic"},       {Chinese, "chinese"},   {Czech, "czech"},
        {Danish, "danish"},       {Dutch, "dutch"},       {Finnish, "finnish"},
        {French, "french"},       {German, "german"},     {Hungarian, "hungarian"},
        {Italian, "italian"},     {Japanese, "japanese"}, {Korean, "korean"},
        {Norwegian, "norwegian"}, {Polish, "polish"},     {Portuguese, "portuguese"},
        {Russian, "russian"},     {Spanish, "spanish"},   {Swedish, "swedish"},
        {Thai, "thai"},           {Turkish, "turkish"}};
    // A language without an entry, such as Greek, falls back to the English list.
    return GetOrDefault(lists, Device::Current().Language(), "english");
}

std::string NameHelper::GetGameLanguage() {
    // Regional variants share a list: "por" and "por_eu" both give "portuguese".
    static const std::map<std::string, std::string> lists = {
        {"fra", "french"},     {"por", "portuguese"}, {"por_eu", "portuguese"}, {"spa", "spanish"},
        {"spa_eu", "spanish"}, {"rus", "russian"},    {"deu", "german"},        {"ita", "italian"},
        {"cmn_s", "chinese"},  {"cmn_t", "chinese"},  {"jpn", "japanese"},      {"dan", "danish"},
        {"dut", "dutch"},      {"fin", "finnish"},    {"nor", "norwegian"},     {"pol", "polish"},
        {"swe", "swedish"},    {"tur", "turkish"},    {"kor", "korean"}};
    return GetOrDefault(lists, NameOf(TranslationSystem::Instance().Language()), "english");
}
