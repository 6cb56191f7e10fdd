#pragma once
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Notice.h"
#include "engine/data/OrderedMap.h"
#include "engine/data/TextFormat.h"
#include "foundation/Engine.h"
#include "presentation/localization/LanguageCode.h"

// The game's texts by key, in one language at a time. A language replaces the whole table: no key falls back.
class TranslationSystem {
public:
    using LanguageCode = ::LanguageCode;
    using Table = OrderedMap<std::string, std::string>;
    // Texts that are laid over those of the files.
    struct Override {
        int Version = 0;
        std::map<LanguageCode, Table> LanguageOverrides;
    };
    static constexpr std::string_view TranslationsFolderName = "Translations/";

    Notice<> OnLanguageChanged;
    Notice<std::string_view> OnMissingKey;  // a text was wanted that is not there

    static TranslationSystem& Instance();  // starts in the device's language

    // Empty when there is no such key. Where that may well be, ask HasString first.
    std::string GetString(std::string_view id) const;
    bool HasString(std::string_view id) const { return _translations.contains(id); }
    // With {0}, {1} ... filled in. What other players typed goes through NeutralizeForeignText before.
    std::string FormatString(std::string_view id, std::span<const FormatArgument> objs) const;
    std::string FormatString(std::string_view id, std::initializer_list<FormatArgument> objs) const {
        return FormatString(id, std::span(objs.begin(), objs.size()));
    }

    LanguageCode Language() const { return _languageCode; }
    void SetLanguage(LanguageCode language);  // English when it has no texts
    // That of the option --language, else the number from the player's settings when above 0, else the device's.
    void InitLanguage(int savedLanguage = -1);
    static LanguageCode GetLanguageCodeFromSystemLanguage();
    static bool LanguageExists(LanguageCode language);

    bool HasOverrides(LanguageCode language) const;
    void SetOverrides(Override overrides);  // nobody is told

    static Table Parse(std::string_view file);  // key=text, one a line

private:
    TranslationSystem() { InitLanguage(); }
    void ApplyOverrides();

    LanguageCode _languageCode = LanguageCode::nul;
    Table _translations;
    Override _override;
};
