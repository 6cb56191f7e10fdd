#pragma once
#include <string>

// What a player's name must pass before it is sent to the backend.
class NameHelper {
public:
    static bool IsAlphaNumeric(const std::string& text);
    // Both say whether they replaced anything.
    static bool ReplaceSpecialCharacters(std::string& text, bool allowExtended);
    static bool ReplaceBadWords(std::string& text);
    // Trims the name, makes the replacements asked for, and says whether it needed none.
    static bool FormatName(std::string& name, bool checkAlphaNumeric, bool checkLanguage);

    static bool ContainsBadWordsOptimized(const std::string& text);
    static bool ContainsBadWordsCommonLanguages(const std::string& text);
    static bool ContainsBadWordsAllLanguage(const std::string& text);

    // Names of word lists.
    static std::string GetSystemLanguage();
    static std::string GetGameLanguage();
};
