/*
 * Turns amounts and bracketed names in translations into text with sprite tags, which the label
 * draws as pictures.
 */
#include "presentation/localization/FontSprites.h"

#include "presentation/localization/TextEditing.h"

std::string FontSprites::Amount(std::string_view picture, int64_t number) {
    return fmt::format("{}\u00A0{}", picture, number);
}

std::string FontSprites::ConvertTranslationSprites(std::string text) {
    // The pairs refer to the strings of the header and do not copy them, so the right side must be
    // a lasting std::string. No tag contains a '[', hence the order of the rows does not matter:
    // "5 [Rez]" becomes "5 <sprite=1>".
    static const std::pair<std::string_view, const std::string&> tokens[] = {
        {"[Ruvizaz]", Ruvizaz},
        {"[Rez]", Rez},
        {"[XP]", XP},
        {"[DailyTicket]", DailyTicket},
        {"[WeeklyTicket]", WeeklyTicket},
        {"[TimeOrb]", TimeOrb},
        {"[Lunsa]", Lunsa},
        {"[Torvek]", Torvek},
        {"[MedalBronze]", MedalBronze},
        {"[MedalSilver]", MedalSilver},
        {"[MedalGold]", MedalGold},
        {"[YoutubePlay]", YoutubePlay},
        {"[Stopwatch]", Stopwatch},
        {"[Magnet]", Magnet},
        {"[Ghost]", Ghost},
        {"[Nova]", Nova},
    };
    if (text.find('[') == text.npos) return text;
    for (const auto& [token, tag] : tokens) ReplaceAll(text, token, tag);
    return text;
}
