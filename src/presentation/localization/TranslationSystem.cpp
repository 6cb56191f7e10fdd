/*
 * Holds the texts of the current language and serves them by key. SetLanguage reads the file of a
 * language, parses it into the table, lays the overrides on top and then tells the listeners; a
 * language without texts ends in English. Readers come through GetString, which turns the stored
 * form into what a label can show, or through FormatString, which also fills in the parameters.
 * The table itself keeps the raw text.
 */
#include "presentation/localization/TranslationSystem.h"

#include "engine/core/Application.h"
#include "engine/core/ContentCheck.h"
#include "engine/data/Resources.h"
#include "foundation/TimeHelper.h"
#include "platform/Device.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TextEditing.h"

ENUMERATION(LanguageCode, nul, eng, nu2, fra, por, spa, rus, deu, ita, cmn_s, cmn_t, jpn, dan, dut, fin, nor, pol,
            por_eu, spa_eu, swe, tur, kor)
RECORD(AvailableLanguage, void, Code, DisplayName)

namespace {

struct LanguageNames {
    LanguageCode Code;
    std::string_view Tag;                             // for letter case, order and the regional forms of letters
    DeviceLanguage OnDevice = DeviceLanguage::Other;  // none: only the player's choice leads there
};
constexpr LanguageNames Languages[] = {
    {LanguageCode::eng, "en", DeviceLanguage::English},
    {LanguageCode::fra, "fr", DeviceLanguage::French},
    {LanguageCode::por, "pt-BR", DeviceLanguage::Portuguese},
    {LanguageCode::spa, "es-419", DeviceLanguage::Spanish},
    {LanguageCode::rus, "ru", DeviceLanguage::Russian},
    {LanguageCode::deu, "de", DeviceLanguage::German},
    {LanguageCode::ita, "it", DeviceLanguage::Italian},
    {LanguageCode::cmn_s, "zh-Hans"},
    {LanguageCode::cmn_t, "zh-Hant", DeviceLanguage::ChineseTraditional},
    {LanguageCode::jpn, "ja", DeviceLanguage::Japanese},
    {LanguageCode::dan, "da", DeviceLanguage::Danish},
    {LanguageCode::dut, "nl", DeviceLanguage::Dutch},
    {LanguageCode::fin, "fi", DeviceLanguage::Finnish},
    {LanguageCode::nor, "nb", DeviceLanguage::Norwegian},
    {LanguageCode::pol, "pl", DeviceLanguage::Polish},
    {LanguageCode::por_eu, "pt-PT"},
    {LanguageCode::spa_eu, "es-ES"},
    {LanguageCode::swe, "sv", DeviceLanguage::Swedish},
    {LanguageCode::tur, "tr", DeviceLanguage::Turkish},
    {LanguageCode::kor, "ko", DeviceLanguage::Korean},
};

// The name of the enumerator is also that of the file: fra is read from "Translations/fra".
// Renaming one means renaming the other.
std::string TranslationPath(LanguageCode language) {
    return std::string(TranslationSystem::TranslationsFolderName) + NameOf(language);
}

// Lends the texts to the content check and to TimeHelper as the program starts. The lambdas ask
// for Instance() only when they are called, so registering them loads no language yet.
const bool areTextsLent = [] {
    ContentCheck::Register("text", [](const std::string& key) {
        // Texts with references in them are only known whole once they are shown.
        return key.find("\\<") != key.npos || TranslationSystem::Instance().HasString(key);
    });
    TimeHelper::GetString = [](std::string_view key) { return TranslationSystem::Instance().GetString(key); };
    TimeHelper::Language = [] { return NameOf(TranslationSystem::Instance().Language()); };
    return true;
}();

}  // namespace

TranslationSystem& TranslationSystem::Instance() {
    // Built on first use, and its constructor already loads a language. Nothing that runs during
    // this load may call Instance(), as entering the initialization of a local static again is
    // undefined.
    static TranslationSystem system;
    return system;
}

// ---- texts -----------------------------------------------------------------------------------------

std::string TranslationSystem::GetString(std::string_view id) const {
    const std::string* stored = _translations.Find(id);
    if (!stored) {
        OnMissingKey(id);
        return {};
    }
    std::string text = *stored;
    // A text takes up one line in its file, so a line break within it is written as a backslash
    // and an n.
    ReplaceAll(text, "\\n", "\n");
    return FontSprites::ConvertTranslationSprites(std::move(text));
}

std::string TranslationSystem::FormatString(std::string_view id, std::span<const FormatArgument> objs) const {
    std::string text = GetString(id);
    // Without arguments the placeholders stay in the text, and WithoutColonAndParams in
    // TranslatedText counts on that. Sprites were converted before the arguments come in, so a
    // "[Rez]" inside an argument stays plain text.
    if (text.empty() || objs.empty()) return text;
    try {
        return FormatText(text, objs);
    } catch (const std::logic_error& error) {
        Log::Warning("FormatStringException: {}", error.what());
        // A text whose placeholders do not fit the arguments is shown unfilled instead of letting
        // the exception out.
        return text;
    }
}

TranslationSystem::Table TranslationSystem::Parse(std::string_view file) {
    std::string text(file);
    // A byte order mark becomes a line end, otherwise it would stick to the first key and that key
    // would not be found.
    ReplaceAll(text, "\uFEFF", "\n");
    Table table;
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view line = rest.substr(0, rest.find_first_of("\r\n"));
        // Takes the line and one end character. After "\r\n" this leaves an empty line, which is
        // dropped for want of a '='; min covers a last line without an end.
        rest.remove_prefix(std::min(rest.size(), line.size() + 1));
        const size_t equals = line.find('=');
        // Splits at the first '=', so the text may contain more of them: "B=x=y" stores "x=y"
        // under "B". Nothing is trimmed, and of a key that comes twice the later text stays.
        if (equals != line.npos) table[std::string(line.substr(0, equals))] = line.substr(equals + 1);
    }
    return table;
}

// ---- languages -------------------------------------------------------------------------------------

void TranslationSystem::SetLanguage(LanguageCode language) {
    if (language == _languageCode) return;
    // Set before loading, because it ends the fallback: if English has no file either, the inner
    // call finds the code already equal and returns, and the table stays as it was.
    _languageCode = language;
    const std::shared_ptr<TextAsset> file = Resources::Load<TextAsset>(TranslationPath(language));
    if (!file) return SetLanguage(LanguageCode::eng);

    _translations = Parse(file->Text);
    ApplyOverrides();
    // Tested after the overrides, which alone can be enough to fill a language whose file has no
    // texts.
    if (_translations.empty()) SetLanguage(LanguageCode::eng);
    // Compares with the member and not the argument, so after a fallback the tag is that of
    // English.
    for (const LanguageNames& names : Languages)
        if (names.Code == _languageCode) SetTextLanguage(names.Tag);
    // Comes last, so that listeners such as TranslatedText::Refresh read the new table.
    OnLanguageChanged();
}

void TranslationSystem::InitLanguage(int savedLanguage) {
    // The option is the name of a code, such as "fra". A name that is unknown leaves the saved
    // number in force.
    if (const std::string* option = Application::Option("language"))
        savedLanguage = int(EnumerationOf<LanguageCode>().Parse(*option).value_or(savedLanguage));
    SetLanguage(savedLanguage > 0 ? LanguageCode(savedLanguage) : GetLanguageCodeFromSystemLanguage());
}

LanguageCode TranslationSystem::GetLanguageCodeFromSystemLanguage() {
    const DeviceLanguage device = Device::IsThere() ? Device::Current().Language() : DeviceLanguage::Other;
    for (const LanguageNames& names : Languages)
        if (device != DeviceLanguage::Other && names.OnDevice == device) return names.Code;
    return LanguageCode::eng;
}

bool TranslationSystem::LanguageExists(LanguageCode language) {
    return Resources::Exists(typeid(TextAsset), TranslationPath(language));
}

// ---- overrides -------------------------------------------------------------------------------------

bool TranslationSystem::HasOverrides(LanguageCode language) const {
    const auto found = _override.LanguageOverrides.find(language);
    return found != _override.LanguageOverrides.end() && !found->second.empty();
}

void TranslationSystem::SetOverrides(Override overrides) {
    _override = std::move(overrides);
    // Written straight into the loaded table, so texts of an earlier set remain until a change of
    // language reads a file again.
    ApplyOverrides();
}

void TranslationSystem::ApplyOverrides() {
    if (!HasOverrides(_languageCode)) return;
    // HasOverrides has made sure that at() finds an entry. Keys that the file lacks are added too.
    for (const auto& [key, text] : _override.LanguageOverrides.at(_languageCode)) _translations[key] = text;
}
